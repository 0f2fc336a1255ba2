#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_dress;
struct Base_ride;
struct User_dress;

/// The rules for costumes, which don't depend on any screen.
namespace DressRules {

/// Returns the price of a costume or a mount in pearls, or 0 if it isn't for sale.
int32_t Price(const Base_dress& row);
int32_t Price(const Base_ride& row);
/// Returns whether the player can buy the costume and doesn't have it permanently yet.
bool IsForSale(const Base_dress& row);

/// Returns the attributes that a costume gives while it is worn, with a line for each: "Base Attack +1%", "Health +90".
std::vector<std::string> LinesOf(const Base_dress& row);

using Look = std::vector<Ptr<Base_dress>>;

/// Returns the costume that a look has for a part of the body, or null.
Ptr<Base_dress> OfPart(const Look& look, int32_t part);
/// Returns whether two looks differ in any part.
bool IsChanged(const Look& one, const Look& other);

/// Returns the ids of a look in the format of the server: "111,121". Expired costumes are replaced by those in `worn`, and so are costumes
/// that the player doesn't have, unless `isBuying` is true and they are for sale.
std::string ToSave(const Look& wanted, const Look& worn, bool isBuying);

}

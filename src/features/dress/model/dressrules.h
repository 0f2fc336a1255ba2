#pragma once

#include "platform/ref.h"

#include <string>
#include <vector>

struct Base_dress;
struct Base_ride;
struct User_dress;

/// What can be done with costumes, apart from screens.
namespace DressRules {

/// Returns what a costume or a mount costs in pearls, or 0 if it isn't for sale.
int32_t Price(const Base_dress& row);
int32_t Price(const Base_ride& row);
/// Whether the player can buy it, and hasn't the same costume for ever.
bool IsForSale(const Base_dress& row);

/// Returns what a costume gives while it is worn, a line for each attribute: "All Attack +1%", "Health +90".
std::vector<std::string> LinesOf(const Base_dress& row);

using Look = std::vector<Ptr<Base_dress>>;

/// Returns the first costume of a look for a part, or null.
Ptr<Base_dress> OfPart(const Look& look, int32_t part);
/// Returns whether two looks differ in any part.
bool IsChanged(const Look& one, const Look& other);

/// Returns the ids of a look as the server takes them: "111,121". What the player doesn't have is left out unless `isBuying` is true
/// and it is for sale; then the costume that was worn at first stays on.
std::string ToSave(const Look& wanted, const Look& worn, bool isBuying);

}

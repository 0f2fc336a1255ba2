#pragma once

#include "platform/ref.h"

#include <cstdint>
#include <string>
#include <vector>

struct Base_dress;
struct User_dress;
struct User_dress_pieces;

enum class piecefashionType : int32_t { piece, fashion };

/// An entry on the page of costumes. It contains one of the three pointers, or none for an empty place.
struct HeroUpDressUpCellVo {
    int32_t Did() const;

    Ptr<User_dress> ud; // a costume that the player has
    Ptr<Base_dress> bd; // a costume that the player doesn't have
    Ptr<User_dress_pieces> udp; // pieces from which a costume can be made
    piecefashionType Fashion_Piece = piecefashionType::fashion;
    bool isSelect = false;
    bool isTried = false; // whether the figure is trying the costume on
};

/// The rules for the page of costumes.
namespace wardrobe {

using Entries = std::vector<Ptr<HeroUpDressUpCellVo>>;

/// Returns the family under which pieces of this costume are counted. If the costume is for the other sex, it is the family of the
/// corresponding costume for the main role.
int32_t FamilyOf(int32_t did);
/// Returns the player's costumes, then all others.
Entries Costumes();
Entries Pieces();
/// Returns the costumes that the player can buy with chips.
std::vector<Ptr<Base_dress>> Exchangeable();
/// Returns the costumes that the main role wears.
std::vector<Ptr<User_dress>> Worn();
/// Returns the expired costumes that aren't worn.
std::vector<Ptr<User_dress>> Ended();
bool HasEnded(const User_dress& dress);

enum class Unlock : uint8_t { Merge, Exchange, TooFewChips, NoWay, Owned };
/// Returns how the player can get a costume: with its pieces if there are enough, otherwise for chips if it has a price.
Unlock HowToUnlock(const Base_dress& row);
/// Returns the price in pearls, or -1 if the costume isn't for sale.
int32_t PriceOf(const Base_dress& row);

}

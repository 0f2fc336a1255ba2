#pragma once

#include "platform/ref.h"

#include <cstdint>
#include <string>
#include <vector>

struct Base_dress;
struct User_dress;
struct User_dress_pieces;

enum class piecefashionType : int32_t { piece, fashion };

/// One entry of the costume page. It has one of the three, or none for an empty place.
struct HeroUpDressUpCellVo {
    int32_t Did() const;

    Ptr<User_dress> ud; // a costume that the player has
    Ptr<Base_dress> bd; // one that the player doesn't have
    Ptr<User_dress_pieces> udp;
    piecefashionType Fashion_Piece = piecefashionType::fashion;
    bool isSelect = false;
    bool isTried = false; // the figure wears it on trial
};

/// The rules of the costume page.
namespace wardrobe {

using Entries = std::vector<Ptr<HeroUpDressUpCellVo>>;

/// Returns the sex of the main role, for whom all costumes are made.
int32_t Sex();
/// Returns the family whose pieces the main role gets where those of another costume are named, such as one for the other sex.
int32_t FamilyOf(int32_t did);
/// Returns the player's costumes, then all others.
Entries Costumes();
Entries Pieces();
/// Returns the costumes that can be had for chips.
std::vector<Ptr<Base_dress>> Exchangeable();
/// Returns the worn costumes, the first one first.
std::vector<Ptr<User_dress>> Worn();
/// Returns the costumes that have ended and aren't worn.
std::vector<Ptr<User_dress>> Ended();
bool HasEnded(const User_dress& dress);

enum class Unlock : uint8_t { Merge, Exchange, TooFewChips, NoWay, Owned };
/// Returns what unlocking a costume does: with enough pieces it is made of them, otherwise chips are taken if it has a price.
Unlock HowToUnlock(const Base_dress& row);
/// Returns the price in pearls, or -1 if it isn't for sale.
int32_t PriceOf(const Base_dress& row);

}

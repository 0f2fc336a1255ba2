#pragma once

#include "features/heroes/model/petport.h"
#include "platform/any.h"

struct Base_item;
struct User_equip;
struct User_item;

/// What the bag shows on its pages, and in which order.
namespace bagpages {

enum Page : int32_t { Openable = 1, Props, Cards, Materials };

/// Returns the records of a page: items, heroes with cards, runes or equipment.
std::vector<Any> RecordsOf(int32_t page);

/// Sorts heroes by the value of their cards. Those who are ready to join come first.
void SortStone(PetPort::Heroes& heroes);
/// Sorts materials by type and value. Pieces that can be combined come first.
void SortMaterial(std::vector<Ptr<User_item>>& items);
/// Drops pieces that a hero wears, and sorts the others with the best first.
void softEquip(std::vector<Ptr<User_equip>>& pieces);

/// Returns whether an item is a chest or the like, which the first page shows.
bool IsOpenable(const Base_item& row);
/// Returns whether these are enough pieces to make the whole thing.
bool CanCombine(const User_item& pieces);

}

#pragma once

#include "data/heroes/port.h"
#include "platform/any.h"

struct Base_item;
struct User_equip;
struct User_item;

/// The contents of the bag's pages, and their order.
namespace bagpages {

enum Page : int32_t { Openable = 1, Props, Cards, Materials };

/// Returns the records for a page: things to use, heroes with cards, or materials together with runes and equipment.
std::vector<Any> RecordsOf(int32_t page);

/// Sorts heroes by the value of their cards. Heroes whom the player can summon come first.
void SortStone(PetPort::Heroes& heroes);
/// Sorts materials by type and value. Fragments come first if the player has enough to combine them.
void SortMaterial(std::vector<Ptr<User_item>>& items);
/// Removes equipment that heroes wear from the list, and sorts the rest with the best first.
void softEquip(std::vector<Ptr<User_equip>>& pieces);

/// Returns whether an item can be opened, such as a chest. The first page shows these items.
bool IsOpenable(const Base_item& row);
/// Returns whether these fragments are enough to combine them into the whole item.
bool CanCombine(const User_item& pieces);

}

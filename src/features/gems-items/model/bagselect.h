#pragma once

#include "platform/any.h"

#include <vector>

struct User_equip_chip;
struct User_item;
struct User_ride_chip;

/// What the small bag beside a hero's equipment lists, and in which order.
namespace bagselect {

enum Kind : int32_t { Everything, Props, Materials, Chips };
enum class ItemOrder : int32_t { ById, ByQuality };

/// Returns the records of a page. `part` chooses the equipment whose chips come first, from 1 to 6; 0 lists all of them.
std::vector<Any> RecordsOf(Kind kind, ItemOrder order, int32_t part);

/// Returns whether an item comes before another one.
bool SortItem(const User_item& a, const User_item& b, ItemOrder order);
std::vector<Ptr<User_equip_chip>> GetEquipClipByType(int32_t part);
std::vector<Ptr<User_ride_chip>> GetRideClipByType(ItemOrder order);

}

#pragma once

#include "platform/any.h"

#include <vector>

struct User_equip_chip;
struct User_item;
struct User_ride_chip;

/// The contents of the small bag next to a hero's equipment, and their order.
namespace bagselect {

enum Kind : int32_t { Everything, Props, Materials, Chips };
enum class ItemOrder : int32_t { ById, ByQuality };

/// Returns the records for a page. Chips are fragments of equipment and mounts. For these, `part` is the position of a type of equipment in
/// the screen's drop-down list, from 1 to 6, and fragments of this type come first. With 0, all are sorted by quality.
std::vector<Any> RecordsOf(Kind kind, ItemOrder order, int32_t part);

/// Returns whether item `a` comes before `b` in this order.
bool SortItem(const User_item& a, const User_item& b, ItemOrder order);
/// Returns the fragments of equipment. Those of the type at this position of the drop-down list come first.
std::vector<Ptr<User_equip_chip>> GetEquipClipByType(int32_t part);
std::vector<Ptr<User_ride_chip>> GetRideClipByType(ItemOrder order);

}

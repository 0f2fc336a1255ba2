#pragma once

#include "platform/ref.h"

#include <functional>

struct User_equip;
struct User_pet;

/// The argument of the window "TipEquipCompare", which compares a piece of equipment with the one that a hero wears.
struct TipEquipCompareVo {
    int32_t from = 0; // 0: the piece is worn; 1: it is in the bag
    Ptr<User_equip> ue;
    Ptr<User_pet> up;
    std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t career)> OnAfterClose;
};

#pragma once

#include "platform/orderedmap.h"
#include "platform/ref.h"

#include <functional>
#include <string>

struct Base_gem;
struct User_equip;
struct User_gem;

/// What "TipEquipStoneConfirm" opens with: a gem, and what can be done with it.
struct TipEquipStoneConfirmVo {
    Ptr<User_gem> gemUser; // the player's stack, or null
    Ptr<Base_gem> gemBase; // the kind of gem, if there is no stack
    OrderedMap<std::string, std::function<void()>> dic; // a button for each, by its text

    // What the requests of the tip need
    int32_t type = 0; // only 1 can compose
    Ptr<User_equip> equip;
    int32_t gemPosition = 0;
    std::function<void()> OnComfirmSuccess;
};

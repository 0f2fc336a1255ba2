#pragma once

#include "platform/orderedmap.h"
#include "platform/ref.h"

#include <functional>
#include <string>

struct Base_gem;
struct User_equip;
struct User_gem;

/// The argument of the window "TipEquipStoneConfirm", which shows a gem with buttons for the possible actions.
struct TipEquipStoneConfirmVo {
    Ptr<User_gem> gemUser; // the player's gems of this kind, or null
    Ptr<Base_gem> gemBase; // the row of the gem, if `gemUser` is null
    OrderedMap<std::string, std::function<void()>> dic; // the buttons: their texts, and what they do

    // For the window's handlers that send requests to the server themselves, such as OnClickMosaic()
    int32_t type = 0; // if this is 1, the gem can be combined into a better one
    Ptr<User_equip> equip;
    int32_t gemPosition = 0;
    std::function<void()> OnComfirmSuccess;
};

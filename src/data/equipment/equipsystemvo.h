#pragma once

#include "platform/ref.h"

struct User_equip;

/// The argument of the equipment screen.
struct EquipSystemVo {
    int32_t openChild = 0; // the page to open: 1 strengthening, 2 evolution, 3 gems, 4 engraving; otherwise the overview
    Ptr<User_equip> uEquip; // the selected piece, or null
};

#pragma once

#include "platform/ref.h"

struct User_equip;

/// What the equipment screen begins with.
struct EquipSystemVo {
    int32_t openChild = 0; // 1 strengthening, 2 evolution, 3 gems, 4 engraving; any other shows the overview
    Ptr<User_equip> uEquip; // the piece to choose, or null
};

#pragma once

#include "data/base/record.h"

struct User_teamboss : Record<User_teamboss> {
    int32_t id = 0, cid = 0, roomid = 0, lead = 0, num = 0, buynum = 0;
};

/// The team boss of the day.
struct User_teamboss_show : Record<User_teamboss_show> {
    int32_t id = 0, bossid = 0, et = 0;
};

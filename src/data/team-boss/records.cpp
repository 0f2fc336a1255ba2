#include "data/team-boss/records.h"

#include "data/base/keys.h"
#include "data/base/loads.h"

RECORD(User_teamboss) { KEYS(Int, id, cid, roomid, lead, num, buynum); }

RECORD(User_teamboss_show) { KEYS(Int, id, bossid, et); }

static const bool registered = OnReplyKey("user_teamboss_show", [](const json::value& value, auto&) {
    const json::array* rows = value.if_array();
    if (!rows || !rows->empty())
        DataPort::teambossShow = NewRecord<User_teamboss_show>(rows ? rows->front() : value);
});

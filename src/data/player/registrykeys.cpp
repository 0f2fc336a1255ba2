#include "data/base/loads.h"
#include "data/player/settings.h"
#include "data/pvp/matchrecords.h"

// Keys of server replies that fill members of DataPort itself.

static const bool registered = OnReplyKey("baseInit", [](const json::value& row, auto&) {
    if (!DataPort::BaseInit)
        DataPort::BaseInit = NewRecord<Base_init>(row);
}) && OnReplyKey("user_teamboss_show", [](const json::value& value, auto&) {
    const json::array* rows = value.if_array();
    if (!rows || !rows->empty())
        DataPort::teambossShow = NewRecord<User_teamboss_show>(rows ? rows->front() : value);
}) && OnReplyKey("openServerTime", [](const json::value& days, auto&) { DataPort::openServerTime = values::ParsedInt(days); });

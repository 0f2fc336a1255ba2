#include "data/base/loads.h"
#include "data/player/settings.h"

// Keys of server replies that fill members of DataPort itself.

static const bool registered = OnReplyKey("baseInit", [](const json::value& row, auto&) {
    if (!DataPort::BaseInit)
        DataPort::BaseInit = NewRecord<Base_init>(row);
}) && OnReplyKey("openServerTime", [](const json::value& days, auto&) { DataPort::openServerTime = values::ParsedInt(days); });

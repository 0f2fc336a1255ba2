#pragma once

#include "core/game/singleton.h"
#include "platform/values/convert.h"

namespace records {

/// Of a time on the server's clock: how long it is until then. Below 0 when it is over.
inline int32_t SecondsLeft(const json::value& from) { return values::Int(from) - Singleton::Instance()->curServerTime(); }

}

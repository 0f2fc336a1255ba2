#pragma once

#include "game/singleton.h"
#include "platform/values/convert.h"

namespace records {

/// Returns the seconds until a time on the server's clock. The result is negative if the time has passed.
inline int32_t SecondsLeft(const json::value& from) { return values::Int(from) - Singleton::Instance()->curServerTime(); }

}

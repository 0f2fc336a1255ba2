#pragma once

#include "core/above/provided.h"

#include <cstdint>

namespace above {

/// The game that is connected to a server. Singleton, in src/game, provides it.
class Session {
public:
    virtual ~Session() = default;

    /// Sets the server's time, in seconds.
    virtual void Time(int32_t /*seconds*/) { }
    /// Sets when the present day has begun by that time.
    virtual void DayStart(int32_t /*seconds*/) { }
    /// Connects to the servers again after a moment.
    virtual void Reconnect() { }
};

inline constinit Provided<Session> session;

}

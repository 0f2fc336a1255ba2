#pragma once

#include "platform/fwd.h"

#include <string_view>

/// Limits a screen to one request per second for data that other players change. They may change it all the time, and the client would wait
/// for all the replies.
class Pace {
public:
    /// Returns whether the screen may send a request now. If not, `operation` of the screen is called as soon as it may.
    bool IsTime(Component& screen, std::string_view operation);

private:
    double next_ = 0;
};

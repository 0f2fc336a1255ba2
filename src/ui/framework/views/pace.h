#pragma once

#include "platform/fwd.h"

#include <string_view>

/// How often a screen reads anew what other players change. They can do so without end, and whoever asked each time would wait for all
/// those answers.
class Pace {
public:
    /// Returns whether it is time to ask, and notes that. Else it calls the screen's operation, which may ask again, once it is.
    bool IsTime(Component& screen, std::string_view operation);

private:
    double next_ = 0;
};

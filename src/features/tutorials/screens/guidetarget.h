#pragma once

#include "platform/ui/widgets.h"

/// The element of the screen that a step of a guide points at.
struct GuideTarget {
    /// Reads GuideStep::target.
    static GuideTarget Find(World& world, std::string_view target);

    Ref<Widget> widget; // null while it doesn't show
    /// If it is a list which has to be scrolled: -1 to its beginning, 1 to its end. Otherwise 0.
    int32_t way = 0;
};

#pragma once

#include "platform/ui/widgets.h"

/// The widget that a step of a guide points at.
struct GuideTarget {
    /// Finds the widget for a text in the format of GuideStep::target.
    static GuideTarget Find(World& world, std::string_view target);

    Ref<Widget> widget; // null while the widget isn't visible
    /// The direction in which the player has to scroll the list: -1 to its beginning, 1 to its end, 0 if that isn't necessary.
    int32_t way = 0;
};

#pragma once

#include <string>

/// The item that the player wants to get by sweeping stages, and the wanted number, such as "f_102:5". Screens set it before they open the
/// description of that item; the sweep screen shows the progress.
struct SweepNeed {
    static inline std::string award;
};

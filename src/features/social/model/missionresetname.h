#pragma once

#include <functional>

/// A mission asks the player for a name.
struct MissionResetName {
    /// Opens the window "ResetName", with this as its data. `cb` runs once the player has the name, but not if the window is closed
    /// without one.
    static void Show(std::function<void()> cb);

    std::function<void()> cb;
};

#pragma once

#include <functional>

/// A request by a mission that the player chooses a name.
struct MissionResetName {
    /// Opens the window "ResetName" with a MissionResetName as its data. `cb` is called when the player has a new name, but not if the
    /// player closes the window without one.
    static void Show(std::function<void()> cb);

    std::function<void()> cb;
};

#pragma once

#include "core/above/provided.h"

#include <functional>
#include <string_view>

namespace above {

/// The parts of the story that interrupt a scene. M::Plot::Plot, in the folder `plot`, plays them; who may include it calls it directly.
/// Their ids are those of the Plot components in the loaded scenes.
class Plots {
public:
    virtual ~Plots() = default;

    /// Whether any of them is being played.
    virtual bool IsPlaying() { return false; }
    /// Whether the loaded scenes have this one.
    virtual bool Has(std::string_view /*id*/) { return false; }
    /// Plays it. `started` is called when its first picture appears, and `ended` when the scene is visible again. Each is called once. If
    /// there is nothing to play, only `ended` is called.
    virtual void Play(std::string_view /*id*/, std::function<void()> /*started*/, std::function<void()> ended)
    {
        if (ended)
            ended();
    }

    /// Blocks touches and windows that open by themselves until this one, which is about to begin, is over. Returns false if there is no
    /// such plot.
    virtual bool Await(std::string_view /*id*/) { return false; }
    /// Whether Await has found one in the present scene.
    virtual bool IsAwaited() { return false; }
};

inline constinit Provided<Plots> plots;

}

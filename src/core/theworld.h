#pragma once

#include "platform/world.h"

#include <functional>

/// Returns the running world, on which static functions such as `MainController::OpenUI` work. There is only one at a time: that of the
/// client, of a battle server or of a test. Throws if there is none.
World& TheWorld();
bool HasWorld();

/// Makes a world the running one as long as this object exists. The static state of the previous run is reset.
class RunningWorld {
public:
    /// Throws if another world is running already.
    explicit RunningWorld(World& world);
    ~RunningWorld();
    RunningWorld(const RunningWorld&) = delete;
    RunningWorld& operator=(const RunningWorld&) = delete;
};

/// Registers a function that resets static state: `static const bool registered = OnFreshStart([] { cache.clear(); });` These functions are
/// called, in the order in which they were registered, whenever a world begins to run.
bool OnFreshStart(std::function<void()> reset);

#pragma once

#include "platform/world.h"

#include <functional>

/// The world that static entries such as `MainController::OpenUI` work on. There is one at a time: the
/// client's, a battle server's or a test's. Asking without one throws.
World& TheWorld();
bool HasWorld();

/// Makes a world the running one for as long as this object lives. The state of the last run is gone then.
class RunningWorld {
public:
    explicit RunningWorld(World& world);
    ~RunningWorld();
    RunningWorld(const RunningWorld&) = delete;
    RunningWorld& operator=(const RunningWorld&) = delete;
};

/// Process-wide state registers how it is put back: `static const bool registered = OnFreshStart([] { cache.clear(); });`
/// Runs, in the order registered, whenever a world begins to run.
bool OnFreshStart(std::function<void()> reset);

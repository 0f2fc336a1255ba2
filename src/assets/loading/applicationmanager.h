#pragma once

#include "core/managers.h"
#include "platform/signal.h"

namespace M::Common {

/// Whether unused assets may be unloaded while the game runs. Battles disable it, and unload before they begin.
enum class GCMode : uint8_t { Disabled, Enabled };

/// Sets the frame rate when the program starts, and the length of physics steps to match it. As long as the manager exists, the program
/// isn't shutting down.
class ApplicationManager : public BaseISingleton<ApplicationManager> {
public:
    static constexpr int Order = -31999;

    static void CreateApplicationManager() { CreateInstance(true); }

    static GCMode GCModeInBattle() { return GCMode::Disabled; }
    void SetGarbageCollectorGCMode_InBattle() { SetGarbageCollectorGCMode(GCModeInBattle()); }
    /// Sets the mode. A change to Disabled also unloads the unused assets.
    void SetGarbageCollectorGCMode(GCMode mode);
    /// Unloads unused assets, but only if `mode` is the current mode.
    void GarbageCollectorGCCollect(GCMode mode);

    Signal<GCMode> GCModeChanged;

private:
    void OnCreate() override;

    GCMode mode_ = GCMode::Enabled;
};

}

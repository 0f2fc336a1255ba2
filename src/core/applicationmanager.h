#pragma once

#include "core/managers.h"
#include "platform/signal.h"

namespace M::Common {

/// Whether unused assets may be unloaded while the game runs. Battles disable it, and unload before they begin.
enum class GCMode : uint8_t { Disabled, Enabled };

/// Sets the pace of the program at its start: so many pictures a second, and physics steps that keep up with them.
/// While it lives, the program isn't shutting down.
class ApplicationManager : public BaseISingleton<ApplicationManager> {
public:
    static constexpr int Order = -31999;

    static void CreateApplicationManager() { CreateInstance(true); }

    static GCMode GCModeInBattle() { return GCMode::Disabled; }
    void SetGarbageCollectorGCMode_InBattle() { SetGarbageCollectorGCMode(GCModeInBattle()); }
    /// Changing to Disabled unloads unused assets once more.
    void SetGarbageCollectorGCMode(GCMode mode);
    /// Unloads unused assets if `mode` is the present mode.
    void GarbageCollectorGCCollect(GCMode mode);

    Signal<GCMode> GCModeChanged;

private:
    void OnCreate() override;

    GCMode mode_ = GCMode::Enabled;
};

}

#pragma once

#include "core/managers.h"
#include "platform/signal.h"

namespace M::Common {

/// Whether memory is tidied while the game goes on. Battles don't want it: they tidy before.
enum class GCMode : uint8_t { Disabled, Enabled };

/// Sets the pace of the program at its start: so many pictures a second, and physics steps that keep up with them.
/// While it lives, the program isn't shutting down.
class ApplicationManager : public BaseISingleton<ApplicationManager> {
public:
    static constexpr int Order = -31999;

    static void CreateApplicationManager() { CreateInstance(true); }

    static GCMode GCModeInBattle() { return GCMode::Disabled; }
    void SetGarbageCollectorGCMode_InBattle() { SetGarbageCollectorGCMode(GCModeInBattle()); }
    /// Tidies once when it is switched off.
    void SetGarbageCollectorGCMode(GCMode mode);
    /// Lets go of assets that nobody holds, if that is the mode now.
    void GarbageCollectorGCCollect(GCMode mode);

    Signal<GCMode> GCModeChanged;

private:
    void OnCreate() override;

    GCMode mode_ = GCMode::Enabled;
};

}

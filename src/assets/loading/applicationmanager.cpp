#include "assets/loading/applicationmanager.h"

#include "assets/loading/loadmanager.h"
#include "core/display.h"
#include "core/globaldata.h"

DESCRIBE(M::Common::ApplicationManager)

namespace M::Common {

namespace {

const bool registered = BeforeFirstScene(ApplicationManager::CreateApplicationManager);

}

void ApplicationManager::OnCreate()
{
    if (!CheckInstance())
        return;
    const int rate = GlobalData::I()->frameRate;
    world.Get<Display>().targetFrameRate = rate;
    // At most one physics step per frame, so that a slow device plays in slow motion instead of skipping movements.
    world.clock.StepLength(1.f / float(std::max(30, rate)));
    world.clock.LongestFrame(world.clock.StepLength());
}

void ApplicationManager::SetGarbageCollectorGCMode(GCMode mode)
{
    if (std::exchange(mode_, mode) == mode)
        return;
    spdlog::info("Change GC Mode::{}", mode == GCMode::Disabled ? "Disabled" : "Enabled");
    GCModeChanged(mode);
    if (mode == GCMode::Disabled)
        GarbageCollectorGCCollect(mode);
}

void ApplicationManager::GarbageCollectorGCCollect(GCMode mode)
{
    if (mode == mode_ && LoadManager::IsValid())
        LoadManager::ResourcesUnloadUnusedAssets(0);
}

}

#include "core/applicationmanager.h"

#include "core/display.h"
#include "core/globaldata.h"

DESCRIBE(M::Common::ApplicationManager)

namespace M::Common {

namespace {

const bool known = BeforeFirstScene(ApplicationManager::CreateApplicationManager);

}

void ApplicationManager::OnCreate()
{
    if (!CheckInstance())
        return;
    const int rate = GlobalData::I()->frameRate;
    world.Get<Display>().targetFrameRate = rate;
    // One step a frame at most: a slow device plays slower instead of jumping.
    world.clock.StepLength(1.f / float(std::max(30, rate)));
    world.clock.LongestFrame(world.clock.StepLength());
}

}

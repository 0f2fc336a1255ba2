#include "data/tutorials/teachstepmanage.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/popups.h"
#include "game/quietmusic.h"

static const bool registered = OnFreshStart([] { TeachStepManage::isFightOue = false; });

/// Returns the stage of the tutorial that the player has reached, or -1 before the login.
static int32_t Stage()
{
    const Ptr<User> user = DataPort::user ? DataPort::user->GetUser() : nullptr;
    return user ? user->teachID : -1;
}

bool TeachStepManage::isTeachChangName() { return Stage() == 19; } // the local server never sets such a high stage
bool TeachStepManage::TeachCanClick(bool) { return Stage() > 15; } // 16 is the tutorial's last stage

bool TeachStepManage::IsTeach()
{
    constexpr int32_t lastStep = 16;
    const Ptr<User> user = DataPort::user ? DataPort::user->GetUser() : nullptr;
    return user && user->teachID <= lastStep && !TheWorld().Get<Popups>().areOff;
}

void TeachStepManage::SetBgmVolume() { TheWorld().Get<QuietMusic>().Factor("lessons", IsTeach() ? 0.6f : 1); }

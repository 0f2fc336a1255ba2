#include "data/social/missionresetname.h"

#include "core/above/screens.h"
#include "game/uiviewname.h"

void MissionResetName::Show(std::function<void()> cb)
{
    above::screens->Open(UIViewName::RESET_NAME, New<MissionResetName>(MissionResetName { std::move(cb) }));
}

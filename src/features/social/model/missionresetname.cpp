#include "features/social/model/missionresetname.h"

#include "core/above/uiviewname.h"
#include "ui/framework/main/maincontroller.h"

void MissionResetName::Show(std::function<void()> cb)
{
    MainController::OpenUI(UIViewName::RESET_NAME, { .data = New<MissionResetName>(MissionResetName { std::move(cb) }) });
}

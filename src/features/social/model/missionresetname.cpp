#include "features/social/model/missionresetname.h"

#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

void MissionResetName::Show(std::function<void()> cb)
{
    MainController::OpenUI(UIViewName::RESET_NAME, { .data = New<MissionResetName>(MissionResetName { std::move(cb) }) });
}

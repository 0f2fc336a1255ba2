#include "ui/mainscreen/cameraplayerinfo.h"

#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/attention.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

namespace {

constexpr size_t most = 10;
const bool registered = OnFreshStart([] { CameraPlayerInfo::isClick = true; });

}

void CameraPlayerInfo::Tap(const std::vector<int32_t>& uids)
{
    const auto user = DataPort::user->GetUser();
    std::vector<int32_t> others;
    for (const int32_t uid : uids)
        if (uid > 0 && !(user && uid == user->uid) && std::ranges::find(others, uid) == others.end() && others.size() < most)
            others.push_back(uid);
    if (isClick && !TheWorld().Get<Attention>().IsTaken() && !others.empty() && !UIViewManager::HasPanelActiv("UserInfoList"))
        MainController::OpenUI("UserInfoList", { .data = others });
}

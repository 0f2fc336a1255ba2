#include "features/missions/screens/claims.h"

#include "core/above/weaktip.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/social/missionresetname.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "net/request.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <spdlog/spdlog.h>

namespace missions {

void ShowAwards(const json::object& reply)
{
    if (TipPort::ShowAwards(reply))
        Tip_TeamLvUp::CheckOldLvUp();
}

void Claim(Component& owner, std::string request, int32_t mid, const std::string& info)
{
    spdlog::info("mid:{} {}", mid, info);
    Request(std::move(request), { { "mid", mid } }).Finishes().Send(owner, [](Component&, const json::object& reply) {
        ShowAwards(reply);
    });
}

void Go(const Ptr<User_mission>& mission)
{
    const auto row = mission->BaseMission();
    if (row->isMain == Base_mission::Story)
        MissionJumps::ToMainMission(mission, /*isTalkEnd=*/false);
    else if (row->c_id == Base_mission::ChooseName)
        MissionResetName::Show([] { TipPort::ViewSys(M::Language::DebugGet(19059)); }); // "Welcome!"
    else if (row->c_id == Base_mission::SignIn)
        MainController::OpenUI("SignMthPanel");
    else
        MissionJumps::jumpToStr(row->jump, row->property);
}

void HandIn(const Ptr<User_mission>& mission)
{
    MissionJumps::ToMainMission(mission, /*isTalkEnd=*/false);
    if (const int32_t next = WeakTip::jumpOpenFunc(); next != -1 && !OpenFunc::IsOpen(next))
        TipPort::ViewSys(M::Language::DebugGet(9)); // "Not open yet."
}

bool IsClaimable(const User_mission& mission)
{
    const auto row = mission.BaseMission();
    return row && mission.status != 0 && mission.progress >= row->C_Num() && row->c_id != Base_mission::Talk;
}

}

#include "features/rooms/model/roombattle.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "features/heroes/model/petport.h"

using M::Battle::GameInfo;

Signal<>& RoomBattle::OnServerCall()
{
    static Signal<> call;
    return call;
}

void RoomBattle::ListenToServer() { }

Routine RoomBattle::Load(Ptr<Base_teamboss>, json::object, Ptr<bool> begun)
{
    constexpr double longest = 15; // for the game server's consent
    const auto kind = M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMWAYTYPE);
    if (kind == ConstUtility::NETROOMWAYTYPE_1V1_3P) {
        DataPort::pet->currFormation = FormationType::TIAN_TI;
        GameInfo::LoadLadderBattleScene();
    } else {
        DataPort::pet->currFormation = FormationType::RANKING;
        GameInfo::LoadRankBattleScene(1);
    }
    const double due = TheWorld().clock.RealNow() + longest;
    while (!GameInfo::isLoadFight() && TheWorld().clock.RealNow() < due)
        co_await NextFrame();
    *begun = GameInfo::isLoadFight();
}

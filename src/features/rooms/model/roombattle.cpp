#include "features/rooms/model/roombattle.h"

#include "battle/flow/gameinfo.h"
#include "data/tables/challenges.h"

using M::Battle::GameInfo;

Signal<>& RoomBattle::OnServerCall()
{
    static Signal<> call;
    return call;
}

void RoomBattle::ListenToServer() { }

Routine RoomBattle::Load(Ptr<Base_teamboss> boss, json::object guilds, Ptr<bool> begun)
{
    GameInfo::LoadNetBattleScene(boss, std::move(guilds));
    while (GameInfo::isLoadFight() && GameInfo::Started().ft == 0)
        co_await NextFrame(); // the game server hasn't agreed yet
    *begun = GameInfo::isLoadFight();
}

#include "battle/modes/room/roombattle.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/ingameclient.h"
#include "core/theworld.h"
#include "data/dungeons/challengerows.h"
#include "data/texts/language.h"
#include "platform/room/rooms.h"
#include "ui/common/notices/tipport.h"

using M::Battle::GameInfo;
using M::MasterServer::Master::InGameClient;

Signal<>& RoomBattle::OnServerCall() { return InGameClient::CreateInstance(/*dontDestroyOnLoad=*/true)->OnServerCall; }
bool RoomBattle::KeepsPlayer()
{
    constexpr int32_t leaveFirst = 21510;
    const bool isInRoom = TheWorld().Get<Rooms>().IsInRoom();
    if (isInRoom)
        TipPort::ViewSys(M::Language::DebugGet(leaveFirst));
    return isInRoom;
}

void RoomBattle::ListenToServer() { InGameClient::Listen(); }

Routine RoomBattle::Load(Ptr<Base_teamboss> boss, json::object guilds, Ptr<bool> begun)
{
    GameInfo::LoadNetBattleScene(boss, std::move(guilds));
    while (GameInfo::isLoadFight() && GameInfo::Started().ft == 0)
        co_await NextFrame(); // The game server hasn't confirmed the fight yet.
    *begun = GameInfo::isLoadFight();
}

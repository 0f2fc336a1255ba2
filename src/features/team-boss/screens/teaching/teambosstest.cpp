/*
 * Opens a room for one fixed scene and asks for a battle server once the player is inside.
 * Creating a room only sends a request, so the routine polls the connection each frame until the
 * room is joined or the connection is lost. A room that the player is already in is used as it is.
 */
#include "features/team-boss/screens/teaching/teambosstest.h"

#include "battle/net/comeback.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/team-boss/teambossteams.h"

DESCRIBE(TeamBossTest, buttonStar)

using Const = ConstUtility;

room::Lobby TeamBossTest::typedLobby() const { return { "TeamBoss" + GlobalData::I()->roomnetPVELobby(), 0 }; }

Routine TeamBossTest::Startbut()
{
    spdlog::info("开始游戏"); // "starting the game"
    if (!rooms.IsInRoom() && !CreateRoom("PPPVE_01"))
        co_return;
    // Also ends when the connection is lost, since the wait for the room would otherwise never
    // finish. That is why IsInRoom is checked again below.
    while (!rooms.IsInRoom() && rooms.IsConnected())
        co_await NextFrame();
    if (rooms.IsInRoom())
        CallBattleServer(/*blocksAll=*/false);
}

/// Requests a room for a fight in this scene. Returns false if the player isn't in the lobby.
bool TeamBossTest::CreateRoom(const std::string& name)
{
    // Checked before DropOthers, so a refused call changes nothing.
    if (rooms.IsOffline() || !rooms.IsInLobby())
        return false;
    spdlog::info("场景名字{}", name); // "name of the scene"
    const std::vector<int32_t> numbers;
    room::Plan plan;
    // One place more than the team needs, for the battle server: a team of four gets a room with
    // five places.
    plan.options = { .places = TeamBosses::Places + 1,
        .keepsAway = M::Network::absenceLimit,
        .listed = { Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    // NetRoomCampScore: how many more deaths each side can have before it loses
    plan.keys = { { Const::NETROOMWAYTYPE, Const::NETROOMWAYTYPE_PVE }, { Const::NETROOMINGAMEVIEWID, numbers },
        { Const::NETROOMPLAYERS, "" }, { Const::NETROOMSCENEDATA, "Chapter_" + name }, { Const::NETROOMBATTLESCENE, name },
        { Const::NETROOMTYPE, name }, { Const::NETROOMPLAYERINFO, std::vector<std::string>() }, { Const::NetRoomCampScore1, 100 },
        { Const::NetRoomCampScore2, 100 }, { Const::NETROOMGAMESTATE, 0 }, { Const::NETROOMWINNER, numbers },
        { Const::NETROOMLOSSER, numbers }, { Const::NETROOMMASTERUID, 0 } };
    plan.lobby = typedLobby();
    plan.expected = { Const::MASTERUID };
    DropOthers();
    // For a player called Ann the name begins with "PPPVE_01Ann_", and the stamp follows.
    rooms.Create(fmt::format("{}{}_{}", name, DataPort::user->data->name, rooms.Stamp()), plan);
    // Only means that the request was sent. Startbut waits for the room itself.
    return true;
}

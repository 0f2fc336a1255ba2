#pragma once

#include "platform/room/view.h"

#include "platform/room/listener.h"

#include <map>

struct Base_teamboss;
struct User_pet;

namespace M::Battle {
struct RoomBattleKind;
}

namespace M::MasterServer::Master {

/// The battle server of one room, which the program's arguments name. It enters the room, assigns each player to a camp, calls all players
/// to the battle, and runs the battle. The process ends when no players are left.
class InGameServer : public RoomListener {
public:
    /// Whether the game server has accepted this process. Only then can it request data about players.
    bool isConnectApiServer = false;

    /// Starts to load the battle. This process calls it on all machines of the room, including its own.
    void RumqRPC_OnEventCall();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnServerReached() override;
    void OnLobbyJoined() override { JoinRoom(); }
    void OnJoinFailed(room::Refusal why) override;
    void OnRoomJoined() override;
    void OnMasterSwitched(const Ptr<room::Player>& newMaster) override;
    void OnPlayerLeft(const Ptr<room::Player>& player) override;
    void OnDisconnected(const std::string& why) override;

    /// Loads the asset packs and the tables, and then connects to the room server.
    Routine Begin();
    void ConnectToRooms();
    void JoinRoom();
    void Lead();
    void Quit(std::string_view why);

    // Preparing the battle.
    void ForgetEarlierBattles();
    /// Prepares the room and calls the players. In a battle of guilds, first removes players who don't belong to their guild any more.
    Routine Prepare();
    Routine CheckGuilds();
    void ProcessRoomInfo();
    void ProcessRoomInfo_PVE();
    void ProcessRoomInfo_1V1_3P();
    void ProcessRoomInfo_1V1();
    void ProcessRoomInfo_3V3();
    std::vector<Ptr<room::Player>> Humans() const;
    /// Removes a player who can't fight. This doesn't count as a defeat for anybody.
    void SendAway(const room::Player& player);
    void ReportDefeat(const Ptr<room::Player>& player);
    Routine QuitWhenConfirmed();
    void Place(const Ptr<room::Player>& player, int32_t camp, int32_t position);

    Routine StartGame();
    /// Waits for the connection to the game server. Ends the process if the game server doesn't accept it in time.
    Routine AwaitGameServer();
    Routine AwaitUncalled();
    Routine FetchHero(Ptr<room::Player> player, int32_t index, int32_t hero, int32_t type);

    Rooms& rooms_;
    const M::Battle::RoomBattleKind* kind_ = nullptr; // kind of battle; null until this process leads the room
    bool hasBegun_ = false; // true: the battle is being loaded, and the camps can't change any more
    std::map<int32_t, double> called_; // time at which each player was called to the battle, by the player's number
    double enterDue_ = 0; // time at which it gives up trying to enter the room
    double joinPause_ = 1, nextJoin_ = -1;
    RoutineHandle preparing_, starting_;

public:
    InGameServer();
};

}

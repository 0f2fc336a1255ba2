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

/// A battle server: this process serves the one room that its arguments name. It enters it, gives each player a side, calls all
/// to begin, and then runs the battle. It ends when nobody is left to play for.
class InGameServer : public RoomListener {
public:
    /// Whether the game server has accepted this process, which may then ask about players.
    bool isConnectApiServer = false;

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

    /// Loads the tables and texts, then connects to the room server.
    Routine Begin();
    void ConnectToRooms();
    void JoinRoom();
    void Lead();
    void Quit(std::string_view why);

    // The room before its battle.
    void ForgetEarlierBattles();
    /// In a battle of guilds, removes whoever doesn't belong to theirs any more.
    Routine Prepare();
    Routine CheckGuilds();
    void ProcessRoomInfo();
    void ProcessRoomInfo_PVE();
    void ProcessRoomInfo_1V1_3P();
    void ProcessRoomInfo_1V1();
    void ProcessRoomInfo_3V3();
    std::vector<Ptr<room::Player>> Humans() const;
    /// Somebody who can't fight costs nobody a match.
    void SendAway(const room::Player& player);
    void TellDefeat(const Ptr<room::Player>& player);
    Routine QuitWhenTold();
    void Place(const Ptr<room::Player>& player, int32_t camp, int32_t position);

    Routine StartGame();
    /// Ends the process if the game server doesn't answer in time.
    Routine AwaitGameServer();
    Routine AwaitUncalled();
    Routine FetchHero(Ptr<room::Player> player, int32_t index, int32_t hero, int32_t type);

    Rooms& rooms_;
    const M::Battle::RoomBattleKind* kind_ = nullptr; // of battle; null until this process leads the room
    bool hasBegun_ = false; // the battle is loaded; sides stay as they are
    std::map<int32_t, double> called_; // when those who are to fight were called, by their numbers
    int32_t untold_ = 0; // defeats of which the game server hasn't heard yet
    double enterDue_ = 0; // when it gives up entering the room
    double joinPause_ = 1, nextJoin_ = -1;
    RoutineHandle preparing_, starting_;

public:
    InGameServer();
};

}

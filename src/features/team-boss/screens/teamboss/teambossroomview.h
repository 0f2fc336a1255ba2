#pragma once

#include "battle/net/basenetconnection.h"
#include "data/team-boss/teambosses.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class PlayerInfoPanel;
class TeamBossCallFriend;
class TeamBossRoomInfoView;
class TeamBossSelectCell;
class TeamBossTeach;
struct FightPlayerVO;
struct User;

/// The page on which teams gather against a boss. Outside a room it lists the rooms that can be joined; inside, it shows the members and
/// waits until the room's master starts the battle.
class TeamBossRoomView : public M::Network::BaseNetConnection {
public:
    // Called by the screen that contains this page.
    /// Shows the rooms for another boss or difficulty.
    void setData(Ptr<TeamBossSelectCellVO> choice);
    /// Called when the page is hidden. Disconnects from the room server, unless `staysConnected`.
    void Closs(bool staysConnected);
    /// With true, the page joins the room of an accepted invitation as soon as it reaches the lobby.
    void AutoJoin(bool joins) { autoJoin_ = joins; }
    /// Joins the room of an accepted invitation, whose team fights the boss `choice`.
    void AutoJoinRoom(const std::string& room, Ptr<TeamBossSelectCellVO> choice);
    bool IsInside() const { return rooms.IsInRoom(); }

    /// Shows the tutorial with its team of robots. Called when the guide leads the player here for the first time.
    void ShowLesson();
    bool HasLesson() const { return lesson->Shown(); }
    void CloseLesson() { lesson->Shown(false); }
    /// Starts the tutorial's fight beside these robots.
    void BeginLesson(const std::vector<Ptr<FightPlayerVO>>& robots);

    bool doBattleStart = false; // whether the battle is being loaded

    /// Emitted by the title bar's back button. It leaves the room first, and outside a room leads back to the choice of a difficulty.
    Signal<> back;
    void OnClickBack() { back(); }
    void OnClickHelp();

    // Called by the widgets on this page.
    /// Removes a player from the room.
    void KictOut(int32_t uid);
    /// Leaves the room and shows the list of rooms.
    void ClossRoomInfoView();
    void updateRoomInfo();

    void onClickRefresh();
    /// Opens a room on the room server. If the server doesn't answer, or the player fights beside robots anyway, the room exists only
    /// on this client.
    void onClickCreate();
    void SendWorld();
    /// Called when the room's master presses the start button. A master who is alone in the room fights alone, on this client only.
    void B_InTheRoom_ReadyOrCancel();
    /// Fills the room with robots if no other players are in it. From then on, the room exists only on this client.
    void OfflineModeModel();

    /// Called on all members' clients when the room's master starts the battle. Blocks their screens until it begins.
    void BattleStart();

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;
    void SetRoomnetPlayerInfo() override;

    Ptr<User_pet> mainRole; // the hero whom the player brings
    Ptr<TeamBossSelectCellVO> vo; // the boss and its difficulty
    Ref<PlayerInfoPanel> _PlayerInfoPanel;

private:
    /// What the player does on this page. What the page shows follows from it, see ShowPhase.
    enum class Phase : uint8_t {
        Listing, // looks at the list of rooms, or waits for a room
        Gathering, // in a room
        GoingOffline, // on the way from a room of the room server into the same one on this client
        Beginning, // in a room whose master has started the battle
    };

    void SetRoomPitcure(const Ptr<TeamBossSelectCellVO>& choice);
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnAfterFrame() override;
    void OnLobbyJoined() override;
    void OnRoomList(const std::vector<room::Listing>& changed) override;
    void OnRoomCreated() override { DisconnectedSpawner(); }
    void OnRoomJoined() override;
    void OnRoomLeft() override;
    void OnJoinFailed(room::Refusal why) override;
    void OnCreateFailed(room::Refusal why) override { OnJoinFailed(why); }
    void OnDisconnected(const std::string& why) override;
    bool IsAwaited() const override { return autoConnect && phase_ == Phase::Beginning; }
    void OnServersBusy() override { AwaitStart(); }
    void OnMasterSwitched(const Ptr<room::Player>&) override { _PlayerCount = 0; } // so that the page is redrawn for the new master

    void Init();
    bool PlaysOnline() const;
    /// Returns whether the room server hasn't answered for ten seconds, though the player is to play online.
    bool IsUnreachable() const;
    void JoinInvited();
    void RefreshRoomList();
    void updateTime();
    void ShowPhase();
    void Quit();

    void ClickCreateRoom();
    room::Request CreateRoom();
    Routine IEOfflineModeWaiteDisconnectCreateRoom();
    Routine IEWaiteCreateRoom();

    // These functions are defined in teambossstart.cpp.
    void AwaitStart();
    void WatchStart();
    void BattleStartC();
    void FailStart();
    void EndStart();
    Routine ProcessStartBattle();
    Routine MeetTeam(Ptr<Fetched> fetched);
    Routine StartOfflineGame();
    Routine WaitAndChangeToOfflineMode(bool autoAddPlayer);
    void AddRobots();
    Routine AddOfflineModePlayer(std::vector<json::object> robots);
    /// Adds a robot to the room. Returns false if another member has that number already.
    bool AddRobot(int32_t number, const FightPlayerVO& robot);
    Ptr<room::Player> CreateRoomnetPlayer(int32_t number, const Ptr<User_pet>& hero, int32_t power) const;

    Ref<List> tbView;
    Ref<Button> btnRefresh, btnCreate, btnTellAll, btnRobots;
    Ref<Label> _roomHardInfo, txt_info;
    Ref<Widget> noListObj, _MainRoomViewObj, lesson;
    Ref<TeamBossTeach> pipeiTeach;
    Ref<TeamBossSelectCell> templetCell; // the chosen boss and difficulty, beside the list of its rooms
    Ref<TeamBossRoomInfoView> _RoomInfoView;
    Ref<TeamBossCallFriend> callFriend;

    std::vector<room::Listing> dataList;
    bool autoJoin_ = false;
    Phase phase_ = Phase::Listing;
    double startDue_ = 0; // when the start counts as failed
    double mateSeenAt_ = 0; // when another member was connected last, since the master has started the battle
    double lobbySeenAt_ = 0; // when the player was in a lobby or a room last
    std::string ownRoom_; // the name of the player's room, to return there after the connection was lost
    size_t _PlayerCount = 0;
    std::string Changetime;
};

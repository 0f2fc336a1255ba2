#pragma once

#include "features/rooms/model/basenetconnection.h"
#include "features/rooms/model/teamboss.h"
#include "platform/ui/widgets.h"

class PlayerInfoPanel;
class TeamBossCallFriend;
class TeamBossRoomInfoView;
class TeamBossSelectCell;
class TeamBossTeach;
struct FightPlayerVO;
struct User;

/// The rooms in which teams gather against a boss. Outside a room it lists those that can be joined; inside, it shows who is
/// there and waits until the master begins.
///
/// Beginners, and players whom nobody joins, fight offline beside robots.
class TeamBossRoomView : public M::Network::BaseNetConnection {
public:
    // For the screen around it.
    void setData(Ptr<TeamBossSelectCellVO> choice);
    /// The page is hidden. Unless it stays connected, the room service is left.
    void Closs(bool staysConnected);
    /// Follows an invitation as soon as the lobby is reached.
    void AutoJoin(bool joins) { autoJoin_ = joins; }
    /// Goes into a room by its name.
    void AutoJoinRoom(const std::string& room, Ptr<TeamBossSelectCellVO> choice);
    bool IsInside() const { return rooms.IsInRoom(); }

    /// The guide has led the player here for the first time: a team of robots waits already.
    void ShowLesson();
    bool HasLesson() const { return lesson->Shown(); }
    void CloseLesson() { lesson->Shown(false); }
    /// Begins the lesson's fight beside these robots.
    void BeginLesson(const std::vector<Ptr<FightPlayerVO>>& robots);

    bool doBattleStart = false; // the battle is being loaded

    /// The title bar leads out of the room first, then to the choice.
    Signal<> back;
    void OnClickBack() { back(); }
    void OnClickHelp();

    // What its parts call.
    void KictOut(int32_t uid);
    /// Leaves the room, and shows the list.
    void ClossRoomInfoView();
    void updateRoomInfo();

    void onClickRefresh();
    void onClickCreate();
    void SendWorld();
    /// The master begins. Whoever is alone fights alone.
    void B_InTheRoom_ReadyOrCancel();
    /// Fills the room with robots.
    void OfflineModeModel();

    /// The master has begun: everybody's screen waits.
    void BattleStart();

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;
    void SetRoomnetPlayerInfo() override;

    Ptr<User_pet> mainRole; // whom the player brings
    Ptr<TeamBossSelectCellVO> vo; // against whom
    Ref<PlayerInfoPanel> _PlayerInfoPanel;

private:
    void SetRoomPitcure(const Ptr<TeamBossSelectCellVO>& choice);
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnAfterFrame() override;
    void OnLobbyJoined() override;
    void OnRoomList(const std::vector<room::Listing>& changed) override;
    void OnRoomCreated() override;
    void OnRoomJoined() override;
    void OnRoomLeft() override;
    void OnJoinFailed(room::Refusal why) override;
    void OnCreateFailed(room::Refusal why) override { OnJoinFailed(why); }
    void OnDisconnected(const std::string& why) override;
    bool IsAwaited() const override { return autoConnect && IsBattleStart; }
    void OnServersBusy() override { AwaitStart(); }
    void OnMasterSwitched(const Ptr<room::Player>&) override { _PlayerCount = 0; } // the page is drawn anew for the new leader

    void Init();
    bool PlaysOnline() const;
    /// The room server doesn't answer, though it should.
    bool IsUnreachable() const;
    void JoinInvited();
    void ShowCreate(int32_t text, bool canCreate);
    void RefreshRoomList();
    void updateTime();
    void ShowInside(bool isInside);

    void ClickCreateRoom();
    void CreateRoom();
    Routine IEOfflineModeWaiteDisconnectCreateRoom();
    Routine IEWaiteCreateRoom();

    // teambossstart.cpp
    /// The battle must begin within some seconds, so that nobody waits for a master who does nothing.
    void AwaitStart();
    void WatchStart();
    void BattleStartC();
    void FailStart();
    Routine ProcessStartBattle();
    Routine StartOfflineGame();
    Routine WaitAndChangeToOfflineMode(bool autoAddPlayer);
    void AddRobots();
    Routine AddOfflineModePlayer(std::vector<json::object> robots);
    /// Returns false if somebody else has that number.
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
    bool IsBattleStart = false; // the master has begun
    double startDue_ = 0; // when the battle must go on
    double mateSeenAt_ = 0; // when somebody else of the team was there last, since the master has begun
    double lobbySeenAt_ = 0; // when there was a lobby or a room last
    std::string ownRoom_; // where the player was when the connection was lost
    bool isRobotCall = false; // the page leaves the room service for a room of its own
    size_t _PlayerCount = 0;
    std::string Changetime;
    RoutineHandle creating_, changing_, addingRobots_, starting_;
};

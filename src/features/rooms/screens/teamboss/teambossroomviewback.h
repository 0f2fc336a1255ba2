#pragma once

#include "features/rooms/model/basenetconnection.h"
#include "features/rooms/model/teamboss.h"
#include "platform/ui/widgets.h"

class PlayerInfoPanel;

/// An older page for the rooms of the team boss, which only the makers' tools open. The room that the player is in stands first in the
/// list, instead of on a page of its own; the master dissolves it with the button that has opened it. It works online only.
class TeamBossRoomView_Back : public M::Network::BaseNetConnection {
public:
    void setData(Ptr<TeamBossSelectCellVO> choice);
    /// Leaves the rooms; with `a` 0 the room service, too.
    void Closs(int32_t a);

    void onClickRefresh();
    /// Opens a room. Inside, its master dissolves it, and the others leave.
    void onClickCreate();
    void SendWorld();
    /// The master begins.
    void B_InTheRoom_ReadyOrCancel();
    /// The master sends all others out.
    void B_RumqRPC_KictOut();

    // Calls that the room's members get.
    void RefreshPlayerInfo();
    void BattleStart();
    void RumqRPC_DisRoom();
    void RumqRPC_KictOut();

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;
    void SetRoomnetPlayerInfo() override;

    bool AutoJoin = false; // follows an invitation as soon as the list of rooms is there

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override { starting_.Stop(); }
    void OnDestroy() override;
    void OnAfterFrame() override;
    void OnServerReached() override;
    void OnLobbyJoined() override;
    void OnRoomList(const std::vector<room::Listing>& changed) override;
    void OnRoomCreated() override;
    void OnRoomJoined() override;
    void OnRoomLeft() override;
    void OnJoinFailed(room::Refusal why) override;
    void OnCreateFailed(room::Refusal why) override { OnJoinFailed(why); }

    void Init();
    void ShowCreate(int32_t text, bool canCreate);
    void ShowRooms();
    bool CreateRoom(const std::string& scene);
    void updateTime();
    void BattleStartC();
    Routine BattleStartB();
    Routine ProcessStartBattle();

    Ref<List> tbView;
    Ref<Button> btnRefresh, btnCreate, btnTellAll, btnBegin, btnKickOut;
    Ref<Widget> noListObj;
    Ref<PlayerInfoPanel> _PlayerInfoPanel;

    std::vector<room::Listing> dataList;
    Ptr<TeamBossSelectCellVO> vo;
    Ptr<User_pet> mainRole;
    std::string SelecMapName; // the scene of the chosen boss, by which rooms are told apart
    size_t _PlayerCount = 0;
    bool IsBattleStart = false; // all members are ready
    RoutineHandle starting_;
};

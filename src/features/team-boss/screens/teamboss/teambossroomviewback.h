#pragma once

#include "battle/net/basenetconnection.h"
#include "data/team-boss/teambosses.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class PlayerInfoPanel;

/// An older page for the rooms of the team boss, which only developer tools open. It has no separate view for the inside of a room: the
/// player's room is the first row of the list, and the button that opened it also closes it. It works online only.
class TeamBossRoomView_Back : public M::Network::BaseNetConnection {
public:
    void setData(Ptr<TeamBossSelectCellVO> choice);
    /// Leaves the room. With `staysConnected` = 0, disconnects from the room server, too.
    void Closs(int32_t staysConnected);

    void onClickRefresh();
    /// Opens a room. When the player is in a room already, the room's master closes it instead, and other members leave it.
    void onClickCreate();
    void SendWorld();
    /// Starts the battle on all members' clients, if the player leads the room.
    void B_InTheRoom_ReadyOrCancel();
    /// Removes all other members, if the player leads the room.
    void B_RumqRPC_KictOut();

    // Called over the network on the clients of the room's members.
    /// Updates the page for the room's members and for the player's role in it. The room's master also writes the members into the
    /// room's keys, for the list.
    void RefreshPlayerInfo();
    /// Called when the room's master starts the battle. Marks this player as ready.
    void BattleStart();
    /// Called when the room's master closes the room.
    void RumqRPC_DisRoom();
    /// Called when the room's master removes the other members.
    void RumqRPC_KictOut();

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;
    void SetRoomnetPlayerInfo() override;

    bool AutoJoin = false; // The page joins the room of an accepted invitation as soon as the list of rooms has arrived.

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
    std::string SelecMapName; // the scene of the chosen boss; the list shows only rooms with the same scene
    size_t _PlayerCount = 0;
    bool IsBattleStart = false; // whether all members are ready for the battle
    RoutineHandle starting_;
};

#pragma once

#include "battle/net/basenetconnection.h"
#include "features/guild/model/war.h"
#include "platform/ui/list.h"
#include "platform/ui/widgets.h"

class GuildFightMatching;
struct User_guild_fight_room;

/// The list of rooms in which members of the guild gather to fight for one city. The game server stores the list, so that it is the same
/// for all members. When the player joins a room, GuildFightMatching is shown instead.
class GuildFightRoomView : public M::Network::BaseNetConnection {
public:
    void SetData(Ptr<GuildFightMapCell_VO> city);
    /// Switches to another city while the window stays open.
    void SwapData(Ptr<GuildFightMapCell_VO> city) { SetData(std::move(city)); }
    void jjoinRoom(const std::string& room);
    /// Returns the page of the player's team, which is shown instead of the list while the player is in a room.
    Ref<GuildFightMatching> Team() const { return team_; }
    /// Opens a room for the guild's team, unless the city has as many rooms already as it allows.
    void onClickCreate();
    /// Returns whether the player can't enter the city now, and shows the reason.
    bool IsClosed() const;

    /// Remote call to all players in the room: "startPiPei" starts the search for an opponent, and "backClose" ends it. Only the room's
    /// master can start it, but any member of the team can end it.
    void BackPiPei(std::string tip);
    /// Reports the room's members to the game server. `sts` 1 means that nobody can join now. `upOrset` is 0 for a new room, or 1 to update
    /// it.
    void UpRoomInfoToSQL(int32_t sts, int32_t upOrset);

    std::string autoJoinName; // name of a room to join as soon as the connection to the list of rooms is there

    room::Lobby typedLobby() const override;
    void SetNetRoomViewID() override;
    void SetRoomnetPlayerInfo() override;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnLobbyJoined() override;
    void OnRoomJoined() override;
    void OnJoinFailed(room::Refusal why) override;
    void OnCreateFailed(room::Refusal why) override { OnJoinFailed(why); }
    void OnRoomList(const std::vector<room::Listing>& changed) override;
    void OnAfterFrame() override;

    void GetListToAPI();
    void LookAgain();
    void ShowCount(size_t rooms);
    bool CreateRoom(const std::string& name);

    Ref<GuildFightMatching> team_;
    Ref<List> tbView;
    Ref<Widget> noListObj;
    Ref<Label> txtNum;
    std::vector<Ptr<User_guild_fight_room>> GuildRoomList;
    Ptr<GuildFightMapCell_VO> vo;
    Ptr<User_pet> mainRole;
    std::string joining_; // the room that the player tried to join last
    double nextLook_ = 0; // time from which the list may be requested again
    bool isLookDue_ = false;
    bool IfCanCreate = false;
    bool isListKnown_ = false; // whether the current city's list has arrived
    bool isOpening_ = false; // the player wants to open a room, but the connection or the list is still missing
};

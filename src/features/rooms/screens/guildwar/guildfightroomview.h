#pragma once

#include "features/guild/model/guildwar.h"
#include "features/rooms/model/basenetconnection.h"
#include "platform/ui/list.h"

class GuildFightMatching;

/// The rooms of one city in which members of the guild gather. The game server keeps the list, so that it is the same for all.
/// Whoever joins a room goes on in GuildFightMatching.
class GuildFightRoomView : public M::Network::BaseNetConnection, public GuildFightRooms {
public:
    void SetData(Ptr<GuildFightMapCell_VO> city) override;
    void SwapData(Ptr<GuildFightMapCell_VO> city) override { SetData(std::move(city)); }
    void jjoinRoom(const std::string& room) override;
    void onClickCreate();
    bool IsClosed() const;

    /// Starts the search for an opponent with "startPiPei", or ends it with "backClose", on every machine of the room.
    void BackPiPei(std::string tip);
    /// Tells the game server who is in the room. `sts` 1: nobody can join now. `upOrset` 0 enters a new room.
    void UpRoomInfoToSQL(int32_t sts, int32_t upOrset);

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

    Ref<GuildFightMatching> team_; // is shown in place of the list while the player is in a room
    Ref<List> tbView;
    Ref<Widget> noListObj;
    Ref<Label> txtNum;
    std::vector<Ptr<User_guild_fight_room>> GuildRoomList;
    Ptr<GuildFightMapCell_VO> vo;
    Ptr<User_pet> mainRole;
    std::string joining_; // the room that was asked for last
    double nextLook_ = 0; // at the list of the game server
    bool isLookDue_ = false;
    bool IfCanCreate = false;
    bool isListKnown_ = false; // of the shown city
    bool isOpening_ = false; // a room was asked for before there was a connection, or the list
};

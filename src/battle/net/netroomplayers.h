#pragma once

#include "platform/data.h"

namespace M::Network {

/// A player in a room battle, with his heroes.
struct NetRoomPlayerInfo {
    /// The number of one `RoomView` of a hero, which is the same on all machines. `name` is the name of its object.
    struct ViewInfo {
        std::string name;
        int32_t viewId = 0;
    };
    /// A hero of the player. Its `RoomView`s are numbered downwards from `viewId`, and there can be up to 20.
    struct Player {
        std::string uid;
        int32_t actorNumber = 0;
        int32_t viewId = 0;
        std::string name;
        std::vector<Ptr<ViewInfo>> views;
    };

    int32_t actorNumber = 0;
    std::string uid;
    int32_t camp = 0;
    int32_t position = 0; // number among the players of the camp, from 1
    std::vector<Ptr<Player>> players;
};

/// The players of a room battle with their camps, positions and heroes, and the numbers of the heroes' `RoomView`s. The room's master
/// publishes this list, so that all machines create the same heroes.
struct NetRoomPlayers {
    /// Returns the players who are in the room now, without the battle server, and reserves the view numbers of their heroes.
    static NetRoomPlayers OfRoom();
    static NetRoomPlayers FromText(std::string_view text);
    std::string ToText() const;

    /// Returns the user ids of all players except `ignoreId`, separated by commas.
    std::string GetAllPlayerUIDList(std::string_view ignoreId) const;
    /// These functions return null, or -1, if there is no such player.
    Ptr<NetRoomPlayerInfo> GetPlayerInfo(int32_t playerId) const;
    Ptr<NetRoomPlayerInfo::Player> GetPlayer(int32_t viewId) const;
    int32_t GetPlayerCamp(int32_t playerId) const;
    int32_t GetPlayerPosition(int32_t playerId) const;

    std::vector<Ptr<NetRoomPlayerInfo>> players;
};

}

#pragma once

#include "platform/data.h"

namespace M::Network {

/// A player in a room battle.
struct NetRoomPlayerInfo {
    /// A view of a hero besides the main one.
    struct ViewInfo {
        std::string name;
        int32_t viewId = 0;
    };
    /// One hero. Its views count down from `viewId`, up to 20.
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
    int32_t position = 0; // within the camp, from 1
    std::vector<Ptr<Player>> players;
};

/// Who plays in a room battle, where, and under which numbers the room knows the heroes. The master publishes it, so that
/// everybody creates the same heroes without being told one by one.
struct NetRoomPlayers {
    /// Returns the players of the present room, without the battle server.
    static NetRoomPlayers OfRoom();
    static NetRoomPlayers FromText(std::string_view text);
    std::string ToText() const;

    /// Returns the user ids of all others, joined by commas.
    std::string GetAllPlayerUIDList(std::string_view ignoreId) const;
    /// These give none, or -1, when there is no such player.
    Ptr<NetRoomPlayerInfo> GetPlayerInfo(int32_t playerId) const;
    Ptr<NetRoomPlayerInfo::Player> GetPlayer(int32_t viewId) const;
    int32_t GetPlayerCamp(int32_t playerId) const;
    int32_t GetPlayerPosition(int32_t playerId) const;

    std::vector<Ptr<NetRoomPlayerInfo>> players;
};

}

#pragma once

#include "platform/room/value.h"

namespace room {

/// A member of a room, also while disconnected.
struct Player {
    template <class Wire> void Fields(Wire& wire) { wire & number & user & name & keys & isAway; }

    /// Numbers start at 1 in each room and aren't used again. -1 means that the player is in no room.
    int32_t number = -1;
    std::string user;
    std::string name;
    Keys keys;
    /// The connection was lost, or the member left and wants to come back. The place is kept for a while.
    bool isAway = false;
    bool isMe = false;
};

/// A group of rooms, in which clients look for one.
struct Lobby {
    template <class Wire> void Fields(Wire& wire) { wire & name & type; }
    bool operator==(const Lobby&) const = default;

    /// The values of `type`: clients can list the rooms, or only find them by filters.
    static constexpr uint8_t Listed = 0, Filtered = 2;

    std::string name;
    uint8_t type = Listed;
};

/// The settings of a room, which its master may change.
struct Options {
    template <class Wire> void Fields(Wire& wire) { wire & places & isOpen & isVisible & keepsAway & keepsEmpty & listed & forgetsLeavers; }
    bool operator==(const Options&) const = default;

    uint8_t places = 0; // the most members; 0 means as many as a room can have
    bool isOpen = true;
    bool isVisible = true;
    int32_t keepsAway = 0; // milliseconds for which an absent member keeps the place
    int32_t keepsEmpty = 0; // milliseconds for which an empty room is kept
    std::vector<std::string> listed; // the keys that the room list shows and that filters can test
    bool forgetsLeavers = true; // delete the buffered calls of members who have left for good
};

/// A room as the lobby's room list shows it.
struct Listing {
    template <class Wire> void Fields(Wire& wire) { wire & name & members & places & isOpen & isVisible & isGone & keys; }

    std::string name;
    uint8_t members = 0;
    uint8_t places = 0;
    bool isOpen = false;
    bool isVisible = false;
    bool isGone = false;
    Keys keys;
};

/// The room that a client is in.
struct Room {
    template <class Wire> void Fields(Wire& wire) { wire & name & lobby & options & keys & master; }

    std::string name;
    Lobby lobby;
    Options options;
    Keys keys;
    int32_t master = 0;
};

/// Why a request was refused.
enum class Refusal : int16_t {
    None = 0,
    NoAnswer = -1, // the connection was lost
    NotNow = -2, // there is no connection, or another request is running
    OtherNames = -3, // the room's players have another list of shared names, so they would misread the names in calls
    NoSuchRoom = 32758,
    NoMatch = 32760,
    ServerFull = 32762,
    Closed = 32764,
    Full = 32765,
    NameTaken = 32766,
};

/// Each member can create this many views: ids from `number` * 10,000 on.
constexpr int32_t ViewsPerMember = 10000;
/// The user id of battle servers. A battle server becomes the master of the room that it enters.
constexpr std::string_view BattleServerUser = "-99999";

}

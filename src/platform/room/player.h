#pragma once

#include "platform/room/value.h"

namespace room {

/// One who plays in a room, also while away.
struct Player {
    template <class Wire> void Fields(Wire& wire) { wire & number & user & name & keys & isAway; }

    /// Counted up from 1 in each room; -1 outside.
    int32_t number = -1;
    std::string user;
    std::string name;
    Keys keys;
    /// The line is down or the member left to come back. The place is kept for a while.
    bool isAway = false;
    bool isMe = false;
};

/// Where clients look for rooms. Type 2 is one whose rooms are found by filters.
struct Lobby {
    template <class Wire> void Fields(Wire& wire) { wire & name & type; }
    bool operator==(const Lobby&) const = default;

    std::string name;
    uint8_t type = 0;
};

/// What the master of a room may change.
struct Options {
    template <class Wire> void Fields(Wire& wire) { wire & places & isOpen & isVisible & keepsAway & keepsEmpty & listed & forgetsLeavers; }
    bool operator==(const Options&) const = default;

    uint8_t places = 0; // 0: as many as a room can have
    bool isOpen = true;
    bool isVisible = true;
    int32_t keepsAway = 0; // milliseconds for which an absent member keeps the place
    int32_t keepsEmpty = 0; // milliseconds for which the room exists without anybody
    std::vector<std::string> listed; // the keys that the lobby shows and filters see
    bool forgetsLeavers = true; // buffered calls of members who left for good
};

/// A room as its lobby shows it.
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
    NotNow = -2, // there is no connection, or another request is under way
    OtherNames = -3, // the room's players know other names by the numbers that calls carry
    NoSuchRoom = 32758,
    NoMatch = 32760,
    ServerFull = 32762,
    Closed = 32764,
    Full = 32765,
    NameTaken = 32766,
};

/// Each member may give this many objects ids of its own.
constexpr int32_t ViewsPerMember = 10000;
/// The battle server's user id. Who has it leads every room it enters.
constexpr std::string_view BattleServerUser = "-99999";

}

#pragma once

#include <cstdint>
#include <string_view>

namespace M::Battle {

/// The kinds of battles in rooms: duels; duels of several rounds with three heroes each; three or five players per side; and all players
/// together against a boss. Teams of two or three can also fight a duel.
enum class NetBattleType : int32_t { None, PVP1, PVP1_3P, PVP3, PVP5, PVE };

/// The differences between the kinds of battles in rooms. Only the table behind this class contains their names.
struct RoomBattleKind {
    NetBattleType type;
    const char* text; // value of the room's property "nr1"
    const char* lobby; // beginning of the names of lobbies with such rooms
    const char* loadingScreen; // name of a template
    int32_t heroes; // number of heroes for each player
    int32_t heroesFor; // type for the request that fetches these heroes from the game server; see OtherHeroes
    int32_t lives; // number of deaths after which a camp loses; only counted if IsTeamBattle()
    int32_t robotMind; // id in base_ai of the behaviour tree for robots; 0: the usual one
    bool hasReturns; // true: dead heroes are revived after some time

    bool IsTogether() const { return type == NetBattleType::PVE; }
    /// Whether two teams fight each other and dead heroes are revived.
    bool IsTeamBattle() const { return hasReturns && !IsTogether(); }

    static const RoomBattleKind& Of(NetBattleType type);
    /// Returns the kind with this value of the room's property "nr1". Any unknown text means a duel.
    static const RoomBattleKind& Of(std::string_view text);
    /// Returns the kind of battles in rooms of this lobby, or null if the lobby isn't for battles.
    static const RoomBattleKind* OfLobby(std::string_view lobby);
};

}

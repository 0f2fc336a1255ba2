#pragma once

#include <cstdint>
#include <string_view>

namespace M::Battle {

/// The kinds of battles in rooms: duels, duels of three heroes each in rounds, three or five against each other, and together against a
/// boss. Duels are also fought by teams of two or three.
enum class NetBattleType : int32_t { None, PVP1, PVP1_3P, PVP3, PVP5, PVE };

/// What the kinds of battles in rooms differ in. This table is the only place that knows their names.
struct RoomBattleKind {
    NetBattleType type;
    const char* text; // the room's key "nr1"
    const char* lobby; // how the names of the lobbies begin in which such rooms are found
    const char* loadingScreen; // a template
    int32_t heroes; // that each player brings
    int32_t heroesFor; // how the game server is asked for these heroes; see OtherHeroes
    int32_t lives; // deaths that a side can bear
    int32_t robotMind; // the row of base_ai with which robots think; 0 for the usual one
    bool hasReturns; // the fallen come back after a while

    bool IsTogether() const { return type == NetBattleType::PVE; }
    /// Returns whether two teams fight each other and the fallen come back.
    bool IsTeamBattle() const { return hasReturns && !IsTogether(); }

    static const RoomBattleKind& Of(NetBattleType type);
    /// Returns the kind that the room's key names. Any other text is a duel.
    static const RoomBattleKind& Of(std::string_view text);
    /// By the name of the lobby in which players found the room; null for other lobbies.
    static const RoomBattleKind* OfLobby(std::string_view lobby);
};

}

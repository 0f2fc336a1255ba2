#pragma once

#include "servers/game.h"

#include <optional>

/// How battles in rooms ended, as their battle servers reported it. So a match counts correctly even if a player lost the connection, and
/// one whose battle server failed (`Gone`) costs nobody anything.
namespace matches {

enum class End : int64_t { Unknown, Lost, Won, Gone };

/// The kinds of matches, as they are called in the data of a room.
constexpr auto duel = "1v1", rounds = "1v1_3P", boss = "PvE", war = "3v3";

/// Begins a match of that kind in the room that the request names, and a fight for it (see fights::Begin). Its end is unknown, unless the
/// battle in that room is already over.
void Begin(server::Player& player, std::string_view kind, const json::object& request, json::value what = true);
/// Returns how the player's last match of that kind has ended.
End Of(const server::Player& player, std::string_view kind);
/// Returns whether a battle server runs that match. Matches against robots run on the player's own machine.
bool IsInRoom(const server::Player& player, std::string_view kind);
/// Returns whether a battle server runs that match, and hasn't reported its end yet.
bool GoesOn(const server::Player& player, std::string_view kind);
/// Marks a match as left (see Leave) if a player's client reports a victory before the battle server does, so that it ends when the battle
/// server reports its result. Returns whether that is so.
bool LeaveIfEarly(server::Player& player, std::string_view kind, const json::value& win);

/// How a match that counts has ended.
struct Result {
    bool isWon = false;
    bool isOfToday = true; // see fights::Ended
};
/// Ends a match that the player has begun, with the result that their client reports. If the battle server has reported another one, that
/// one counts. Returns nullopt if the match doesn't count: it has ended before, a victory is claimed too early, or the battle server
/// failed.
std::optional<Result> EndWithReport(server::Player& player, std::string_view kind, const json::value& win);

/// What the battle server reported about the player's team.
struct Team {
    int64_t others = 0; // how many teammates there were at the beginning
    bool isBest = false;
    int64_t power = 0, enemyPower = 0;
    int64_t boss = 0; // the row of base_teamboss that was fought, or 0 if the battle server didn't tell it
};
/// Returns what the battle server reported about the player's team in the last match of that kind.
Team TeamOf(const server::Player& player, std::string_view kind);

/// Notes that the player won't see the result of the last match of that kind, for WhenLeft.
void Leave(server::Player& player, std::string_view kind);
/// Registers what happens with matches whose result the player doesn't see, such as after closing the program. `close` is called at the
/// next login or, if the match is still running then, when its battle server reports the end.
struct WhenLeft {
    WhenLeft(std::string_view kind, std::function<void(server::Player&)> close);
};

/// A duel whose result the player doesn't see.
struct LeftDuel : Result {
    Team team;
    const server::Player* other = nullptr; // the opponent, or null if none is known, such as after a match against a robot
};
/// Registers how duels of that kind count whose result the player doesn't see. `count` is called as in WhenLeft, by EndLeftDuel, and at
/// once for a duel that the player has left after an opponent was found, but before it has begun.
struct WhenDuelLeft : WhenLeft {
    WhenDuelLeft(std::string_view kind, std::function<void(server::Player&, const LeftDuel&)> count);
};
/// Ends a duel whose result the player won't see, if there is one. It counts as lost, unless its battle server reported otherwise.
void EndLeftDuel(server::Player& player, std::string_view kind);

}

#pragma once

#include "servers/game.h"

#include <optional>

/// How battles in rooms ended, as their battle servers tell. So each player's match counts as it was, also for whoever lost the
/// connection, and one that the servers lost costs nobody anything.
namespace matches {

enum class End : int64_t { Unknown, Lost, Won, Gone };

/// The kinds of rooms, as a room's keys name them.
constexpr auto duel = "1v1", rounds = "1v1_3P", boss = "PvE", war = "3v3";

/// A match of that kind begins, in the room that the request names, and with it a fight (see fights::Begin). Nothing is known of its end,
/// unless the room has no battle any more.
void Begin(server::Player& player, std::string_view kind, const json::object& request, json::value what = true);
/// Returns how the player's last match of that kind has ended.
End Of(const server::Player& player, std::string_view kind);
/// Returns whether a battle server runs that match. Those against robots take place on the player's own machine.
bool IsInRoom(const server::Player& player, std::string_view kind);
/// Returns whether a battle server runs that match, and hasn't told its end yet.
bool GoesOn(const server::Player& player, std::string_view kind);
/// Whether a player claims a victory before the battle server has said so. The match is closed when that one tells its end.
bool IsTooEarly(server::Player& player, std::string_view kind, const json::value& win);

/// Ends a match that the player has begun (see fights::Begin), by what their client tells. Returns whether it was won, or nothing if
/// nothing counts: it has ended before, the victory comes too early, or the battle server is no more. What that one has said holds.
std::optional<bool> EndTold(server::Player& player, std::string_view kind, const json::value& win);
/// The same for a match whose result the player won't see. Whoever left it has lost, unless its battle server says otherwise.
std::optional<bool> EndLeft(server::Player& player, std::string_view kind);

/// Returns another player of the last match of that kind in a room, or null if the game has played against this one.
server::Player* OtherOf(server::Player& player, std::string_view kind);

/// What the battle server told of the player's side.
struct Team {
    int64_t others = 0; // who set out with the player
    bool isBest = false;
    int64_t power = 0, enemyPower = 0;
};
Team TeamOf(const server::Player& player, std::string_view kind);

/// Notes that the player won't see the result of the last match of that kind, for WhenLeft.
void Leave(server::Player& player, std::string_view kind);
/// For matches whose result the player won't see, such as after closing the program. `close` is called at the next login, and if the match
/// still goes on then, once its battle server has told the end. Who has left a duel before it began on the player's side, but after it was
/// found, has lost it at once.
struct WhenLeft {
    WhenLeft(std::string_view kind, std::function<void(server::Player&)> close);
};

}

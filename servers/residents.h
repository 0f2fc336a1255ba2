#pragma once

#include "servers/game.h"

#include <span>

namespace server {

/// The residents: players whom the server plays. The first has the uid 200001, the next 200002, and so on. Every fourth one is offline.
/// New ones belong at the end, as worlds keep the players' data by uid, and the residents' guilds name their members by these places.
struct Resident {
    Words name; // the language of whoever is first in a new world decides; see Game::HasOrGetsRole
    int32_t lv; // the level at which they begin
};
std::span<const Resident> Residents();

constexpr int32_t firstResident = 200'001;
bool IsResident(int64_t uid);
/// Returns the name that a resident has in this player's world.
std::string NameOf(const Player& anybody, int32_t resident);

/// Factors for the attributes of teammates whom the computer controls in fights against a boss. With these they survive, but leave
/// defeating the boss to the players.
constexpr auto teamMateFactors = "0.35,0.35,1,1,1";

}

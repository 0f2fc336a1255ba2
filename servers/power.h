#pragma once

#include <cstdint>

namespace server {

class Player;

/// Returns the power with which a player ended their last day. A day's rankings are paid when the next one has begun and residents have
/// grown.
int64_t FightYesterday(const Player& player);
/// Returns the power of the team that fights in the arena, as the player's client has told it. Residents fight with what they have.
int64_t ArenaPower(const Player& player);

}

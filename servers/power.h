#pragma once

#include <cstdint>

namespace server {

class Player;

/// Returns the power with which a player ended their last day. Rankings of a day are paid only when the next one has begun and residents
/// have become stronger.
int64_t FightYesterday(const Player& player);
/// Returns the power of the team that fights in the arena, as the player's client has reported it. Residents never report one: theirs is
/// estimated, as only three heroes fight there, and `fight` counts the companion, too.
int64_t ArenaPower(const Player& player);

}

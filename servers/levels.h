#pragma once

#include "platform/ref.h"

#include <cstdint>

struct Base_vip;

namespace server {

class Player;
struct Words;

/// Returns whether the player's level has unlocked a feature of the game, such as `g公会` (BtnFuncCellType).
bool HasUnlocked(const Player& player, int32_t feature);
/// Returns the row of the player's VIP level, which says how often a day something is allowed, or null.
Ptr<Base_vip> RightsOf(const Player& player);
/// Refuses with the text `none` if the player has done something `done` times already, and the VIP level allows no more. `most` is the
/// column with that limit.
void RequireRight(const Player& player, int32_t Base_vip::* most, int64_t done, const Words& none);
/// Takes the price of something that costs more each time. After the last price in the table, it stays the same. `kind` is one of the kinds
/// in Base_cost_get, and `bought` says how often the player has bought it before.
void PayNext(Player& player, int32_t kind, int64_t bought);
/// Adds experience, and raises the player's level as far as it reaches. The main roles get the same level, and each new level brings
/// stamina.
void GainExperience(Player& player, int64_t gained);
/// Whether all heroes that the player trains have reached the highest level. Then no task may ask for raising another one. Returns false if
/// there are none.
bool HasRaisedAllHeroes(Player& player);

}

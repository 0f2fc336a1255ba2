#pragma once

#include "features/guild/server/guilds.h"

/// The two daily rankings of damage to the guild bosses: the members of a guild, and all guilds. Both bring prizes.
namespace guilds {

/// Returns today's damage of all players: an object by player id, which contains the damage by boss id.
json::object& HurtsOfToday(Player& anybody);
/// Returns a member's damage today to all bosses together.
int64_t TotalOfToday(Player& member);
/// Adds a member's damage to a boss to both rankings of today.
void CountHurt(Player& member, Guild& guild, int32_t boss, int64_t hurt);
/// Sets a guild's damage to 0 for a new day.
void ForgetHurt(Guild& guild);
/// Returns the member's place in today's ranking of the guild, counted from 1, or 0 without any damage.
int64_t PlaceInGuild(Player& member, const Guild& guild);

enum class Ranked : uint8_t { Members, Guilds };
/// Returns the player's places in both rankings, and the rows of one of them.
json::object Ranks(Player& player, Ranked who);
/// Returns the three players with the most damage to a boss, from all guilds.
json::array BestAgainst(Player& player, std::string_view boss);

/// Sends the prizes for a day that is over. `hurts` is that day's HurtsOfToday(). Members who haven't fought get only the guild's prize.
void PayPrizes(Player& anybody, const json::object& hurts, int64_t day);
/// Sends the prizes to a member who leaves the guild during the day.
void PayPrizeEarly(Player& member, Guild& guild);

}

#pragma once

#include "features/guild/server/guilds.h"

/// The damage to the bosses of a day makes two rankings: of a guild's members, and of the guilds. Both bring prizes.
namespace guilds {

/// What members have done today: by member, and there by boss.
json::object& HurtsOfToday(Player& anybody);
/// Returns what one member has done today to all bosses.
int64_t TotalOfToday(Player& member);
/// Returns the member's place of today in the guild, from 1; 0 for those without damage.
int64_t PlaceInGuild(Player& member, const Guild& guild);

enum class Ranked : uint8_t { Members, Guilds };
/// Returns the player's places in both rankings, and the rows of one of them.
json::object Ranks(Player& player, Ranked who);
/// Returns the rows of the best three of all guilds against one boss.
json::array BestAgainst(Player& player, std::string_view boss);

/// Pays all prizes of a day that is over.
void PayPrizes(Player& anybody, const json::object& hurts, int64_t day);
/// Pays somebody who leaves the guild before the day is over.
void PayPrizeEarly(Player& member, Guild& guild);

}

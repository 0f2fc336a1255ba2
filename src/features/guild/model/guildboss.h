#pragma once

#include "data/base/fwdrows.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <vector>

/// The guild bosses, which open one after the other. All members of a guild fight against the same boss, whose life is stored between their
/// fights. The bosses' screens, the red dots and the battle use these functions.
namespace GuildBoss {

/// Returns the bosses in the order in which they open.
const std::vector<Ptr<Base_guild_boss>>& Chain();
/// Returns how much life a boss has left, in percent. `place` is the index in Chain(). It is 100 if the server hasn't sent a value.
float LifeLeft(size_t place);
/// Returns whether the boss at this index in Chain() can be attacked, since the one before it is dead.
bool IsOpen(size_t place);

/// Starts a battle against a boss, which begins with the life that earlier fights of the guild have left. Afterwards the boss's panel
/// opens.
void Fight(const Ptr<Base_guild_boss>& boss);
/// Starts a battle against the guild's current boss, if the player has an attempt left today.
void FightPresent();
/// Returns the player's place in a ranking from a field of a reply, or 0 if the field contains a word instead of a number.
int32_t PlaceIn(const json::object& reply, std::string_view name);
/// Returns whether the bosses can't be attacked at this time: in the last quarter of an hour of each day the rankings are calculated.
bool IsClosed(int32_t serverTime);
/// Returns whether the bosses can't be attacked now, and shows a notice if so.
bool TellClosed();
/// Returns the day of the month on the server. The guild's common progress starts again each day.
int32_t Today();

}

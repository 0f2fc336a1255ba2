#pragma once

#include "data/tables/fwd.h"
#include "platform/data.h"
#include "platform/ref.h"

#include <vector>

/// The chain of guild bosses, whose life all members share. The boss's screens, red dots and the battle agree on these rules.
namespace GuildBoss {

/// The bosses in the order in which they open.
const std::vector<Ptr<Base_guild_boss>>& Chain();
/// Returns how much life a boss has left, in percent. Bosses that the server doesn't tell of are unhurt.
float LifeLeft(size_t place);
/// Returns whether the boss before it is dead.
bool IsOpen(size_t place);

/// Begins a battle against a boss with the life that the guild has left it. Afterwards the boss's own panel opens.
void Fight(const Ptr<Base_guild_boss>& boss);
/// Begins one against the boss that the server has named, if the player has an attempt left.
void FightPresent();
/// Returns the place in a ranking that a reply names, or 0 if it is told as a word.
int32_t PlaceIn(const json::object& reply, std::string_view name);
/// The last quarter of an hour of the server's day belongs to the rankings.
bool IsClosed(int32_t serverTime);
/// Returns whether the bosses rest now, and tells the player so.
bool TellClosed();
/// Returns the day of the month on the server. What the guild does together begins anew with each one.
int32_t Today();

}

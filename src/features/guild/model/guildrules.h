#pragma once

#include "data/guild/rows.h"

struct User;
struct User_guild;

/// Rules for guilds that the screens, the red dots and the local server have in common.
namespace GuildRules {

/// Shortens a guild's notice to the length that fits into its box, and replaces line breaks that would begin a fourth line.
std::string Notice(std::string_view written);

/// The parts of a guild's emblem, with the values of "icon_type".
enum Layer : int32_t { Picture = 1, Border, Background };

/// Returns whether a guild may use this part of an emblem. `guild` is null for a guild that is being founded.
bool IsUnlocked(const Base_guildIcon& part, User_guild* guild);

/// The reason why a player can't apply to a guild. If there are several, it is the first of them.
enum class Objection : uint8_t { None, Full, Level, Power };
/// `level` is the row of the guild's level, which tells how many members fit. If it is null, the guild counts as full.
Objection ObjectionTo(const User_guild& guild, const Base_guild* level, const User& player);

/// Returns the states of the boxes for the guild's daily sign-ins, in the format of SliderBoxsController: "0" not reached, "1" can be
/// claimed, "2" claimed. `flags` tells which boxes the member has claimed, `needed` the number of sign-ins for each box, and `count` the
/// number of today's sign-ins.
std::string BoxStates(std::string_view flags, std::string_view needed, int32_t count);

}

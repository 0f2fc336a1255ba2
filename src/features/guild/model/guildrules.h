#pragma once

#include "data/tables/guild.h"

struct User;
struct User_guild;

/// Rules of guilds that screens, red dots and the local server share.
namespace GuildRules {

/// Returns what a guild keeps of a notice: so much that its box shows all of it.
std::string Notice(std::string_view written);

/// The kinds of emblem parts, as "icon_type" counts them.
enum Layer : int32_t { Picture = 1, Border, Background };

/// Returns whether a guild may use this part of an emblem. Without a guild, for one that is being founded.
bool IsUnlocked(const Base_guildIcon& part, User_guild* guild);

/// Why a player can't apply to a guild. The first that holds counts.
enum class Objection : uint8_t { None, Full, Level, Power };
/// `level` is the row of the guild's level. Without one nobody fits in.
Objection ObjectionTo(const User_guild& guild, const Base_guild* level, const User& player);

/// Returns the states of the sign-in boxes as SliderBoxsController reads them: "0" not yet, "1" can be claimed, "2" claimed. `flags` are
/// the member's, `needed` the numbers of sign-ins, and `count` how many there are today.
std::string BoxStates(std::string_view flags, std::string_view needed, int32_t count);

}

#pragma once

#include <cstdint>
#include <string_view>

struct User_pet;

/// Questions about news of heroes for which the services of red dots have no node or key. Screens may ask them for marks of their own.
namespace RedMessage {

/// Returns whether a gem can be set into one of a hero's places for gems, or a better one than there is. `godGemStr` lists the gems by
/// place: "0" for an empty one, "-1" for a locked one.
bool CheckForHeroGemRedMessage(std::string_view godGemStr, int32_t godGemIndex);
/// Returns whether a hero of the line-up has a skill that can be raised, while the player has all skill points.
bool CheckHeroSkillRedMessage(const User_pet& hero);

}

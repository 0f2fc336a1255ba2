#pragma once

#include <cstdint>
#include <string_view>

struct User_pet;

/// Conditions for marks on heroes that aren't nodes of the tree of red dots. Screens call these functions themselves.
namespace RedMessage {

/// Returns whether a gem can be set into a hero's place, or replaced by a better one. `godGemStr` lists the hero's gems by place: "0" for
/// an empty place, "-1" for a locked one.
bool CheckForHeroGemRedMessage(std::string_view godGemStr, int32_t godGemIndex);
/// Returns whether a hero in the line-up has a skill that can be raised. This is only true while the player has the full number of skill
/// points.
bool CheckHeroSkillRedMessage(const User_pet& hero);

}

#pragma once

#include "data/base/fwdrows.h"
#include "platform/ref.h"

#include <cstdint>

struct User_pet;

/// Returns whether the hero's own ultimate skill is unlocked, by runes or because the player has become the hero's apprentice.
bool HasUltimate(const User_pet& hero);

/// Returns whether this hero is a master, who can teach a main hero an ultimate skill.
bool IsMaster(int32_t pid);

/// Returns the ultimate skill of the master whom the player has chosen for a career, or null if none is chosen. The main hero uses it in
/// place of the own one.
Ptr<Base_skill> ChosenUltimate(const User_pet& role, int32_t career);

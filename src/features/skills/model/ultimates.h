#pragma once

#include "data/tables/fwd.h"

#include <cstdint>

struct User_pet;

/// Whether the hero's own ultimate has opened, by its runes or by an apprenticeship.
bool HasUltimate(const User_pet& hero);

/// Whether a main role can learn this hero's ultimate.
bool IsMaster(int32_t pid);

/// The ultimate of the master whom the player has chosen for a career. The main role fights with it in place of its own. Null if
/// none is chosen.
Ptr<Base_skill> ChosenUltimate(const User_pet& role, int32_t career);

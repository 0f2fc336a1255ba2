#pragma once

#include "platform/ref.h"

#include <cstdint>

struct User_equip;

/// The next improvement that is possible for a piece of equipment.
enum class EquipHint : int32_t { NotWorn = -2, NoPiece = -1, Inlay = 0, Punch, Strengthen, Evolve, Nothing };

/// Returns whether the player's main role wears this piece. Only these pieces count for the player's power.
bool CountsForPlayer(const User_equip& piece);

/// Returns the first improvement in EquipHint that is unlocked and for which the player has the materials. The result is NotWorn for a
/// piece that nobody wears, and Nothing for one that doesn't count for the player's power.
EquipHint HintOf(const Ptr<User_equip>& piece);

/// The ids under which the table of OpenFunc says when these parts of the game are unlocked.
enum EquipFunction : int32_t { StrengthenFunction = 181, EvolutionFunction = 191, GemFunction = 581 };

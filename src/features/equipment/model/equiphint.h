#pragma once

#include "platform/ref.h"

#include <cstdint>

struct User_equip;

/// What the player could do next with a worn piece.
enum class EquipHint : int32_t { NotWorn = -2, NoPiece = -1, Inlay = 0, Punch, Strengthen, Evolve, Nothing };

/// Whether the main role that is played wears this piece. Others' pieces add nothing to the player's power.
bool CountsForPlayer(const User_equip& piece);

/// The first of these that is open and can be paid. Pieces that add nothing get none.
EquipHint HintOf(const Ptr<User_equip>& piece);

/// The functions of the game that work on equipment, as OpenFunc knows them.
enum EquipFunction : int32_t { StrengthenFunction = 181, EvolutionFunction = 191, GemFunction = 581 };

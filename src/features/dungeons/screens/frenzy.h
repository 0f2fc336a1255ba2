#pragma once

#include <cstdint>

/// The frenzy mode: a harder version of a stage's fight, for players who have won all stars of the stage.
namespace Frenzy {

/// Returns whether the player can choose this mode: he has all stars of the stage and the recommended power.
bool IsOpen(int32_t stars, int32_t advisedPower);
/// Raises the strength of the enemies in the current battle. Must be called when it has just begun.
void Strengthen();

}

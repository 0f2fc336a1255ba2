#pragma once

#include <cstdint>

/// A stronger kind of a stage's fight, for those who have won all its stars.
namespace Frenzy {

/// Returns whether it can be chosen: all stars are won, and the player is as strong as advised.
bool IsOpen(int32_t stars, int32_t advisedPower);
/// Makes the enemies of the battle that has just begun stronger.
void Strengthen();

}

#pragma once

#include <string>
#include <vector>

/// Simulates fights between players of equal power, and prints how long they last, how much life a skill takes, and when the opponent first
/// uses one. `only` selects levels and kinds; if it is empty, all are simulated.
void PrintDuels(int seeds, const std::vector<std::string>& only);

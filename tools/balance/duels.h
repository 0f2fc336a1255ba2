#pragma once

#include <string>
#include <vector>

/// Fights between players of equal power: how long they last, how much life a skill takes, and when the other side first uses one. Only
/// the levels and kinds that are named, or all.
void PrintDuels(int seeds, const std::vector<std::string>& only);

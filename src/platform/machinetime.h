#pragma once

#include <chrono>

/// Returns the seconds on a clock of this machine that never goes back. It may begin anywhere, but is the same for the whole process:
/// servers and whatever counts what somebody causes (`Turns`, `Budget`, `Commons`) go by it. A game has the clock of its
/// world.
inline double MachineTime() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

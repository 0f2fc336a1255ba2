#pragma once

#include <chrono>

/// Returns the seconds on a clock of this machine that never goes back. Its start is arbitrary, but the same for the whole process. Servers
/// use this clock, and so do the limits of what users may cause (`Turns`, `Budget`, `Commons`). The game itself uses the clock of its
/// world.
inline double MachineTime() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

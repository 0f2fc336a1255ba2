#pragma once

#include <cstdint>

/// From this level on, a new name costs a rename card. Text 8045 names the level, too.
constexpr int32_t RenameCardLevel = 30;

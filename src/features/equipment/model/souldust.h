#pragma once

#include <cstdint>

/// Returns how many pearls it costs to get the soul dust that is kept for the player.
constexpr int64_t SoulDustPrice(int64_t saved) { return saved / 24 + 1; }

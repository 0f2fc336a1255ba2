#pragma once

#include <cstddef>

/// How many places the rankings of the tower and of the world boss have. The server sends no more players, and the screens show the places
/// that nobody has reached as free.
inline constexpr size_t PlacesInRankings = 50;

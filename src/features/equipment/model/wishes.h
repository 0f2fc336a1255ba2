#pragma once

#include <cstdint>
#include <string>

struct User_artifact;

/// Returns the factor by which an artifact multiplies the awards of its wishes. It depends on the artifact's grade, on the number of active
/// points in this grade, and on the level of its soul.
float WishFactor(int32_t artifact, int32_t grade, int32_t points, int32_t soulLevel);
float WishFactor(const User_artifact& artifact);
/// Returns a text for players that names the bonus as a percentage, such as "Its wishes bring 32% more."
std::string WishBonusText(const User_artifact& artifact);

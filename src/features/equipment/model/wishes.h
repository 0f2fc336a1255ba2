#pragma once

#include <cstdint>
#include <string>

struct User_artifact;

/// Returns the factor by which an artifact multiplies the awards of its wishes. Each grade adds a part for its active points, and the sum
/// is multiplied depending on the soul's level.
float WishFactor(int32_t artifact, int32_t grade, int32_t points, int32_t soulLevel);
float WishFactor(const User_artifact& artifact);
/// Returns this factor as a text for players: "Its wishes bring 32% more."
std::string WishBonusText(const User_artifact& artifact);

#pragma once

#include <cstdint>
#include <string>

struct User_artifact;

/// How many times as much the wishes of an artifact bring. Each grade adds a share for its active points, and the soul multiplies the sum.
float WishFactor(int32_t artifact, int32_t grade, int32_t points, int32_t soulLevel);
float WishFactor(const User_artifact& artifact);
/// The same as players read it: "Its wishes bring 32% more."
std::string WishBonusText(const User_artifact& artifact);

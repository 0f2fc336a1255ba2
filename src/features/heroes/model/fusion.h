#pragma once

#include "data/tables/fwd.h"
#include "platform/ref.h"

#include <array>
#include <cstdint>
#include <vector>

/// The rules of the fusion furnace, for its screen and the server: cards of heroes become cards of others.
namespace fusion {

constexpr int32_t best = 5; // quality

/// What one fusion of so many cards costs, with the weakest of them of that quality.
int64_t Fee(int32_t quality, int32_t cards, bool isNamed);
/// Who may come out: heroes of that quality, but none of those that went in.
std::vector<Ptr<Base_pet>> Candidates(int32_t quality, const std::vector<int32_t>& without = {});
/// The quality that so many cards lead to: six of them reach the next one.
int32_t QualityAfter(int32_t quality, int32_t cards);

/// Cards by quality, from 1.
using Pool = std::array<int32_t, best + 1>;
/// How often all cards up to a quality can be fused: six of each make one of the next, which counts there.
int32_t Fusions(Pool pool, int32_t quality);

}

#pragma once

#include "data/tables/fwd.h"
#include "platform/ref.h"

#include <array>
#include <cstdint>
#include <vector>

/// The rules of the fusion furnace, for its screen and the server: cards of heroes become cards of others.
namespace fusion {

constexpr int32_t best = 5; // quality

/// Returns what one fusion costs, or 0 if it isn't possible. `quality` is that of the weakest card. With `isNamed` the player chooses the
/// hero, which takes four cards at least.
int64_t Fee(int32_t quality, int32_t cards, bool isNamed);
/// Who may come out: heroes of that quality, but none of those that went in.
std::vector<Ptr<Base_pet>> Candidates(int32_t quality, const std::vector<int32_t>& without = {});
/// Returns the quality of the new card: six cards make one of the next quality, fewer one of the same.
int32_t QualityAfter(int32_t quality, int32_t cards);

/// Cards by quality, from 1.
using Pool = std::array<int32_t, best + 1>;
/// Returns how many cards of the next quality all cards up to `quality` make. Six make one, and those made on the way count, too.
int32_t Fusions(Pool pool, int32_t quality);

}

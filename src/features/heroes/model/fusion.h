#pragma once

#include "data/base/fwdrows.h"
#include "platform/ref.h"

#include <array>
#include <cstdint>
#include <vector>

/// The rules of the fusion furnace, which turns cards of heroes into a card of another hero. The screen and the server use them.
namespace fusion {

constexpr int32_t best = 5; // the highest quality of heroes

/// Returns the price of a fusion, or 0 if it isn't possible. `quality` is the lowest quality of the cards. With `isNamed`, the player
/// chooses the new hero, which needs at least four cards.
int64_t Fee(int32_t quality, int32_t cards, bool isNamed);
/// Returns the heroes that a fusion can result in: all of this quality except those in `without`, whose cards are used.
std::vector<Ptr<Base_pet>> Candidates(int32_t quality, const std::vector<int32_t>& without = {});
/// Returns the quality of the new card. Six cards give a card of the next quality, fewer give one of the same quality.
int32_t QualityAfter(int32_t quality, int32_t cards);

/// The number of cards of each quality; the index is the quality.
using Pool = std::array<int32_t, best + 1>;
/// Returns how many cards of the next quality can be made from all cards up to `quality`. Six cards make one, and cards that are made on
/// the way are used again.
int32_t Fusions(Pool pool, int32_t quality);

}

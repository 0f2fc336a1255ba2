#pragma once

#include <cstdint>

namespace Rank {

/// By what players are ranked. The view "Ranking" opens with one.
enum class RankType : int32_t { Fight, Pk, Lv, Flower, Copy2 };

}

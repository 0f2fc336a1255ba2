#pragma once

#include <cstdint>

namespace Rank {

/// The rankings of players. The screen "Ranking" is opened with one of these values.
enum class RankType : int32_t { Fight, Pk, Lv, Flower, Copy2 };

}

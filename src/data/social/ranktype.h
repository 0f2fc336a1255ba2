#pragma once

#include <cstdint>

namespace Rank {

/// The rankings of players. The screen "Ranking" is opened with one of these values.
enum class RankType : int32_t { Fight, Pk, Lv, Flower, Copy2 };

}

/// The number of places that these rankings show. The table base_flower_ranking has prizes for as many.
inline constexpr int32_t RankedPlaces = 50;

#include "raidsv2.h"

#include "core/theworld.h"

std::string RaidsV2::awardNeed;

static const bool isFresh = OnFreshStart([] { RaidsV2::awardNeed.clear(); });

#pragma once

#include "platform/any.h"

#include <functional>
#include <string>
#include <vector>

/// The argument of the sweep screen: a stage to sweep (to repeat without a fight), or only the awards of a sweep.
struct RaidsV2VO {
    enum Type : int32_t { Results, Panel };

    RaidsV2VO() = default;
    /// `record` is the stage's record, a User_copy or User_copyactivity_outcast.
    RaidsV2VO(Type openType, const Any& record, std::string awardNeed = "");

    int32_t dataType = 0; // 0: main dungeon, 1: side stories
    int32_t cid = 0;
    Type openType = Results;
    std::vector<std::string> awardShowArr; // an award text for each sweep
    int32_t exp = 0, gold = 0;
    std::string name, award, awardNeed;
};

/// The argument of the question whether to buy new attempts at a stage.
struct TipResetFightVO {
    int32_t resetNum = 0, cost = 0; // the number of resets left today, and the price in pearls
    std::function<void()> EnterCB;
};

#pragma once

#include "battle/modes/arena/arena.h"

namespace M::Battle {

/// A match of the high ladder against a team that the game leads. How well it was fought is worth points.
class InGameManager_Ladder : public InGameManager_Arena {
public:
    void InitBattle() override;
    /// The points of this match, worked out at the first question.
    int32_t GetFightScore();

    /// The parts of a score, by the numbers of the game's settings.
    static int32_t TimePoints(float seconds);
    static int32_t LifePoints(float percent);
    static int32_t SkillPoints(const std::vector<int32_t>& skillTypes);
    static int32_t Integral(int32_t points);

private:
    void PrecessHitScore(const Message& message);

    static constexpr int32_t unknown = -1;
    int32_t LadderIntegral = unknown;
    std::vector<int32_t> moveTypeList; // the kinds of skill of the hero's hits
};

}

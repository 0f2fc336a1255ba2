#pragma once

#include "battle/modes/arena/arena.h"

namespace M::Battle {

/// A match of the high ladder against a team controlled by the computer. The score depends on the duration, the remaining life and the
/// skills used.
class InGameManager_Ladder : public InGameManager_Arena {
public:
    void InitBattle() override;
    /// The score of this match. It is calculated at the first call.
    int32_t GetFightScore();

    /// The parts of the score, with values from the game's settings.
    static int32_t TimePoints(float seconds);
    static int32_t LifePoints(float percent);
    /// Returns the score for the skills that have hit, given by their types.
    static int32_t SkillPoints(const std::vector<int32_t>& skillTypes);
    /// Converts the battle's score to ladder points, by the steps in the settings.
    static int32_t Integral(int32_t points);

private:
    void PrecessHitScore(const Message& message);

    static constexpr int32_t unknown = -1;
    int32_t LadderIntegral = unknown; // the ladder points of this match
    std::vector<int32_t> moveTypeList; // the types of the skills with which the hero has hit
};

}

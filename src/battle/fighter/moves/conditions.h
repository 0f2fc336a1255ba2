#pragma once

#include "battle/fighter/moves/frames.h"

namespace M {

struct CharacterInfo;

/// One situation in which a fighter may be. Ranges are in percent.
struct PossibleMoveStates {
    Enums::PossibleStates possibleState = Enums::PossibleStates::Stand;
    int32_t jumpArcBegins = 0, jumpArcEnds = 100;
    int32_t proximityRangeBegins = 0, proximityRangeEnds = 100;
    bool movingForward = true, movingBack = true, standBy = true;
    bool blocking = false, stunned = false;
    // Kept for stored data; the ranges decide.
    Enums::JumpArc jumpArc = Enums::JumpArc::Any;
    Enums::CharacterDistance opponentDistance = Enums::CharacterDistance::Any;
};

/// Another move of the same fighter must have been used, or be ready, or not be.
struct PlayerConditionsRequiredMoveInfo {
    /// The first of the three conditions that is set counts; without one it never holds.
    bool IsValidade(CharacterInfo* cInfo) const;

    std::string moveInfo;
    bool conditionAfterUse = false;
    float afterUseActiveTimeBegin = 0, afterUseActiveTimeEnd = 5; // seconds after its last use; an end of 0 is none
    bool conditionActiveWinInCD = false;
    bool conditionAfterCD = false;
};

/// What must be true of a fighter, so that a move may start or a hit may land. Empty lists ask for nothing.
struct PlayerConditions {
    std::vector<Enums::BasicMoveReference> basicMoveLimitation;
    std::vector<PossibleMoveStates> possibleMoveStates; // one of them
    std::vector<PlayerConditionsRequiredMoveInfo> requiredMoveInfo; // all of them
    bool requiredTarget = false;
};

}

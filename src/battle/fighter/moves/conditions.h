#pragma once

#include "battle/fighter/moves/frames.h"

namespace M {

struct CharacterInfo;

/// A state in which a fighter may be, for conditions of moves and hits. Ranges are in percent.
struct PossibleMoveStates {
    Enums::PossibleStates possibleState = Enums::PossibleStates::Stand;
    int32_t jumpArcBegins = 0, jumpArcEnds = 100;
    int32_t proximityRangeBegins = 0, proximityRangeEnds = 100;
    bool movingForward = true, movingBack = true, standBy = true;
    bool blocking = false, stunned = false;
    // The last two fields aren't used, as the ranges above decide. They exist only because stored data contains them.
    Enums::JumpArc jumpArc = Enums::JumpArc::Any;
    Enums::CharacterDistance opponentDistance = Enums::CharacterDistance::Any;
};

/// A condition that another move of the same fighter was used, is ready, or isn't ready.
struct PlayerConditionsRequiredMoveInfo {
    /// Tests the first of the three conditions below that is enabled. Returns false if none is.
    bool IsValidade(CharacterInfo* cInfo) const;

    std::string moveInfo;
    bool conditionAfterUse = false;
    float afterUseActiveTimeBegin = 0, afterUseActiveTimeEnd = 5; // seconds since the last use of that move; an end of 0 means no limit
    bool conditionActiveWinInCD = false;
    bool conditionAfterCD = false;
};

/// Conditions for a fighter, which must hold before a move can start or a hit can land. Empty lists are always met.
struct PlayerConditions {
    std::vector<Enums::BasicMoveReference> basicMoveLimitation;
    std::vector<PossibleMoveStates> possibleMoveStates; // one of these must match
    std::vector<PlayerConditionsRequiredMoveInfo> requiredMoveInfo; // all of these must match
    bool requiredTarget = false;
};

}

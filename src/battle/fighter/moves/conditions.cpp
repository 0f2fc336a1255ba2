/*
 * Decides from the time since another move's last use, or from its remaining CD, whether a
 * condition holds.
 */
#include "battle/fighter/moves/conditions.h"

#include "battle/fighter/characterinfo.h"
#include "core/theworld.h"

namespace M {

bool PlayerConditionsRequiredMoveInfo::IsValidade(CharacterInfo* cInfo) const
{
    if (moveInfo.empty() || !cInfo)
        return false;
    if (conditionAfterUse) {
        const float elapsed = float(TheWorld().clock.StepNow() - cInfo->MoveUsedTime(moveInfo));
        // The end is exclusive: with 0 and 5, an elapsed 5 fails.
        return elapsed >= afterUseActiveTimeBegin && (elapsed < afterUseActiveTimeEnd || afterUseActiveTimeEnd <= 0);
    }
    const bool isInCD = cInfo->GetLaveCD(moveInfo) > 0;
    return conditionActiveWinInCD ? isInCD : conditionAfterCD && !isInCD;
}

}

/*
 * Holds the tables of moves and sets of moves, and leads a stance from the name of its set to the
 * shared definition, then to a copy that a battle may change.
 */
#include "battle/fighter/moves/movesetdata.h"

#include "battle/net/utility.h"

#include "core/log.h"
#include "presentation/camera/settings.h"

DESCRIBE(M::MoveSetDataScriptableObj, name, basicMoves, attackMoves, cinematicIntro, cinematicOutro, substitution, victory, failure,
    overrideFalldownEffect, FallDownLowEffect, FallDownHightEffect, useHitRecoverBreakerEffect, hitRecoverBreakerEffect,
    overrideaCameraSetting)
DESCRIBE(M::MoveSetData, combatStance, moveSetData, moveSetDataPath)

namespace M {

text::Records<MoveInfo> moveInfos("move");
text::Records<MoveSetDataScriptableObj> moveSets("moves", /*order=*/1);

Ptr<const MoveSetDataScriptableObj> MoveSetData::originalMoveSetData() const
{
    std::string name = moveSetData;
    // The path counts only if there is no name. Its last part is the name of the set: "PACK|NAME"
    // gives NAME.
    if (name.empty() && !moveSetDataPath.empty())
        name = RoomnetNetAssetIDExtensions::ToRUMQAssetID(moveSetDataPath).back();
    const auto found = moveSets.Find(name);
    if (!found)
        spdlog::error("MoveSetData 数据异常！请检查数据！ ('{}': there is no such set of moves)", name);
    return found;
}

const Ptr<MoveSetDataScriptableObj>& MoveSetData::runtimeMoveSetData()
{
    if (!runtime_.made) {
        const auto original = originalMoveSetData();
        // An empty set stands in for a missing definition, so that basicMoves() and AttackMoves()
        // can dereference the result.
        runtime_.made = original ? New<MoveSetDataScriptableObj>(*original) : New<MoveSetDataScriptableObj>();
    }
    return runtime_.made;
}

}

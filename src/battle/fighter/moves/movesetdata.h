#pragma once

#include "battle/fighter/moves/basicmoves.h"
#include "battle/fighter/moves/moveinfo.h"

#include "platform/text/records.h"

namespace M {

namespace Battle::Cameras {
struct OverrideCameraSettingProperty;
}

/// All moves of one kind of fighter in one stance, as defined in content texts:
///
///     moves Warrior like=Person
///       attackMoves Attack1 like=Slash buttonExecution=Button1
struct MoveSetDataScriptableObj {
    std::string name;
    BasicMoves basicMoves;
    std::vector<MoveInfo> attackMoves;
    /// Moves for entrance, exit, replacing another hero, victory and defeat. Null if there is none.
    Ptr<MoveInfo> cinematicIntro, cinematicOutro, substitution, victory, failure;

    bool overrideFalldownEffect = false; // true: the next two replace the usual effects of a fall
    HitTypeOptions FallDownLowEffect, FallDownHightEffect;
    bool useHitRecoverBreakerEffect = false;
    HitTypeOptions hitRecoverBreakerEffect;
    Ptr<Battle::Cameras::OverrideCameraSettingProperty> overrideaCameraSetting;
};

/// All definitions `move NAME ...` and `moves NAME ...` of the content texts.
extern text::Records<MoveInfo> moveInfos;
extern text::Records<MoveSetDataScriptableObj> moveSets;

/// A fighter's moves in one stance. Changes during a battle, such as the added skill of a weapon, affect only a copy, which is created at
/// the first access.
struct MoveSetData {
    Enums::CombatStances combatStance = Enums::CombatStances::Stance1;
    std::string moveSetData; // name of the set of moves
    std::string moveSetDataPath; // or its pack and name, such as "PACK|NAME"

    /// The unchanged definition. Null if there is none; this is logged.
    Ptr<const MoveSetDataScriptableObj> originalMoveSetData() const;
    /// Returns the copy that a battle may change. The first call creates it. It has no moves if there is no such set.
    const Ptr<MoveSetDataScriptableObj>& runtimeMoveSetData();
    /// Returns the copy that the battle may change, or null if it hasn't been created yet.
    const Ptr<MoveSetDataScriptableObj>& safeRuntimeMoveSetData() const { return runtime_.made; }
    void safeRuntimeMoveSetData(Ptr<MoveSetDataScriptableObj> set) { runtime_.made = std::move(set); }

    BasicMoves& basicMoves() { return runtimeMoveSetData()->basicMoves; }
    std::vector<MoveInfo>& AttackMoves() { return runtimeMoveSetData()->attackMoves; }

private:
    /// Isn't copied with the record: each MoveSetData creates its own set.
    struct Runtime {
        Runtime() = default;
        Runtime(const Runtime&) { }
        Runtime& operator=(const Runtime&)
        {
            made = nullptr;
            return *this;
        }

        Ptr<MoveSetDataScriptableObj> made;
    } runtime_;
};

}

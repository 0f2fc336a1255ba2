#pragma once

#include "battle/fighter/moves/basicmoves.h"
#include "battle/fighter/moves/moveinfo.h"

#include "platform/text/records.h"

namespace M {

namespace Battle::Cameras {
struct OverrideCameraSettingProperty;
}

/// All moves of one kind of fighter in one stance. Texts describe it:
///
///     moves Warrior like=Person
///       attackMoves Attack1 like=Slash buttonExecution=Button1
struct MoveSetDataScriptableObj {
    std::string name;
    BasicMoves basicMoves;
    std::vector<MoveInfo> attackMoves;
    /// Entrance, exit, taking a comrade's place, victory and defeat; null where there is none.
    Ptr<MoveInfo> cinematicIntro, cinematicOutro, substitution, victory, failure;

    bool overrideFalldownEffect = false; // whether the next two replace the usual effects of a fall
    HitTypeOptions FallDownLowEffect, FallDownHightEffect;
    bool useHitRecoverBreakerEffect = false;
    HitTypeOptions hitRecoverBreakerEffect;
    Ptr<Battle::Cameras::OverrideCameraSettingProperty> overrideaCameraSetting;
};

/// `move NAME ...` and `moves NAME ...` of all content texts.
extern text::Records<MoveInfo> moveInfos;
extern text::Records<MoveSetDataScriptableObj> moveSets;

/// A fighter's moves in one stance. What a battle changes in them, such as a weapon's skill that is added, it changes in a copy
/// of its own, which is made when it is first asked for.
struct MoveSetData {
    Enums::CombatStances combatStance = Enums::CombatStances::Stance1;
    std::string moveSetData; // the set's name, or
    std::string moveSetDataPath; // "PACK|NAME"

    /// What the texts say; null, with a line in the log, when they know no such set.
    Ptr<const MoveSetDataScriptableObj> originalMoveSetData() const;
    /// Empty when there is no such set.
    const Ptr<MoveSetDataScriptableObj>& runtimeMoveSetData();
    /// The same without making it: null until it is made.
    const Ptr<MoveSetDataScriptableObj>& safeRuntimeMoveSetData() const { return runtime_.made; }
    void safeRuntimeMoveSetData(Ptr<MoveSetDataScriptableObj> set) { runtime_.made = std::move(set); }

    BasicMoves& basicMoves() { return runtimeMoveSetData()->basicMoves; }
    std::vector<MoveInfo>& AttackMoves() { return runtimeMoveSetData()->attackMoves; }

private:
    /// A copied record makes a set of its own.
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

#pragma once

#include "battle/fighter/characterinfo.h"

#include "platform/routine.h"

#include <set>

namespace M::Battle {

/// Collects the models and sounds that the fighters of a battle will use, to prepare them before it begins. Whatever is drawn or played for
/// the first time takes some milliseconds, which would delay a frame in the middle of the fight. Effects need no preparation.
class PreLoad {
public:
    /// Clears the lists, and adds the sounds that all hits and falls have in common, and those of the battle's end.
    void InitPreLoad();
    /// Adds the model of a fighter and the sounds of all its moves.
    void PreLoadRole(const CharacterInfo& fighter, const std::string& look);

    std::set<std::string> preLoadAudioClips, looks;

private:
    void Calculate(const BaseSoundEffect& effect);
    void CalculatePreLoadMoveInfo(const MoveInfo& move);
    void CalculatePreLoadProjectile(const Projectile& projectile);
};

/// Prepares the models and sounds of all fighters in the battle, including those that wait in the pool. The fight begins afterwards.
Routine PreLoadFighters();

}

#pragma once

#include "battle/fighter/characterinfo.h"

#include "platform/routine.h"

#include <set>

namespace M::Battle {

/// Collects what the fighters of a battle will show and sound, so that it can be made ready. Whatever is first drawn or heard in the middle
/// of a fight holds up that frame: the model of a figure takes some milliseconds, and so does a sound without a recording. Effects need
/// nothing, since they are drawn from their description.
class PreLoad {
public:
    /// Begins anew, with what any blow and fall sounds like.
    void InitPreLoad();
    /// What a fighter of that kind shows and sounds in all its moves.
    void PreLoadRole(const CharacterInfo& fighter, const std::string& look);

    std::set<std::string> preLoadAudioClips, looks;

private:
    void Calculate(const BaseSoundEffect& effect);
    void CalculatePreLoadMoveInfo(const MoveInfo& move);
    void CalculatePreLoadProjectile(const Projectile& projectile);
};

/// Makes ready what all fighters of the battle show and sound, those who wait in the pool included. The fight begins after it.
Routine PreLoadFighters();

}

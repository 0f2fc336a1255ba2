#include "battle/states/preload.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/character.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/pools.h"
#include "data/heroes/rolelooks.h"
#include "platform/audio/mixer.h"
#include "platform/stage/set.h"

#include <chrono>

namespace M::Battle {

void PreLoad::InitPreLoad()
{
    preLoadAudioClips = { "Victory", "Failure", "LevelUp" };
    looks.clear();
    if (!Ostrel::config)
        return;
    const GlobalInfo& rules = *Ostrel::config;
    const HitOptions& hits = rules.hitOptions;
    for (const HitTypeOptions* look :
        { &hits.weakHit, &hits.mediumHit, &hits.heavyHit, &hits.crumpleHit, &hits.customHit1, &hits.customHit2, &hits.customHit3,
            &hits.FallDownLowEffect, &hits.FallDownHightEffect, &rules.blockOptions.blockHitEffects, &rules.blockOptions.parryHitEffects })
        Calculate(look->soundEffect);
    for (const BounceOptions* bounce : { &rules.wallBounceOptions, &rules.groundBounceOptions })
        preLoadAudioClips.insert(bounce->bounceSound);
}

/// Adds the sounds that this effect can play.
void PreLoad::Calculate(const BaseSoundEffect& effect)
{
    for (const BaseSoundEffect::Sounds& sound : effect.sounds)
        preLoadAudioClips.insert(sound.dynamicSound.empty() ? sound.sound : sound.dynamicSound);
}

/// Adds the sounds of a move, its hits and its shots.
void PreLoad::CalculatePreLoadMoveInfo(const MoveInfo& move)
{
    for (const SoundEffect& sound : move.soundEffects)
        Calculate(sound.soundEffect);
    for (const Hit& hit : move.hits)
        if (hit.overrideHitEffects)
            Calculate(hit.hitEffects.soundEffect);
    for (const Projectile& projectile : move.projectiles)
        CalculatePreLoadProjectile(projectile);
}

/// Adds the sounds of a shot and of those that follow from it.
void PreLoad::CalculatePreLoadProjectile(const Projectile& projectile)
{
    if (projectile.overrideHitEffects)
        Calculate(projectile.hitEffects.soundEffect);
    for (const ProjectileSoundEffect& sound : projectile.soundEffects)
        Calculate(sound.soundEffect);
    for (const Projectile& follower : projectile.P2PData)
        CalculatePreLoadProjectile(follower);
}

void PreLoad::PreLoadRole(const CharacterInfo& fighter, const std::string& look)
{
    looks.insert(look);
    for (const MoveSetData& stance : fighter.moves) {
        const Ptr<const MoveSetDataScriptableObj> set = stance.originalMoveSetData();
        if (!set)
            continue;
        BasicMoves basic = set->basicMoves; // a copy, since `All` changes the moves when it names them
        for (const BasicMoveInfo* move : basic.All())
            for (const SoundEffect& sound : move->soundEffects)
                Calculate(sound.soundEffect);
        for (const MoveInfo& move : set->attackMoves)
            CalculatePreLoadMoveInfo(move);
        for (const Ptr<MoveInfo>& move : { set->cinematicIntro, set->cinematicOutro, set->substitution, set->victory, set->failure })
            if (move)
                CalculatePreLoadMoveInfo(*move);
        if (set->overrideFalldownEffect)
            for (const HitTypeOptions* fall : { &set->FallDownLowEffect, &set->FallDownHightEffect })
                Calculate(fall->soundEffect);
    }
}

namespace {

/// Prepares models and sounds, for only a few milliseconds in each frame. Without a window and a sound device there is nothing to prepare.
Routine StartProcessPreLoad(Ptr<const PreLoad> what)
{
    using Time = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds most(4); // time for preparations in each frame
    auto begun = Time::now();
    for (const std::string& look : what->looks) {
        for (Ref<stage::Set> set = TheWorld().Find<stage::Set>(); set && set->Ready(look);) {
            if (Time::now() - begun > most) {
                co_await NextFrame();
                begun = Time::now();
            }
        }
    }
    for (const std::string& sound : what->preLoadAudioClips) {
        if (TheWorld().Get<audio::Mixer>().Ready(sound) && Time::now() - begun > most) {
            co_await NextFrame();
            begun = Time::now();
        }
    }
}

}

Routine PreLoadFighters()
{
    if (!GlobalData::I()->UsePreLoad())
        co_return;
    const auto preLoad = New<PreLoad>();
    preLoad->InitPreLoad();
    std::vector<Ref<Character>> fighters = InGameManager::I()->allList;
    if (const Ref<Hatchpen> pool = Hatchpen::Find(ConstUtility::POOLENEMYPOOL))
        std::ranges::copy(pool->object->FindAll<Character>(Look::Everywhere), std::back_inserter(fighters));
    for (const Ref<Character>& fighter : fighters) {
        const Ptr<const CharacterInfo> known = !fighter ? nullptr
            : fighter->characterInfo                    ? fighter->characterInfo
                                                        : M::fighters.Get(fighter->fighter);
        if (known)
            preLoad->PreLoadRole(*known, known->look.empty() ? RoleLooks::OfEnemy(fighter->fighter) : known->look);
    }
    co_await StartProcessPreLoad(preLoad);
}

}

#pragma once

#include "battle/actors/hits/hit.h"

namespace M {

struct BounceOptions;
struct MoveInfo;

namespace Battle {
class BattleStageObject;
}

/// What is seen and heard of blows and moves. Without an effect manager, as on a battle server, nothing is.
namespace Battle::BattleUtility {

using BaseClass::StageObject;

/// `isOwnPlace`: the hit may say where on the contact the effect shows.
void CreateHitEffect(StageObject& attacker, StageObject& struck, const Hit& hit, const std::vector<glm::vec3>& points,
    const HitTypeOptions& options, bool isOwnPlace);
void PlayHitEffectSound(StageObject& object, const HitTypeOptions& options);
/// Shakes the camera if a player strikes or is struck.
void HitEffectShakeCamera(StageObject& from, StageObject& to, const HitTypeOptions& options);

/// A fighter that comes down: on its feet or back, or off the ground again.
void ShowFall(StageObject& object, const HitTypeOptions& options, const glm::vec3& at);
void ShowBounce(StageObject& object, const BounceOptions& options, const glm::vec3& at);

/// An effect of a move, which ends with the move if it has an end of its own; and one of a basic move.
Ref<GameObject> CreateParticleEffect(StageObject& owner, MoveInfo& move, const MoveParticleEffect& effect);
Ref<GameObject> CreateParticleEffect(StageObject& owner, const ParticleInfo& effect);
/// Those sounds, where the object is, or something that it has sent off. All of a room hear them, but not those of a move, which every
/// machine plays itself: `voices` remembers what has to end with it.
void PlaySounds(
    StageObject& object, const BaseSoundEffect& sounds, std::vector<uint64_t>* voices = nullptr, const Ref<Transform>& sent = {});

// When a move ends before them
void DestroyParticleEffects(MoveInfo& move);
void DestroySoundEffect(MoveInfo& move);
/// Makes an effect run at its owner's speed, also while a hit stop slows others down.
void TakesPartInHitStop(const StageObject& owner, const Ref<GameObject>& effect);
/// Effects that are there already take part in a hit stop of their owner.
void FixedBeforeEffect(StageObject& owner, const MoveInfo& move);

}

}

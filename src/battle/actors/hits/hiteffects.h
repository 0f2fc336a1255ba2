#pragma once

#include "battle/actors/hits/hit.h"

namespace M {

struct BounceOptions;
struct MoveInfo;

namespace Battle {
class BattleStageObject;
}

/// Effects and sounds of hits and moves. Without an effect manager, as on a battle server, these functions do nothing.
namespace Battle::BattleUtility {

using BaseClass::StageObject;

/// Shows the effect of a hit at one of its three `points` of contact, or at one of the fighters. With `isOwnPlace`, the hit's own setting
/// decides which, if it has one.
void CreateHitEffect(StageObject& attacker, StageObject& struck, const Hit& hit, const std::vector<glm::vec3>& points,
    const HitTypeOptions& options, bool isOwnPlace);
void PlayHitEffectSound(StageObject& object, const HitTypeOptions& options);
/// Shakes the camera if the attacker or the target is a player's hero.
void HitEffectShakeCamera(StageObject& from, StageObject& to, const HitTypeOptions& options);

/// The effects of a fighter who lands on the ground, or bounces off it.
void ShowFall(StageObject& object, const HitTypeOptions& options, const glm::vec3& at);
void ShowBounce(StageObject& object, const BounceOptions& options, const glm::vec3& at);

/// Creates an effect of a move, which may end together with the move, or one of a basic move.
Ref<GameObject> CreateParticleEffect(StageObject& owner, MoveInfo& move, const MoveParticleEffect& effect);
/// Shows an effect in the scene or, with `isCameraFX`, attached to the camera.
Ref<GameObject> CreateParticleEffect(StageObject& owner, const ParticleInfo& effect);
/// Plays sounds at the object, or at `sent`, something that the object has cast. In a room all machines play them, except those of moves,
/// as each machine plays the move itself. `voices` receives the ids of the sounds that must stop with the move.
void PlaySounds(
    StageObject& object, const BaseSoundEffect& sounds, std::vector<uint64_t>* voices = nullptr, const Ref<Transform>& sent = {});

// Stop the effects and sounds that must not outlast their move.
void DestroyParticleEffects(MoveInfo& move);
void DestroySoundEffect(MoveInfo& move);
/// Makes an effect run at its owner's speed, so that it pauses with the owner in a hit stop.
void TakesPartInHitStop(const StageObject& owner, const Ref<GameObject>& effect);
/// Makes the effects that the move has already created run at the owner's speed.
void FixedBeforeEffect(StageObject& owner, const MoveInfo& move);

}

}

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/actors/hits/projectilemove.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/fixedmirror.h"
#include "data/fights/skilldata.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/room/rooms.h"
#include "platform/stage/body.h"
#include "platform/vectors.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/scene/scenerenderinfo.h"

using M::Battle::Character, M::Battle::InGameCameraManager;
using M::Common::FixedMirrorManager;
using M::Enums::ActiveType;

/// The part of ControlsScript that runs the records of a move: shots, effects, forces, sounds, buffs and camera moves at certain frames.
/// Each record runs once per play of the move, on every machine. Those that change the fight run only on the machine that controls the
/// fighter.
namespace M {

bool ControlsScript::IsActive(ActiveType type) const
{
    using Tag = BaseClass::StageObjectTag;
    const Tag tag = character->Tag();
    return type & ActiveType::Any || (type & ActiveType::Player && tag == Tag::Player) || (type & ActiveType::Enemy && tag == Tag::Opponent)
        || (type & ActiveType::Friend && tag == Tag::Friend) || (type & ActiveType::Boss && object->tag == ConstUtility::TagBoss);
}

bool ControlsScript::Casts(CastingFrames& record, std::string_view name)
{
    record.casted = true;
    const bool isOnce = record.oneLifeOneTimes || record.activeType & ActiveType::OneLifeOneTimes;
    return IsActive(record.activeType)
        && (!isOnce || character->oneLifeOneTimesKey.insert(int32_t(std::hash<std::string_view>()(name))).second);
}

namespace {

/// Whether the record's frame has been reached. Records with an `ignoreFrame` are skipped after that frame.
bool IsDueAt(const CastingFrames& record, int32_t frame)
{
    return record.IsDue(frame) && (record.ignoreFrame < 0 || frame <= record.ignoreFrame);
}

}

/// Starts what the move has planned for its current frame: events, projectiles, effects, forces, sounds and more.
void ControlsScript::CastRecords(const Move& move)
{
    const CharacterInfo& info = Info();
    const int32_t frame = move->currentFrame;
    for (InGameEvent& event : move->inGameEvent) {
        if (info.canUseInGameEvent && event.IsDue(frame) && Casts(event))
            Ostrel::FireInGameEvent(*character, event);
    }
    for (SlowMoEffect& slow : move->slowMoEffects) {
        if (info.canUseSlowMotionEffect && slow.IsDue(frame) && Casts(slow))
            SlowDown(*move, slow);
    }
    if (info.canUseCinematicOptions)
        MoveCamera(*move);
    for (MoveAlterSceneBackGround& colour : move->alterSceneBackGround) {
        if (info.canUseAlterSceneBackGround && colour.IsDue(frame) && Casts(colour) && Battle::Scene::SceneRenderInfo::IsValid())
            Battle::Scene::SceneRenderInfo::I()->SetBackGroundColorTo(*object, colour);
    }
    Shoot(move);
    CastEffects(*move);
    CastForces(*move);
    CastSounds(*move);
    for (StanceChange& change : move->stanceChanges) {
        if (change.IsDue(frame)) {
            change.casted = true;
            moves_->ChangeMoveStances(change.newStance);
        }
    }
    OverrideOpponent(*move);
}

/// Throws the figure back as a projectile flies off. Projectiles without speed, such as traps, have no recoil.
static void Recoil(const GameObject& shooter, const Projectile& projectile)
{
    constexpr float usual = 0.12f, heavy = 0.22f;
    const glm::vec3 way = vectors::Direction(vectors::Flat(projectile.speed));
    const float strength = projectile.hitStrength == Enums::HitStrengh::Heavy ? heavy : usual;
    if (const Ref<stage::Body> body = shooter.Find<stage::Body>(); body && way != glm::vec3(0))
        body->Recoil(shooter.transform->rotation * way * -strength);
}

/// Fires the move's projectiles whose frame has come and whose conditions are met.
void ControlsScript::Shoot(const Move& move)
{
    for (Projectile& projectile : move->projectiles) {
        if (!std::exchange(projectile.firstCast, true)) {
            projectile.casting = true;
            projectile.casted.assign(projectile.castingFrames.size(), false);
        }
        for (size_t i = 0; i < projectile.casted.size(); ++i) {
            const bool mayLeave = Battle::BattleUtility::MeetsConditions(projectile, *move);
            if (projectile.casted[i] || move->currentFrame < projectile.castingFrames[i] || !mayLeave
                || projectile.projectileTemplet.empty())
                continue;
            projectile.casted[i] = true;
            Recoil(*object, projectile);
            if (character->isLocalControl())
                Battle::BattleUtility::Cast(*character, transform, projectile, move);
        }
    }
}

/// Starts the move's visual effects and camera shakes whose frame has come. On a copy of a fighter that another machine controls, the
/// effects of frame 1 wait until frame 2: the direction to which the fighter turns in frame 1 is still on its way.
void ControlsScript::CastEffects(MoveInfo& move)
{
    const int32_t frame = move.currentFrame == 1 && !character->isLocalControl() ? 0 : move.currentFrame;
    for (MoveParticleEffect& effect : move.particleEffects) {
        const std::string& templet = effect.particleEffect.templet;
        if (!templet.empty() && IsDueAt(effect, frame) && Casts(effect, templet))
            Battle::BattleUtility::CreateParticleEffect(*character, move, effect);
    }
    for (ShakeEffect& shake : move.shakeEffects) {
        if (IsDueAt(shake, move.currentFrame) && Casts(shake, move.moveName)) {
            const glm::vec3 at(transform->Matrix() * glm::vec4(shake.offset, 1));
            Ostrel::ShakeCam(*character, at, shake.shakeDistance, shake.shakeType, shake.shakeDensity, shake.shakeTime);
        }
    }
}

/// Applies the move's forces whose frame has come, and shows or hides parts of the figure.
void ControlsScript::CastForces(MoveInfo& move)
{
    for (AppliedForce& force : move.appliedForces) {
        if (!force.IsDue(move.currentFrame))
            continue;
        force.casted = true;
        if (character->isLocalControl()) {
            physics_->ResetForces(force.resetPreviousHorizontal, force.resetPreviousVertical);
            physics_->AddForce(transform->rotation * force.force);
        }
    }
    for (BodyPartVisibilityChange& change : move.bodyPartVisibilityChanges) {
        if (change.IsDue(move.currentFrame) && hitBoxes_->GetTransform(change.bodyPart)) {
            change.casted = true;
            hitBoxes_->ShowBodyPart(change.bodyPart, change.visible);
        }
    }
}

/// Sounds with an end frame are recorded in the move, so that they can be stopped then.
void ControlsScript::CastSounds(MoveInfo& move)
{
    for (SoundEffect& sound : move.soundEffects) {
        const auto& sounds = sound.soundEffect.sounds;
        if (!IsDueAt(sound, move.currentFrame) || !Casts(sound, sounds.empty() ? "" : sounds.front().sound))
            continue;
        std::vector<uint64_t> voices;
        Battle::BattleUtility::PlaySounds(*character, sound.soundEffect, &voices);
        if (sound.endFrame <= sound.castingFrame)
            continue;
        for (const uint64_t voice : voices) {
            PlaySoundResult result;
            result.castingFrame = move.currentFrame;
            result.endFrame = sound.endFrame;
            result.soundResult = voice;
            move.soundEffectResult.push_back(result);
        }
    }
}

// Time and camera

/// Slows down the fighter and all others, each group to its own speed.
void ControlsScript::SlowDown(const MoveInfo& move, const SlowMoEffect& slow)
{
    if (slow.percentage >= 100 || !FixedMirrorManager::IsValid() || (M_Utility::isNetGame && !world.Get<Rooms>().IsOffline()))
        return; // this machine can't slow down those of other players
    FixedMirrorManager& stops = *FixedMirrorManager::I();
    if (stops.Owner() && stops.Owner() != Ref<Object>(*object))
        return;
    using Common::DelayActionManager, Common::DelayedActionType;
    DelayActionManager::I()->RemoveDelayAction(DelayedActionType::SlowMo, /*unscaledTime=*/true);
    stops.FixedMirror(*object, {},
        { .speed = slow.animationSpeed / 100,
            .fixedMirrorSpeed = slow.percentage / 100,
            .fixedOwnerEffect = slow.fixedOwnerEffect,
            .fixedEffectSpeed = slow.fixedEffectSpeed / 100,
            .duration = slow.duration,
            .actionType = DelayedActionType::SlowMo });
    if (slow.checkBeforeFixedEffect)
        Battle::BattleUtility::FixedBeforeEffect(*character, move);
}

/// Starts and ends the move's camera movements, which can also slow down the fighters.
void ControlsScript::MoveCamera(MoveInfo& move)
{
    for (CameraMovement& movement : move.cameraMovements) {
        if (movement.over || move.currentFrame < movement.castingFrame)
            continue;
        movement.time += deltaTime;
        if (!std::exchange(movement.casted, true)) {
            if (!IsActive(movement.activeType)) {
                movement.over = true;
                continue;
            }
            const Ref<Transform> part = movement.bodyPart == Enums::BodyPart::none ? nullptr : hitBoxes_->GetTransform(movement.bodyPart);
            const bool isTaken = movement.cinematicType == Enums::CinematicType::CameraEditor && InGameCameraManager::IsValid()
                && InGameCameraManager::I()->MoveCameraToLocation(*character, movement, part ? part : transform);
            // a movement that doesn't slow down the others must not end a stop that this fighter has begun, as FixedMirror() would
            const bool stopsOthers = movement.opAnimationSpeed < 100;
            if (isTaken && FixedMirrorManager::IsValid() && (stopsOthers || !FixedMirrorManager::I()->Owner())) {
                FixedMirrorManager::I()->FixedMirror(
                    *object, {}, { .speed = movement.myAnimationSpeed / 100, .fixedMirrorSpeed = movement.opAnimationSpeed / 100 });
                InGameCameraManager::I()->fixedMovement = &movement;
            }
        }
        if (movement.time < movement.duration)
            continue;
        movement.over = true;
        if (!InGameCameraManager::IsValid() || InGameCameraManager::I()->cinematicMovement != &movement)
            continue;
        if (InGameCameraManager::I()->fixedMovement == &movement)
            ResetSlowMoEffects();
        InGameCameraManager::I()->ResetCameraCinematic(*object);
    }
}

void ControlsScript::ResetSlowMoEffects()
{
    if (FixedMirrorManager::IsValid())
        FixedMirrorManager::I()->ResetFixedMirror(*object);
}

// Buffs, and the opponent whom the move holds

/// Adds the buffs of the move's skill during the frames that the move prescribes for them.
void ControlsScript::CastBuffs(MoveInfo& move)
{
    for (BuffOption& option : move.buffOptions) {
        if (!option.isCasted && option.IsOpen(move.currentFrame)) {
            option.isCasted = true;
            const Ptr<SkillData>& skill = move.skillData;
            for (const int32_t id : character->isLocalControl() && skill && skill->us ? option.buffIds() : std::vector<int32_t>()) {
                const auto& buffs = skill->us->UserSkillBuffs();
                const auto found
                    = std::ranges::find(buffs, id, [](const auto& buff) { return buff->BaseSkillBuff() ? buff->BaseSkillBuff()->id : 0; });
                const Ptr<Buff::BaseBuff> buff
                    = found == buffs.end() ? nullptr : character->buff->AddBuff(Buff::SourceType::Skill, **found);
                if (buff)
                    option.addBuffs.push_back(buff);
            }
        } else if (option.isCasted && option.removeInEnd && !option.isRemoveInEnd && move.currentFrame >= option.activeFramesEnd) {
            RemoveBuffs(option);
        }
    }
}

/// Makes the attacked opponent play the move, and take the place, that this move needs.
void ControlsScript::OverrideOpponent(MoveInfo& move)
{
    const Ref<BaseClass::StageObject> opponent = move.opponentOverride.empty() ? nullptr : character->GetAttackTarget();
    if (!opponent)
        return;
    for (OpponentOverride& override : move.opponentOverride) {
        if (!override.IsDue(move.currentFrame))
            continue;
        override.casted = true;
        if (!character->isLocalControl())
            continue;
        if (override.stun) {
            opponent->StunTime1(override.stunTime);
            if (override.stunTime > 0)
                opponent->currentSubState(Enums::SubStates::Stunned);
        }
        if (auto* fighter = dynamic_cast<Battle::Character*>(opponent.Get()))
            // -1: no object is named as the cause
            fighter->Everywhere(*fighter->ControlsScript(), &ControlsScript::RumqRPC_KillCurrentMove, -1);
        else
            opponent->KillCurrentMove();
        const auto play = [&](const std::string& name) {
            opponent->CastMove(opponent->GetMove(name), /*overrideCurrentMove=*/true);
            const Move now = opponent->currentMove();
            if (now && override.stun)
                now->standUpOptions = override.standUpOptions;
            if (now)
                now->hitAnimationOverride = override.overrideHitAnimations;
        };
        for (const CharacterSpecificMoves& own : override.characterSpecificMoves) {
            if (own.characterName == opponent->StageObjectName())
                play(own.move);
        }
        if (!opponent->currentMove() && !override.move.empty())
            play(override.move);
        const auto pull = New<PullIn>();
        pull->position = transform->WorldPosition() + transform->rotation * override.position;
        pull->speed = override.blendSpeed;
        opponent->activePullIn(pull);
        if (override.resetAppliedForces) {
            opponent->ResetForces(/*resetXZ=*/true, /*resetY=*/true);
            physics_->ResetForces(/*resetXZ=*/true, /*resetY=*/true);
        }
    }
}

}

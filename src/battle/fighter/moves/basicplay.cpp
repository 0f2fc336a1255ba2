#include "battle/fighter/moves/movesetscript.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/stageobject.h"
#include "battle/fighter/characterinfo.h"
#include "battle/fighter/controls/controlsscript.h"

#include "presentation/sound/soundmanager.h"

#include <charconv>

// The part of MoveSetScript that plays basic animations (standing, walking, falling etc.) with their sounds, effects and hidden hit boxes.

namespace M {

using Enums::ActiveType, Enums::BasicMoveReference, Enums::WrapMode;

// Names of clips

BasicMoveInfo* MoveSetScript::GetBasicAnimationInfo(BasicMoveReference reference) const
{
    const auto found = std::ranges::find(basicMoveList_, reference, &BasicMoveInfo::reference);
    return found == basicMoveList_.end() ? nullptr : *found;
}

std::string MoveSetScript::GetAnimationString(const BasicMoveInfo& basicMove, int32_t clipNum)
{
    return basicMove.NameOf(basicMove.ClipOf(clipNum).empty() ? 1 : clipNum);
}

std::string MoveSetScript::GetAnimationString(const BasicMoveInfo& basicMove, std::string_view currentAnimation)
{
    return GetAnimationString(basicMove, GetAnimationClipNum(currentAnimation));
}

/// Returns the number at the end of a clip's name, such as 2 for "idle_2". Names without one belong to clip 1.
int32_t MoveSetScript::GetAnimationClipNum(std::string_view clipName)
{
    const size_t line = clipName.rfind('_');
    int32_t number = 1;
    if (line != clipName.npos && clipName.size() - line <= 4) // up to three digits
        std::from_chars(clipName.data() + line + 1, clipName.data() + clipName.size(), number);
    return number;
}

bool MoveSetScript::IsInBasicMoveInfo(const BasicMoveInfo& basicMove, std::string_view clipName)
{
    // a basic animation has up to six clips
    for (int32_t clip = 1; clip <= 6 && clipName.starts_with(basicMove.name); ++clip) {
        if (basicMove.NameOf(clip) == clipName)
            return true;
    }
    return false;
}

bool MoveSetScript::IsBasicMovePlaying(const BasicMoveInfo& basicMove) const
{
    const AnimationData* playing = anmorphControl_->GetCurrentAnimationData();
    return playing && IsInBasicMoveInfo(basicMove, playing->clipName) && anmorphControl_->IsPlaying(playing->clipName);
}

// Clips

bool MoveSetScript::IsAnimationPlaying(std::string_view animationName) const { return anmorphControl_->IsPlaying(animationName); }
bool MoveSetScript::AnimationExists(std::string_view animationName) const { return anmorphControl_->GetAnimationData(animationName); }

float MoveSetScript::GetAnimationLengh(std::string_view animationName) const
{
    const AnimationData* data = anmorphControl_->GetAnimationData(animationName);
    return data ? data->length : 0;
}

float MoveSetScript::GetAnimationNormalizedTime(int32_t animFrame, const MoveInfo* move)
{
    return !move || move->totalFrames == 0 ? 0 : float(animFrame) / float(move->totalFrames);
}

void MoveSetScript::PlayAnimation(std::string_view animationName, float blendingTime, float normalizedTime)
{
    anmorphControl_->SetMirror(false);
    anmorphControl_->Play(animationName, blendingTime, normalizedTime);
}

void MoveSetScript::SetAnimationSpeed(float speed) { anmorphControl_->SetSpeed(speed); }
void MoveSetScript::SetAnimationSpeed(std::string_view animationName, float speed) { anmorphControl_->SetSpeed(animationName, speed); }
void MoveSetScript::RestoreAnimationSpeed() { anmorphControl_->RestoreSpeed(); }
void MoveSetScript::SetAnimationNormalizedSpeed(std::string_view animationName, float normalizedSpeed)
{
    anmorphControl_->SetNormalizedSpeed(animationName, normalizedSpeed);
}

// Playing

void MoveSetScript::PlayBasicMove(BasicMoveReference reference, const BasicPlay& how)
{
    if (const BasicMoveInfo* basicMove = GetBasicAnimationInfo(reference))
        PlayBasicMove(*basicMove, how);
}

void MoveSetScript::PlayBasicMove(const BasicMoveInfo& basicMove, const BasicPlay& how)
{
    const std::string clip = how.clipName.empty() ? basicMove.name : how.clipName;
    if (!AnimationExists(clip))
        return;
    const float blendingTime = how.blendingTime ? *how.blendingTime : TakeBlendingTime(basicMove);
    if (how.replay || !IsAnimationPlaying(clip)) {
        ctroScript_->applyBasicMoveRootMotion = basicMove.applyRootMotion;
        PlayAnimation(clip, blendingTime, 0);
        own_->ignoreCollisionMass2 = false;
        ctroScript_->HitBoxes()->HideHitBoxes(how.hideHitBoxes.value_or(basicMove.invincible));
        Track(basicMove, clip);
    }
    if (how.autoSpeed == BasicPlay::Speed::SetNormalized)
        SetAnimationNormalizedSpeed(clip, how.speed);
    else if (how.autoSpeed == BasicPlay::Speed::Set)
        SetAnimationSpeed(clip, how.speed);
}

/// Returns the blending time: the one that the previous animation has set for the next, or otherwise the animation's own.
float MoveSetScript::TakeBlendingTime(const BasicMoveInfo& basicMove)
{
    const float own = basicMove.overrideBlendingIn ? basicMove.blendingIn : Info().blendingTime;
    const float taken = std::exchange(overrideNextBlendingValue, basicMove.overrideBlendingOut ? basicMove.blendingOut : -1);
    return taken > -1 ? taken : own; // -1: the previous animation has set none
}

// Frames of the current animation

/// Records which basic move is playing from now on, and ends the one before.
void MoveSetScript::Track(const BasicMoveInfo& basicMove, std::string clipName)
{
    EndBasicMove();
    currentPlayBasicMove_ = basicMove;
    currentPlayBasicMoveClipName_ = std::move(clipName);
    isCurrentPlayBasicMoveInState_ = false;
    ctroScript_->KillCurrentRunMove();
    ctroScript_->currentBasicMove = basicMove.reference;
    UpdateCurrentBasicMove();
}

void MoveSetScript::EndBasicMove()
{
    if (currentPlayBasicMove_)
        StopSounds(*currentPlayBasicMove_);
    currentPlayBasicMove_.reset();
}

/// Stops the sounds that are limited to a range of frames, if the animation is still within it.
void MoveSetScript::StopSounds(BasicMoveInfo& basicMove) const
{
    for (const PlaySoundResult& sound : std::exchange(basicMove.playSoundEffectsResult, {})) {
        if (sound.IsInside(basicMove.currentFrame))
            M::Common::SoundManager::CreateInstance(/*dontDestroyOnLoad=*/true)->Stop(sound.soundResult);
    }
}

void MoveSetScript::UpdateCurrentBasicMove()
{
    const AnimationData* playing = anmorphControl_->GetCurrentAnimationData();
    if (!currentPlayBasicMove_ || !playing)
        return;
    BasicMoveInfo& basicMove = *currentPlayBasicMove_;
    if (playing->clipName != currentPlayBasicMoveClipName_) {
        if (isCurrentPlayBasicMoveInState_)
            EndBasicMove();
        return;
    }
    if (!std::exchange(isCurrentPlayBasicMoveInState_, true))
        currentPlayBasicMoveTimesPlayed_ = playing->timesPlayed;
    if (std::exchange(currentPlayBasicMoveTimesPlayed_, playing->timesPlayed) != playing->timesPlayed)
        BeginPass(basicMove, *playing);
    basicMove.currentFrame = playing->currentFrame; // must come after BeginPass, which calls StopSounds with the previous frame
    OpenWindows(basicMove);
    CastEffects(basicMove);
    const bool isLoop = playing->wrapMode == WrapMode::Loop || playing->wrapMode == WrapMode::PingPong;
    if (!isLoop && playing->normalizedTime >= 1)
        EndBasicMove();
}

/// Called each time that a looping clip starts again. Lets its sounds and effects play once more.
void MoveSetScript::BeginPass(BasicMoveInfo& basicMove, const AnimationData& playing) const
{
    StopSounds(basicMove);
    if (playing.wrapMode != WrapMode::Loop && playing.timesPlayed >= 1)
        return;
    for (SoundEffect& sound : basicMove.soundEffects)
        sound.casted = false;
    for (MoveParticleEffect& effect : basicMove.particleEffects)
        effect.casted = false;
}

/// Hides the hit boxes that are invincible in the current frame, and restores them afterwards.
void MoveSetScript::OpenWindows(const BasicMoveInfo& basicMove) const
{
    HitBoxesScript& boxes = *ctroScript_->HitBoxes();
    const auto hide = [&](const InvincibleBodyParts& window, bool isHidden) {
        if (window.completelyInvincible)
            boxes.HideHitBoxes(isHidden);
        else
            boxes.HideHitBoxes(window.bodyParts, isHidden);
        own_->ignoreCollisionMass2 = isHidden && window.ignoreBodyColliders;
    };
    for (const InvincibleBodyParts& window : basicMove.invincibleBodyParts) {
        if (window.IsOpen(basicMove.currentFrame))
            hide(window, /*isHidden=*/true);
        else if (basicMove.currentFrame >= window.activeFramesEnd && !(window.activeType & ActiveType::NoEnd)
            && ctroScript_->IsActive(window.activeType))
            hide(window, /*isHidden=*/false);
    }
}

/// Starts the sounds and effects of the basic animation whose frame has come.
void MoveSetScript::CastEffects(BasicMoveInfo& basicMove) const
{
    namespace Utility = Battle::BattleUtility;
    for (SoundEffect& sound : basicMove.soundEffects) {
        const auto& sounds = sound.soundEffect.sounds;
        if (!sound.IsDue(basicMove.currentFrame) || !ctroScript_->Casts(sound, sounds.empty() ? "" : sounds.front().sound))
            continue;
        std::vector<uint64_t> voices;
        Utility::PlaySounds(*own_, sound.soundEffect, &voices);
        for (const uint64_t voice : sound.castingFrame < sound.endFrame ? voices : std::vector<uint64_t>()) {
            PlaySoundResult result;
            result.castingFrame = basicMove.currentFrame;
            result.endFrame = sound.endFrame;
            result.soundResult = voice;
            basicMove.playSoundEffectsResult.push_back(result);
        }
    }
    for (MoveParticleEffect& effect : basicMove.particleEffects) {
        const ParticleInfo& particle = effect.particleEffect;
        if (!particle.templet.empty() && effect.IsDue(basicMove.currentFrame) && ctroScript_->Casts(effect, particle.templet))
            Utility::CreateParticleEffect(*own_, particle);
    }
}

}

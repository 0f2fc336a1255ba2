#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/movesetscript.h"
#include "platform/audio/mixer.h"

using M::Enums::BasicMoveReference, M::Enums::WrapMode;

/// Plays the clips of moves, and the animations that a fighter has besides its moves.
namespace M {

namespace {

/// "getHitHigh_3" is the third clip of its move.
int32_t NumberOf(std::string_view clip)
{
    const size_t line = clip.size() < 2 ? clip.npos : clip.rfind('_', clip.size() - 2);
    const int32_t number = line == clip.npos ? 0 : std::atoi(std::string(clip.substr(line + 1)).c_str());
    return number > 0 ? number : 1;
}

}

BasicMoveInfo* MoveSetScript::GetBasicAnimationInfo(BasicMoveReference reference) const
{
    const auto found = std::ranges::find(basicMoveList_, reference, &BasicMoveInfo::reference);
    return found == basicMoveList_.end() ? nullptr : *found;
}

bool MoveSetScript::IsInBasicMoveInfo(const BasicMoveInfo& basicMove, std::string_view clipName)
{
    for (int32_t clip = 1; clip <= 6; ++clip) {
        if (basicMove.NameOf(clip) == clipName)
            return true;
    }
    return false;
}

std::string MoveSetScript::GetAnimationString(const BasicMoveInfo& basicMove, int32_t clipNum)
{
    return basicMove.NameOf(clipNum >= 2 && clipNum <= 6 && !basicMove.ClipOf(clipNum).empty() ? clipNum : 1);
}

std::string MoveSetScript::GetAnimationString(const BasicMoveInfo& basicMove, std::string_view currentAnimation)
{
    return GetAnimationString(basicMove, NumberOf(currentAnimation));
}

bool MoveSetScript::IsBasicMovePlaying(const BasicMoveInfo& basicMove) const
{
    for (int32_t clip = 1; clip <= 6; ++clip) {
        if (!basicMove.ClipOf(clip).empty() && IsAnimationPlaying(basicMove.NameOf(clip)))
            return true;
    }
    return false;
}

bool MoveSetScript::IsAnimationPlaying(std::string_view animationName) const { return anmorphControl_->IsPlaying(animationName); }
bool MoveSetScript::AnimationExists(std::string_view animationName) const { return anmorphControl_->GetAnimationData(animationName); }

float MoveSetScript::GetAnimationLengh(std::string_view animationName) const
{
    const AnimationData* data = anmorphControl_->GetAnimationData(animationName);
    return data ? data->length : 0;
}

float MoveSetScript::GetAnimationNormalizedTime(int32_t animFrame, const MoveInfo* move)
{
    return !move || move->totalFrames <= 0 ? 0 : float(animFrame) / float(move->totalFrames) + (move->animationSpeed < 0 ? 1 : 0);
}

void MoveSetScript::PlayAnimation(std::string_view animationName, float blendingTime, float normalizedTime)
{
    anmorphControl_->Play(animationName, blendingTime, normalizedTime);
}

void MoveSetScript::SetAnimationSpeed(float speed) { anmorphControl_->SetSpeed(speed); }
void MoveSetScript::SetAnimationSpeed(std::string_view animationName, float speed) { anmorphControl_->SetSpeed(animationName, speed); }
void MoveSetScript::SetAnimationNormalizedSpeed(std::string_view animationName, float speed)
{
    anmorphControl_->SetNormalizedSpeed(animationName, speed);
}
void MoveSetScript::RestoreAnimationSpeed() { anmorphControl_->RestoreSpeed(); }

void MoveSetScript::PlayBasicMove(BasicMoveReference reference, const BasicPlay& how)
{
    if (const BasicMoveInfo* move = GetBasicAnimationInfo(reference))
        PlayBasicMove(*move, how);
}

void MoveSetScript::PlayBasicMove(const BasicMoveInfo& basicMove, const BasicPlay& how)
{
    const std::string clip = how.clipName.empty() ? basicMove.name : how.clipName;
    if (!AnimationExists(clip))
        return;
    float blend = how.blendingTime.value_or(basicMove.overrideBlendingIn ? basicMove.blendingIn : Info().blendingTime);
    if (!how.blendingTime) {
        if (const float forced = std::exchange(overrideNextBlendingValue, -1); forced > -1)
            blend = forced;
        if (basicMove.overrideBlendingOut)
            overrideNextBlendingValue = basicMove.blendingOut;
    }
    if (how.replay || !IsAnimationPlaying(clip)) {
        ctroScript_->applyBasicMoveRootMotion = basicMove.applyRootMotion;
        anmorphControl_->applyRootMotion = ctroScript_->applyRootMotion || basicMove.applyRootMotion;
        PlayAnimation(clip, blend, 0);
        ctroScript_->character->ignoreCollisionMass2 = false;
        ctroScript_->HitBoxes()->HideHitBoxes(how.hideHitBoxes.value_or(basicMove.invincible));
        Track(basicMove, clip);
    }
    if (how.autoSpeed == BasicPlay::Speed::Set)
        SetAnimationSpeed(clip, how.speed);
    else if (how.autoSpeed == BasicPlay::Speed::SetNormalized)
        SetAnimationNormalizedSpeed(clip, how.speed);
}

void MoveSetScript::Track(const BasicMoveInfo& basicMove, std::string clipName)
{
    const BasicMoveInfo copy = basicMove; // it may be the tracked one
    EndBasicMove();
    currentPlayBasicMove_ = copy;
    currentPlayBasicMoveClipName_ = std::move(clipName);
    isCurrentPlayBasicMoveInState_ = false;
    ctroScript_->KillCurrentRunMove();
    ctroScript_->currentBasicMove = copy.reference;
    HitBoxesScript& boxes = *ctroScript_->HitBoxes();
    for (const HitBox& box : std::vector(boxes.hitBoxes)) {
        if (box.bodyPart != Enums::BodyPart::none)
            boxes.ShowBodyPart(box.bodyPart, box.defaultVisibility);
    }
    UpdateCurrentBasicMove();
}

void MoveSetScript::EndBasicMove()
{
    if (!currentPlayBasicMove_)
        return;
    for (const PlaySoundResult& sound : currentPlayBasicMove_->playSoundEffectsResult) {
        if (sound.IsInside(currentPlayBasicMove_->currentFrame))
            world.Get<audio::Mixer>().Stop(sound.soundResult);
    }
    currentPlayBasicMove_.reset();
}

void MoveSetScript::UpdateCurrentBasicMove()
{
    const AnimationData* playing = currentPlayBasicMove_ ? anmorphControl_->GetCurrentAnimationData() : nullptr;
    if (!playing)
        return;
    if (playing->clipName != currentPlayBasicMoveClipName_) {
        if (isCurrentPlayBasicMoveInState_)
            EndBasicMove();
        return;
    }
    if (!std::exchange(isCurrentPlayBasicMoveInState_, true))
        currentPlayBasicMoveTimesPlayed_ = playing->timesPlayed;
    BasicMoveInfo& move = *currentPlayBasicMove_;
    move.currentFrame = int32_t(playing->secondsPlayed * AnmorphControl::FrameRate);
    if (std::exchange(currentPlayBasicMoveTimesPlayed_, playing->timesPlayed) != playing->timesPlayed) {
        // A new pass: everything may happen again.
        for (SoundEffect& sound : move.soundEffects)
            sound.casted = false;
        for (MoveParticleEffect& effect : move.particleEffects)
            effect.casted = false;
    }

    Battle::Character& fighter = *ctroScript_->character;
    HitBoxesScript& boxes = *ctroScript_->HitBoxes();
    for (const InvincibleBodyParts& window : move.invincibleBodyParts) {
        const bool isOpen = window.IsOpen(move.currentFrame);
        const bool isOver = move.currentFrame >= window.activeFramesEnd && ctroScript_->IsActive(window.activeType)
            && !(window.activeType & Enums::ActiveType::NoEnd);
        if (!isOpen && !isOver)
            continue;
        if (window.completelyInvincible)
            boxes.HideHitBoxes(isOpen);
        else
            boxes.HideHitBoxes(window.bodyParts, isOpen);
        fighter.ignoreCollisionMass2 = isOpen && window.ignoreBodyColliders;
    }
    for (SoundEffect& sound : move.soundEffects) {
        const auto& sounds = sound.soundEffect.sounds;
        if (!sound.IsDue(move.currentFrame) || !ctroScript_->Casts(sound, sounds.empty() ? "" : sounds.front().sound))
            continue;
        std::vector<uint64_t> voices;
        Battle::BattleUtility::PlaySounds(fighter, sound.soundEffect, &voices);
        for (const uint64_t voice : sound.castingFrame < sound.endFrame ? voices : std::vector<uint64_t>()) {
            PlaySoundResult result;
            result.castingFrame = move.currentFrame;
            result.endFrame = sound.endFrame;
            result.soundResult = voice;
            move.playSoundEffectsResult.push_back(result);
        }
    }
    for (MoveParticleEffect& effect : move.particleEffects) {
        if (!effect.particleEffect.templet.empty() && effect.IsDue(move.currentFrame)
            && ctroScript_->Casts(effect, effect.particleEffect.templet))
            Battle::BattleUtility::CreateParticleEffect(fighter, effect.particleEffect);
    }
    if (playing->wrapMode != WrapMode::Loop && playing->wrapMode != WrapMode::PingPong && playing->normalizedTime >= 1)
        EndBasicMove();
}

}

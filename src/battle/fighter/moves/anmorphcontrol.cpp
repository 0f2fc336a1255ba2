/*
 * Plays named clips on the body's player, or on a player of its own while there is no body, and
 * keeps a record of speed and position for each name. Registering creates the record and hands the
 * clip to the player. Starting a play makes its record `current_`; each fixed step then advances
 * the player, copies its position into that record and turns finished passes into signals. Records
 * are shared, so one that is removed or replaced during its play stays valid until another play
 * begins.
 */
#include "battle/fighter/moves/anmorphcontrol.h"

#include "platform/room/view.h"
#include "platform/stage/body.h"
#include "platform/transform.h"

#include <cmath>

using M::Enums::WrapMode;

DESCRIBE(AnmorphControl, alwaysPlay, applyRootMotion, defaultTransitionDuration)
REMOTE(AnmorphControl, RumqRPC__playAnimation, Owner, std::string, float, float, bool)

namespace {

bool Loops(const AnimationData& data) { return data.wrapMode == WrapMode::Loop || data.wrapMode == WrapMode::PingPong; }

}

void AnmorphControl::DoAwake()
{
    // DoFixedUpdate calls this in each step, so a body that wasn't found at creation is still
    // picked up later.
    if (body_)
        return;
    body_ = object->Find<stage::Body>();
    if (body_)
        body_->timing = Timing::ByHand;
}

motion::ClipPlayer& AnmorphControl::Player() { return body_ ? body_->player : own_; }

// Clips

const motion::Clip* AnmorphControl::FindClip(std::string_view clip) const
{
    // The key starts with the player's family, so the same clip name can lead to different clips
    // for different skeletons.
    return clip.empty() ? nullptr : motion::clips.Find(Player().family + std::string(clip));
}

/// Creates the data of a clip that plays under this name, and passes the clip to the player.
AnmorphControl::Data AnmorphControl::Register(const motion::Clip& clip, std::string name, float speed, WrapMode wrapMode)
{
    const auto data = std::make_shared<AnimationData>();
    data->clipName = std::move(name);
    // Only the address is kept. The clip must outlive its record, as SetWrapMode and mirrored
    // plays read it again.
    data->clip = &clip;
    data->wrapMode = wrapMode == WrapMode::Default ? defaultWrapMode : wrapMode;
    data->length = clip.seconds;
    // Zero becomes 1, because SetSpeed divides by `originalSpeed`.
    data->originalSpeed = data->speed = speed == 0 ? 1 : speed;
    AddToPlayer(*data, data->clipName, /*isMirrored=*/false);
    return data;
}

/// Mirrored clips, and those that play back and forth, are added as modified copies.
void AnmorphControl::AddToPlayer(const AnimationData& data, std::string name, bool isMirrored)
{
    using Wrap = motion::ClipPlayer::Wrap;
    const bool returns = data.wrapMode == WrapMode::PingPong;
    // PingPong needs no wrap mode of its own in the player: the copy made below already contains
    // the way there and back, so it simply loops. Modes other than these three hold the end.
    const Wrap wrap = Loops(data) ? Wrap::Loop : data.wrapMode == WrapMode::Once ? Wrap::Once : Wrap::Hold;
    if (!isMirrored && !returns)
        return Player().Add(std::move(name), *data.clip, data.originalSpeed, wrap);
    const motion::Clip clip = isMirrored ? data.clip->Mirrored() : *data.clip;
    Player().Add(std::move(name), std::make_shared<motion::Clip>(returns ? clip.ThereAndBack() : clip), data.originalSpeed, wrap);
}

void AnmorphControl::AddClip(const motion::Clip& clip, std::string name, float speed, WrapMode wrapMode)
{
    // Checked before Register, which would also pass the clip to the player.
    if (!animations_.contains(name))
        animations_.emplace(name, Register(clip, name, speed, wrapMode));
}

void AnmorphControl::SetDefaultClip(const motion::Clip& clip, std::string name, float speed, WrapMode wrapMode)
{
    default_ = Register(clip, name, speed, wrapMode);
    Player().Default(std::move(name));
}

void AnmorphControl::RemoveClip(std::string_view name)
{
    if (const auto found = animations_.find(name); found != animations_.end())
        animations_.erase(found);
    Player().Remove(name);
}

void AnmorphControl::SetWrapMode(std::string_view name, WrapMode wrapMode)
{
    if (const auto found = animations_.find(name); found != animations_.end())
        found->second = Register(*found->second->clip, found->first, found->second->originalSpeed, wrapMode);
}

void AnmorphControl::ClearData()
{
    animations_.clear();
    Player().Clear();
}

AnmorphControl::Data AnmorphControl::Find(std::string_view name) const
{
    // A registered clip takes precedence over a default clip of the same name.
    if (const auto found = animations_.find(name); found != animations_.end())
        return found->second;
    return default_ && default_->clipName == name ? default_ : nullptr;
}

const AnimationData* AnmorphControl::GetAnimationData(std::string_view name) const { return Find(name).get(); }

// Playing

bool AnmorphControl::Play(std::string_view name, float transition, float normalizedTime)
{
    return Play(Find(name), transition, normalizedTime);
}

bool AnmorphControl::PlayData(std::string_view name)
{
    const Data data = Find(name);
    // A duration of -1 is passed on as it is; Play then picks a replacement.
    return data && Play(data, data->transitionDuration, 0);
}

void AnmorphControl::RumqRPC__playAnimation(std::string clipName, float transition, float normalizedTime, bool mirror)
{
    // Must come before Play, which reads the mirror flag to choose the clip that is shown.
    SetMirror(mirror);
    Play(clipName, transition, normalizedTime);
}

void AnmorphControl::Stop()
{
    if (default_)
        Play(default_, defaultTransitionDuration, 0);
}

/// Starts the clip. If `transition` is negative, the current clip or the default determines its duration.
bool AnmorphControl::Play(const Data& data, float transition, float normalizedTime)
{
    if (!data)
        return false;
    // The outgoing clip decides here, not the new one. If its duration is -1 as well,
    // `defaultTransitionDuration` applies, 0.15 s unless changed.
    if (transition < 0)
        transition = current_ && current_->transitionDuration >= 0 ? current_->transitionDuration : defaultTransitionDuration;
    // The outgoing record is reset first, so speeds set during a play end with it, even if the
    // same clip starts again.
    if (current_) {
        current_->speed = current_->originalSpeed;
        current_->normalizedSpeed = 1;
        current_->timesPlayed = 0;
    }
    current_ = data;
    current_->timesPlayed = 0;
    current_->stateHash = ++plays_;
    // The mirrored copy gets a player name of its own, so that it doesn't take the place of the
    // plain clip. Signals and IsPlaying still use the plain name.
    const std::string shown = currentMirror_ ? data->clipName + " in a mirror" : data->clipName;
    if (currentMirror_)
        AddToPlayer(*data, shown, /*isMirrored=*/true);
    Player().alwaysPlay = false;
    Player().Play(shown, transition, normalizedTime); // the player already has the reversed clip for negative speeds
    Speed(data->originalSpeed);
    Follow();
    // Comes last, so listeners already see the new record with its start position and speed.
    OnAnimationBegin(data->clipName);
    return true;
}

void AnmorphControl::DoFixedUpdate(float seconds)
{
    DoAwake();
    if (!current_ && default_)
        Play(default_, 0, 0);
    if (body_)
        body_->Advance(seconds * animatorSpeed_);
    else
        own_.Move(seconds * animatorSpeed_, FrameRate);
    if (!current_)
        return;
    // Must precede CountPasses, so that listeners read the position of this step.
    Follow();
    CountPasses();
}

/// Copies the position from the player. It is rounded to a thousandth of a frame, as rounding errors could otherwise leave it just below a
/// frame.
void AnmorphControl::Follow()
{
    current_->normalizedTime = Player().Position();
    current_->secondsPlayed = Player().Seconds();
    // For example, 0.0999999 s is 2.999997 frames. Rounded to 3.000 it gives frame 3, where plain
    // truncation would give 2.
    current_->currentTick = std::round(current_->secondsPlayed * FrameRate * 1000) / 1000;
    current_->currentFrame = static_cast<int32_t>(current_->currentTick);
}

/// Notifies the listeners each time that the clip has ended or begins again.
void AnmorphControl::CountPasses()
{
    // Holds on to the record, because a listener may start another clip. The comparisons with
    // `current_` then end the loop and keep Stop from replacing that new clip.
    const Data data = current_;
    const bool loops = Loops(*data);
    const int32_t passes = Player().Passes();
    // A long step can complete several passes: with 1 counted and 3 reached, two signals follow.
    while (data == current_ && data->timesPlayed < passes) {
        ++data->timesPlayed;
        (loops ? OnAnimationLoop : OnAnimationEnd)(data->clipName);
    }
    if (!loops && data == current_ && data->timesPlayed > 0 && alwaysPlay && data->wrapMode == WrapMode::Once)
        Stop();
}

bool AnmorphControl::IsPlaying(std::string_view name) const
{
    // Comparing with Find rules out a record that has since been removed or replaced under its
    // name. Only Once clips stop counting as playing at their end; those that hold their last pose
    // still do.
    return current_ && current_->clipName == name && current_ == Find(name)
        && (current_->wrapMode != WrapMode::Once || current_->timesPlayed == 0);
}

float AnmorphControl::GetCurrentClipPosition() const { return current_ ? current_->normalizedTime : 0; }

void AnmorphControl::SetCurrentClipPosition(float normalizedTime, bool pause)
{
    if (!current_)
        return;
    current_->timesPlayed = 0;
    Player().Position(normalizedTime);
    // Updates the record at once, so the frame can be read before the next step.
    Follow();
    if (pause)
        Pause();
}

// Speed

/// Sets the speed of the visible clip. It is never negative, as clips that run backwards are stored reversed.
void AnmorphControl::Speed(float speed)
{
    speed_ = std::abs(speed);
    Player().Speed(speed_);
}

void AnmorphControl::SetSpeed(float speed) { Speed(speed); }
void AnmorphControl::Pause() { Speed(0); }
// Pause and the SetSpeed without a name change only the player's speed, not the record. A clip set
// to 2 by name and then paused therefore returns to 2.
void AnmorphControl::RestoreSpeed() { Speed(current_ ? current_->speed : 1); }

void AnmorphControl::SetSpeed(std::string_view name, float speed)
{
    const Data data = Find(name);
    if (!data)
        return;
    data->speed = speed;
    // With a registered speed of -2, a speed of -1 gives 0.5.
    data->normalizedSpeed = speed / data->originalSpeed;
    if (data == current_)
        Speed(speed);
}

void AnmorphControl::SetNormalizedSpeed(std::string_view name, float speed)
{
    if (const Data data = Find(name))
        SetSpeed(name, speed * data->originalSpeed);
}

// Root motion and curves

glm::vec3 AnmorphControl::GetDeltaPosition() const { return transform->rotation * Player().Travel() * (body_ ? body_->look.size : 1.f); }

float AnmorphControl::GetCurve(std::string_view name, float otherwise) const { return Player().Shown().Curve(name, otherwise); }

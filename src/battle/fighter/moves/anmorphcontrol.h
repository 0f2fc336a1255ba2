#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/component.h"
#include "platform/motion/clipplayer.h"

namespace stage {
class Body;
}

/// A clip that is registered under a name, and the position of its current play.
struct AnimationData {
    std::string clipName;
    const motion::Clip* clip = nullptr;
    M::Enums::WrapMode wrapMode = M::Enums::WrapMode::Default;
    float transitionDuration = -1; // seconds; -1: as the previous clip or the player defines it
    float length = 1; // in seconds, at speed 1
    float originalSpeed = 1; // as registered; if negative, the clip runs backwards
    float speed = 1;
    float normalizedSpeed = 1; // speed as a multiple of `originalSpeed`

    float normalizedTime = 0, secondsPlayed = 0;
    float currentTick = 0; // position in frames, including the fraction
    int32_t currentFrame = 0;
    int32_t timesPlayed = 0;
    uint32_t stateHash = 0; // a new number for each play
};

/// Plays a fighter's clips by the names of its moves. Clips advance in physics steps, not in drawn frames, so the frames of a move don't
/// depend on the display. If a clip is slowed down, its move is slower, too.
class AnmorphControl : public Component {
public:
    static constexpr float FrameRate = 30;

    /// Finds the fighter's figure. Further calls do nothing.
    void DoAwake();

    // Clips

    /// Registers a clip. Does nothing if the name is in use. A negative speed plays the clip backwards.
    void AddClip(const motion::Clip& clip, std::string name, float speed = 1, M::Enums::WrapMode wrapMode = M::Enums::WrapMode::Default);
    /// Sets the clip that plays when no other does. It is also registered as "Default".
    void SetDefaultClip(const motion::Clip& clip, std::string name, float speed, M::Enums::WrapMode wrapMode);
    void RemoveClip(std::string_view name);
    /// Sets whether a clip stops, repeats or stays at its end. Takes effect at its next play.
    void SetWrapMode(std::string_view name, M::Enums::WrapMode wrapMode);
    /// Removes all clips. The present one plays on until the next begins.
    void ClearData();
    const AnimationData* GetAnimationData(std::string_view name) const;
    /// Returns the clip of this name for the figure's kind of skeleton, or null.
    const motion::Clip* FindClip(std::string_view clip) const;

    // Playing clips. Unknown names are ignored.

    /// Plays a clip. `normalizedTime` is the start position, from 0 to 1.
    bool Play(std::string_view name, float transition = 0, float normalizedTime = 0);
    /// Plays a clip with its own `transitionDuration`.
    bool PlayData(std::string_view name);
    /// Ends the current clip, so that the default clip plays.
    void Stop();
    /// Advances the clip. The default clip plays if there is no other. Must be called in each physics step, before anything reads the
    /// current frame. For a fighter who has frozen time for all others, it is called in each frame instead.
    void DoFixedUpdate(float seconds);

    const AnimationData* GetCurrentAnimationData() const { return current_.get(); }
    /// Whether this is the current clip. False after a clip that doesn't repeat has ended.
    bool IsPlaying(std::string_view name) const;
    float GetCurrentClipPosition() const;
    void SetCurrentClipPosition(float normalizedTime, bool pause = false);

    // Set the speed of the current clip, or of the one with this name. Speeds are reset when the next clip begins.

    void SetSpeed(float speed);
    /// Sets the speed of a clip. If it is playing now, its speed changes at once.
    void SetSpeed(std::string_view name, float speed);
    /// Sets a clip's speed as a multiple of its registered speed.
    void SetNormalizedSpeed(std::string_view name, float speed);
    void Pause();
    void RestoreSpeed();
    /// Sets a factor for the speed of all clips, as used by hit stops.
    void SetAnimatorSpeed(float speed) { animatorSpeed_ = speed; }
    float AnimatorSpeed() const { return animatorSpeed_; }
    float GetSpeed() const { return animatorSpeed_ * speed_; }

    /// With true, clips that begin from now on are mirrored: left and right are exchanged.
    void SetMirror(bool mirror) { currentMirror_ = mirror; }
    bool GetMirror() const { return currentMirror_; }

    /// Root motion of the last step in world space.
    glm::vec3 GetDeltaPosition() const;
    /// Returns the present value of a curve in the visible clips, or `otherwise` if none has it. The curve "GW", for example, scales
    /// gravity.
    float GetCurve(std::string_view name, float otherwise) const;

    /// Plays a clip when the machine that controls the fighter says so.
    void RumqRPC__playAnimation(std::string clipName, float transition, float normalizedTime, bool mirror);

    Signal<std::string> OnAnimationBegin, OnAnimationLoop, OnAnimationEnd;

    bool alwaysPlay = false; // true: after a clip that doesn't repeat, the default clip plays
    bool applyRootMotion = false;
    float defaultTransitionDuration = 0.15f;
    M::Enums::WrapMode defaultWrapMode = M::Enums::WrapMode::Loop;

private:
    using Data = std::shared_ptr<AnimationData>;

    void OnCreate() override { DoAwake(); }
    motion::ClipPlayer& Player();
    const motion::ClipPlayer& Player() const { return const_cast<AnmorphControl&>(*this).Player(); }
    Data Find(std::string_view name) const;
    Data Register(const motion::Clip& clip, std::string name, float speed, M::Enums::WrapMode wrapMode);
    void AddToPlayer(const AnimationData& data, std::string name, bool isMirrored);
    bool Play(const Data& data, float transition, float normalizedTime);
    void Speed(float speed);
    void Follow();
    void CountPasses();

    Ref<stage::Body> body_;
    motion::ClipPlayer own_; // used without a figure
    std::map<std::string, Data, std::less<>> animations_;
    Data default_, current_;
    float speed_ = 1, animatorSpeed_ = 1;
    bool currentMirror_ = false;
    uint32_t plays_ = 0;
};

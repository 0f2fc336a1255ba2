#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/component.h"
#include "platform/motion/clipplayer.h"

namespace stage {
class Body;
}

/// A clip that a fighter knows by some name, and how far its play has come.
struct AnimationData {
    std::string clipName;
    const motion::Clip* clip = nullptr;
    M::Enums::WrapMode wrapMode = M::Enums::WrapMode::Default;
    float transitionDuration = -1; // -1 is that of the clip before, or else the player's
    float length = 1; // in seconds, at its own speed of 1
    float originalSpeed = 1; // with which it was registered; below 0 it runs backwards
    float speed = 1;
    float normalizedSpeed = 1; // speed as a multiple of `originalSpeed`

    float normalizedTime = 0, secondsPlayed = 0;
    float currentTick = 0; // frames, with a fraction
    int32_t currentFrame = 0;
    int32_t timesPlayed = 0;
    uint32_t stateHash = 0; // another one for each play
};

/// Plays a fighter's clips by the names of its moves. It moves on in physics steps, so the frames of moves belong to the
/// fight and not to the screen. What slows the clip slows the move.
class AnmorphControl : public Component {
public:
    static constexpr float FrameRate = 30;

    /// Finds the figure. Harmless when done before.
    void DoAwake();

    // Clips

    /// Nothing happens for a name that is taken. A speed below 0 plays the clip backwards.
    void AddClip(const motion::Clip& clip, std::string name, float speed = 1, M::Enums::WrapMode wrapMode = M::Enums::WrapMode::Default);
    /// What plays when nothing else does, under the name "Default".
    void SetDefaultClip(const motion::Clip& clip, std::string name, float speed, M::Enums::WrapMode wrapMode);
    void RemoveClip(std::string_view name);
    /// Sets how a clip goes on after its end. This takes effect when the clip is played again.
    void SetWrapMode(std::string_view name, M::Enums::WrapMode wrapMode);
    /// The clip that plays goes on until the next.
    void ClearData();
    const AnimationData* GetAnimationData(std::string_view name) const;
    /// The clip of that name that suits the figure; null when there is none.
    const motion::Clip* FindClip(std::string_view clip) const;

    // Playing. An unknown name changes nothing.

    /// `normalizedTime` is where it begins, as a share of the clip.
    bool Play(std::string_view name, float transition = 0, float normalizedTime = 0);
    /// Plays a clip with the transition that was set for it.
    bool PlayData(std::string_view name);
    void Stop();
    /// Once in each physics step, before whoever reads the frames. In a time freeze its owner goes on by frames.
    void DoFixedUpdate(float seconds);

    const AnimationData* GetCurrentAnimationData() const { return current_.get(); }
    /// Whether it was played last. One that ran once and is over no longer counts.
    bool IsPlaying(std::string_view name) const;
    float GetCurrentClipPosition() const;
    void SetCurrentClipPosition(float normalizedTime, bool pause = false);

    // Speeds last until the next play.

    void SetSpeed(float speed);
    void SetSpeed(std::string_view name, float speed);
    /// Sets a clip's speed as a multiple of the one with which it was registered.
    void SetNormalizedSpeed(std::string_view name, float speed);
    void Pause();
    void RestoreSpeed();
    /// A factor on everything, for hit stops.
    void SetAnimatorSpeed(float speed) { animatorSpeed_ = speed; }
    float AnimatorSpeed() const { return animatorSpeed_; }
    float GetSpeed() const { return animatorSpeed_ * speed_; }

    /// Clips that are played from now on have left and right exchanged.
    void SetMirror(bool mirror) { currentMirror_ = mirror; }
    bool GetMirror() const { return currentMirror_; }

    /// Root motion of the last step, in the world.
    glm::vec3 GetDeltaPosition() const;
    /// A curve of the clips that show, such as "GW", the share of gravity that is felt; `otherwise` where none has it.
    float GetCurve(std::string_view name, float otherwise) const;

    /// A call of the room.
    void RumqRPC__playAnimation(std::string clipName, float transition, float normalizedTime, bool mirror);

    Signal<std::string> OnAnimationBegin, OnAnimationLoop, OnAnimationEnd;

    bool alwaysPlay = false; // the default clip follows one that ran once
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
    motion::ClipPlayer own_; // without a figure
    std::map<std::string, Data, std::less<>> animations_;
    Data default_, current_;
    float speed_ = 1, animatorSpeed_ = 1;
    bool currentMirror_ = false;
    uint32_t plays_ = 0;
};

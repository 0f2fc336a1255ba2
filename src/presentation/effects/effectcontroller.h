#pragma once

#include "core/action.h"
#include "core/fixedmirror.h"
#include "platform/component.h"

namespace stage {
class Lights;
}

namespace M::Effect {

/// In which case an effect that becomes inactive is ended.
enum class RemoveType : int32_t {
    RemoveOnDisableWithParnetActiveInHierarchy, // if its parent has become inactive
    RemoveOnDisableWithActiveSelf, // if its own object was deactivated
    RemoveOnDisable // in any case
};

/// A component of each effect. It advances the effect's time, which can have its own speed during a hit stop, and ends the effect when it
/// has finished.
class EffectController : public Component, public M::Common::KeepsOwnTime {
public:
    /// Begins to show the effect with this name. If there is none, the effect has finished at once.
    void Init(const std::string& effect);
    /// Sets how many seconds the effect lasts. With 0 it ends in its next frame, and with less it lasts as long as its definition says.
    void SetLifeTime(float seconds);
    /// Sets the effect's own speed. With `unscaled`, slow motion doesn't affect the effect.
    void SetUnScaleTime(bool unscaled, float timeScale) override;
    /// Keeps the effect at this distance from an object, without making it a child of the object.
    void SetTarget(Ref<Transform> target, const glm::vec3& offset);
    void SetLayer(int32_t layer);
    /// Sets whether a looping effect continues. If not, it ends after its first loop.
    void SetCheckLoop(bool value);
    /// Shows another state of the effect from that second on, at once or with a fade. Does nothing if there is no such state.
    void AnimatorPlay(const std::string& state, float time = 0) { AnimatorCrossFade(state, 0, time); }
    void AnimatorCrossFade(const std::string& state, float duration, float time = 0);
    bool HasState(std::string_view state) const;
    /// Scales the effect; its lights are additionally scaled by `scaleSize`.
    void SetParticleScale(const glm::vec3& scale, float scaleSize);
    bool IsPlaying() const;
    /// Returns whether the effect lasts until it is ended by code.
    bool Lasts() const;

    // The same functions for all members of a room, called through the effect's network view
    void RumqRPC_SetLifeTime(float seconds) { SetLifeTime(seconds); }
    void RumqRPC_SetCheckLoop(bool value) { SetCheckLoop(value); }
    void RumqRPC_AnimatorPlay(const std::string& state, float time) { AnimatorPlay(state, time); }
    void RumqRPC_AnimatorCrossFade(const std::string& state, float duration, float time) { AnimatorCrossFade(state, duration, time); }
    void RumqRPC_SetLayer(int32_t layer) { SetLayer(layer); }

    static constexpr auto Exit = "Exit"; // name of the state that an effect shows at its end

    std::string id; // name of the effect
    std::string owner; // a key that identifies the owner, who may end the effect
    bool isShot = false; // whether the effect shows a projectile, and lasts as long as that exists
    bool IsAutoDestroy = true; // whether its object is destroyed when it has finished
    RemoveType removeType {};
    Action<> OnEffectDestory; // called once when the effect ends

private:
    void OnAnimate() override;
    void OnDisable() override;

    Ref<stage::Lights> lights_;
    Ref<Transform> target_;
    glm::vec3 offset_ { 0 };
    float left_ = -1; // seconds left, if SetLifeTime was called
    bool hasLifeTime_ = false;
    bool isUnscaled_ = false;
    float timeScale_ = 1;
};

}

#pragma once

#include "core/action.h"
#include "core/fixedmirror.h"
#include "platform/component.h"

namespace stage {
class Lights;
}

namespace M::Effect {

/// When an effect that is switched off is given back.
enum class RemoveType : int32_t {
    RemoveOnDisableWithParnetActiveInHierarchy, // if what it hangs on was switched off
    RemoveOnDisableWithActiveSelf, // if it was switched off itself
    RemoveOnDisable // always
};

/// Stands on each effect. It lets the effect grow older, perhaps at a speed of its own during a hit stop, and gives it back when it is
/// over.
class EffectController : public Component, public M::Common::KeepsOwnTime {
public:
    /// Shows that effect. An unknown one is over at once.
    void Init(const std::string& effect);
    /// In seconds; 0 ends it with its next frame, and less leaves it to the effect.
    void SetLifeTime(float seconds);
    /// With `unscaled`, slow motion doesn't slow it.
    void SetUnScaleTime(bool unscaled, float timeScale) override;
    /// Keeps it at a distance from something without hanging it there.
    void SetTarget(Ref<Transform> target, const glm::vec3& offset);
    void SetLayer(int32_t layer);
    /// Whether an effect that repeats itself goes on. Otherwise it is over after its first round.
    void SetCheckLoop(bool value);
    /// Shows one of the effect's states from that second on, at once or over a while. Without such a state nothing happens.
    void AnimatorPlay(const std::string& state, float time = 0) { AnimatorCrossFade(state, 0, time); }
    void AnimatorCrossFade(const std::string& state, float duration, float time = 0);
    bool HasState(std::string_view state) const;
    /// Makes it larger, and its lights so many times as large besides.
    void SetParticleScale(const glm::vec3& scale, float scaleSize);
    bool IsPlaying() const;
    /// Whether it goes on until somebody ends it.
    bool Lasts() const;

    // The same for members of a room, called through the effect's own view
    void RumqRPC_SetLifeTime(float seconds) { SetLifeTime(seconds); }
    void RumqRPC_SetCheckLoop(bool value) { SetCheckLoop(value); }
    void RumqRPC_AnimatorPlay(const std::string& state, float time) { AnimatorPlay(state, time); }
    void RumqRPC_AnimatorCrossFade(const std::string& state, float duration, float time) { AnimatorCrossFade(state, duration, time); }
    void RumqRPC_SetLayer(int32_t layer) { SetLayer(layer); }

    static constexpr auto Exit = "Exit"; // the state in which an effect ends

    std::string id; // of the effect
    std::string owner; // the key of whoever may end it
    bool isShot = false; // the picture of something that strikes for as long as it is there
    bool IsAutoDestroy = true; // is given back when it is over
    RemoveType removeType {};
    Action<> OnEffectDestory; // called once, when it ends

private:
    void OnAnimate() override;
    void OnDisable() override;

    Ref<stage::Lights> lights_;
    Ref<Transform> target_;
    glm::vec3 offset_ { 0 };
    float left_ = -1; // seconds, if it has a lifetime of its own
    bool hasLifeTime_ = false;
    bool isUnscaled_ = false;
    float timeScale_ = 1;
};

}

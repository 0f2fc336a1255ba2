#pragma once

#include "core/action.h"
#include "core/fixedmirror.h"
#include "platform/component.h"

namespace stage {
class Lights;
}

namespace M::Effect {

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
    bool IsPlaying() const;

    std::string id; // of the effect
    std::string owner; // the key of whoever may end it
    bool IsAutoDestroy = true; // ends by itself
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

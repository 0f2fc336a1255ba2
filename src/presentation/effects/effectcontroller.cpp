#include "presentation/effects/effectcontroller.h"

#include "platform/stage/lights.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Effect::EffectController)

namespace M::Effect {

/// Also works on a hidden fighter, where nothing wakes up yet.
void EffectController::Init(const std::string& effect)
{
    lights_ = object->Find<stage::Lights>();
    if (!lights_)
        lights_ = object->Add<stage::Lights>();
    id = effect;
    lights_->speed = 0; // its clock is here
    if (!effect.empty())
        lights_->Show(effect);
}

void EffectController::SetLifeTime(float seconds)
{
    hasLifeTime_ = seconds >= 0;
    left_ = seconds;
}

void EffectController::SetUnScaleTime(bool unscaled, float timeScale)
{
    isUnscaled_ = unscaled;
    timeScale_ = timeScale;
}

void EffectController::SetTarget(Ref<Transform> target, const glm::vec3& offset)
{
    target_ = target;
    offset_ = offset;
}

void EffectController::SetLayer(int32_t layer) { object->layer = uint8_t(std::clamp(layer, 0, 31)); }

bool EffectController::IsPlaying() const { return hasLifeTime_ ? left_ > 0 : !lights_->IsOver(); }

void EffectController::OnAnimate()
{
    using M::Common::TimeManager;
    if (TimeManager::GamePause())
        return;
    const float seconds = (isUnscaled_ ? TimeManager::unscaledDeltaTime() : float(world.clock.Delta())) * timeScale_;
    lights_->age += seconds;
    left_ -= seconds;
    if (target_)
        transform->WorldPosition(target_->WorldPosition() + offset_);
    if (IsAutoDestroy && !IsPlaying() && EffectManager::IsValid())
        EffectManager::I()->DestroyEffect(object);
}

/// An effect that is hidden with its fighter doesn't come back with it.
void EffectController::OnDisable()
{
    const Ref<GameObject> parent = transform->Parent();
    if (parent && !parent->ActiveInScene() && EffectManager::IsValid())
        EffectManager::I()->DestroyEffect(object);
}

}

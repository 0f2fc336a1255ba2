#include "presentation/effects/effectcontroller.h"

#include "platform/room/remote.h"
#include "platform/stage/lights.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Effect::EffectController, removeType)
REMOTE(M::Effect::EffectController, RumqRPC_SetLifeTime, Master, float)
REMOTE(M::Effect::EffectController, RumqRPC_SetCheckLoop, Master, bool)
REMOTE(M::Effect::EffectController, RumqRPC_AnimatorPlay, Master, std::string, float)
REMOTE(M::Effect::EffectController, RumqRPC_AnimatorCrossFade, Master, std::string, float, float)
REMOTE(M::Effect::EffectController, RumqRPC_SetLayer, Master, int32_t)

namespace M::Effect {

/// Effects of hits, of which many can come in a second. The effects' texts can't mark them, because friends with versions before
/// 2027-01-03, which don't know a mark for this, would see none of these effects.
constexpr std::string_view hits[] { "Hit", "HeavyHit", "Blocked", "Parried", "Broken" };

// The component that draws the effect isn't added in OnCreate, because that isn't called while the fighter is hidden.
void EffectController::Init(const std::string& effect)
{
    lights_ = object->Find<stage::Lights>();
    if (!lights_)
        lights_ = object->Add<stage::Lights>();
    id = effect;
    lights_->isCalm = std::ranges::find(hits, effect) != std::end(hits);
    lights_->speed = 0; // because this component advances the effect's time itself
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

void EffectController::SetCheckLoop(bool value) { lights_->Repeats(value); }

bool EffectController::HasState(std::string_view state) const { return lights_->HasState(state); }

void EffectController::AnimatorCrossFade(const std::string& state, float duration, float time) { lights_->Go(state, duration, time); }

void EffectController::SetParticleScale(const glm::vec3& scale, float scaleSize)
{
    transform->scale = transform->scale * scale;
    lights_->size = scaleSize;
}

bool EffectController::IsPlaying() const { return hasLifeTime_ ? left_ > 0 : !lights_->IsOver(); }

bool EffectController::Lasts() const { return !hasLifeTime_ && lights_->Lasts(); }

/// Advances the effect's time, and ends the effect when it has finished.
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

/// Ends the effect if it was hidden in the way that `removeType` names, so that it doesn't reappear with its fighter.
void EffectController::OnDisable()
{
    const Ref<GameObject> parent = transform->Parent();
    const bool isGone = removeType == RemoveType::RemoveOnDisable
        || (removeType == RemoveType::RemoveOnDisableWithActiveSelf && !object->Active())
        || (removeType == RemoveType::RemoveOnDisableWithParnetActiveInHierarchy && parent && !parent->ActiveInScene());
    if (isGone && EffectManager::IsValid())
        EffectManager::I()->DestroyEffect(object);
}

}

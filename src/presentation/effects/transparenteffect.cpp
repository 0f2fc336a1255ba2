#include "presentation/effects/transparenteffect.h"

#include "platform/stage/body.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Effect::CharacterTransparentEffect, nearDistance, nearValue, distance, offset, duration, isRun)

namespace M::Effect {

namespace {
const bool known = OnFreshStart([] { CharacterTransparentEffect::useNearDistance = false; });
}

void CharacterTransparentEffect::Show(float alpha)
{
    if (!body_)
        body_ = object->Find<stage::Body>();
    if (body_)
        body_->solid = alpha;
}

float CharacterTransparentEffect::CurrentAlphaValue() const { return body_ ? body_->solid : 1; }

void CharacterTransparentEffect::InitShow()
{
    showTime_ = 0;
    Show(0);
}

float CharacterTransparentEffect::AlphaRatio(float far) const { return std::clamp((distance - far) / offset, 0.f, 1.f); }

void CharacterTransparentEffect::OnAfterFrame()
{
    if (!isRun || !Battle::InGameCameraManager::IsValid())
        return;
    showTime_ = std::min(1.f, showTime_ + world.clock.Delta() / duration);
    const glm::vec3 eye = Battle::InGameCameraManager::I()->orbitRig()->transform->WorldPosition();
    const float far = glm::distance(transform->WorldPosition(), eye);
    const bool isInTheWay = useNearDistance && far < nearDistance;
    Show(isInTheWay ? nearValue : std::min(showTime_, AlphaRatio(far)));
}

}

#include "presentation/effects/transparenteffect.h"

#include "battle/fighter/character.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/flow/ingamemanager.h"
#include "platform/stage/body.h"
#include "platform/stage/prop.h"
#include "platform/vectors.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Effect::CharacterTransparentEffect, nearDistance, nearValue, distance, offset, duration, isRun)
DESCRIBE(M::Effect::EnvironmentTransparentEffect, alpha)

namespace M::Effect {

namespace {

const bool registered = OnFreshStart([] { CharacterTransparentEffect::useNearDistance = false; });

/// Returns whether the fight is over and the camera has come round to the winner. Until then, players watch the last enemy fall.
bool ShowsWinner(const Battle::InGameCameraManager& camera)
{
    const auto& rig = *camera.orbitRig();
    const float left = vectors::Difference(rig.currentSetting.cameraEulerAngles.y, rig.targetSetting.cameraEulerAngles.y);
    return Battle::InGameManager::IsValid() && Battle::InGameManager::I()->isGameEnd && camera.isIncinematic() && std::abs(left) < 45;
}

}

void CharacterTransparentEffect::OnStart()
{
    body_ = object->Find<stage::Body>();
    fighter_ = object->Find<Battle::Character>();
}

void CharacterTransparentEffect::Show(float alpha)
{
    if (body_)
        body_->solid = alpha;
}

float CharacterTransparentEffect::CurrentAlphaValue() const { return body_ ? body_->solid : 1; }

void CharacterTransparentEffect::InitShow()
{
    showTime_ = 0;
    Show(0);
}

void CharacterTransparentEffect::WaitForIntro(std::string move)
{
    curBossIntro_ = std::move(move);
    checkBoss_ = isRun = false;
}

/// Returns whether the boss's entrance has begun, but only from the next frame on.
bool CharacterTransparentEffect::HasEntered()
{
    const Ptr<MoveInfo> move = fighter_ ? fighter_->currentMove() : nullptr;
    return std::exchange(checkBoss_, checkBoss_ || (move && move->moveName == curBossIntro_));
}

float CharacterTransparentEffect::AlphaRatio(float far) const { return std::clamp((distance - far) / offset, 0.f, 1.f); }

/// Returns whether the fighter's body is on the line from the camera to the hero. Nothing else makes it transparent, so that its moves can
/// be read. A fighter in its own film never hides the hero, because the film shows that fighter.
bool CharacterTransparentEffect::HidesHero(const glm::vec3& eye) const
{
    const Battle::InGameCameraManager& camera = *Battle::InGameCameraManager::I();
    if (!body_ || !fighter_ || !camera.cameraTarget || (camera.isIncinematic() && camera.cinematicOwner == object))
        return false;
    const float tall = body_->Top().y - body_->Seen().y;
    const glm::vec3 way = camera.cameraTarget->centerPosition() - eye, middle = body_->Seen() + glm::vec3(0, tall / 2, 0) - eye;
    const float along = glm::dot(middle, way) / glm::dot(way, way);
    const glm::vec3 apart = middle - way * along;
    return along > 0 && along < 0.97f && std::abs(apart.y) < tall * 0.6f
        && glm::length(vectors::Flat(apart)) < fighter_->BodyRadius() + 0.1f;
}

/// Changes the transparency gradually to what the positions of the fighter and the camera require.
void CharacterTransparentEffect::OnAfterFrame()
{
    if (!Battle::InGameCameraManager::IsValid())
        return;
    if (!isRun) {
        isRun = !curBossIntro_.empty() && HasEntered();
        return;
    }
    const float seconds = world.clock.Delta();
    showTime_ = std::min(1.f, showTime_ + seconds / duration);
    const Battle::InGameCameraManager& camera = *Battle::InGameCameraManager::I();
    const glm::vec3 eye = camera.orbitRig()->transform->WorldPosition();
    const float far = glm::distance(transform->WorldPosition(), eye);
    const bool isInTheWay = (useNearDistance && far < nearDistance) || HidesHero(eye);
    // a boss who has fallen stays on the field, where it may lie in front of the winner
    const bool isLeftBehind = fighter_ && fighter_->IsDied() && ShowsWinner(camera);
    const float wanted = !isInTheWay ? std::min(showTime_, AlphaRatio(far)) : isLeftBehind ? 0 : nearValue, now = CurrentAlphaValue();
    Show(now + std::clamp(wanted - now, -4 * seconds, 4 * seconds));
}

/// Changes gradually how solid the object is; 1 is fully visible.
void EnvironmentTransparentEffect::Fade(float to)
{
    if (std::exchange(shown_, to) == to)
        return;
    for (const Ref<stage::Prop>& prop : object->FindAll<stage::Prop>(Look::Everywhere)) {
        world.tweens.Kill(*prop, "fade");
        world.tweens.To(*prop, &stage::Prop::solid, to, 0.15).Id("fade");
    }
}

}

#include "presentation/camera/shakes.h"

#include "core/log.h"
#include "platform/random.h"
#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/world.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/noise.hpp>

DESCRIBE(M::Battle::CameraShakeSimple, duration, numberOfShakes, shakeAmount, rotationAmount, distance, decay)
DESCRIBE(CameraShake, duration, frequency, strength)
DESCRIBE(CameraResolution)
DESCRIBE(CameraResolutionUpdate, onlyNarrow)

namespace {

Random visualRandom; // only for the picture, so it is separate from the world's random numbers
Ref<CameraShake> newest; // the shake that was enabled last; earlier ones stop

/// Returns the camera whose picture is shown.
Ref<stage::Eye> Shown(World& world)
{
    const auto& eyes = world.Get<stage::OnStage>().eyes;
    return eyes.empty() ? nullptr : eyes.back();
}

/// Returns by which factor the screen is narrower than 16:9.
float Narrowness(World& world)
{
    const Ref<stage::Set> set = stage::ShownIn(world);
    return set ? 1.7777778f / set->Seen().aspect : 1;
}

}

namespace M::Battle {

/// Finds the camera to shake, if none is set. Returns whether there is one.
bool CameraShakeSimple::FindCamera()
{
    if (!mainCamera)
        mainCamera = object->Find<stage::Eye>() ? object->Find<stage::Eye>() : Shown(world);
    if (!mainCamera)
        spdlog::error("Camera Shake: No cameras assigned in the inspector!");
    return bool(mainCamera);
}

void CameraShakeSimple::ShakeStart(bool isUpdate)
{
    if (!FindCamera())
        return;
    realSpeed = float(numberOfShakes) * 2 * glm::pi<float>() / duration;
    // Each axis swings to a random side first, so that shakes differ. The chance of the positive side is 16 %, that of a
    // random point in the unit ball having a coordinate above 0.5.
    const auto either = [] { return visualRandom.Share() > 0.84f ? 1.f : -1.f; };
    mod = { either(), either(), either() };
    currentDuration = duration;
    shakeDistance = distance;
    rotationStrength = 1;
    m_Run = true;
    IsUpdate = isUpdate;
}

void CameraShakeSimple::OnFrame()
{
    if (IsUpdate)
        ShakeUpdate(float(world.clock.Delta()));
}

void CameraShakeSimple::ShakeUpdate(float time)
{
    if (!m_Run || currentDuration <= 0 || !mainCamera)
        return;
    constexpr float least = 0.001f;
    if ((rotationAmount != glm::vec3(0) && rotationStrength <= least)
        || (shakeAmount != glm::vec3(0) && distance != 0 && shakeDistance <= least))
        currentDuration = 0;
    const float phase = deltaTime * realSpeed, scale = float(world.clock.Scale());
    const float sine = std::sin(phase) * scale, cosine = std::cos(phase) * scale;
    mainCamera->sway = mod * glm::vec3(sine, cosine, sine) * shakeAmount * shakeDistance;
    mainCamera->tilt = glm::quat(glm::radians(mod * glm::vec3(cosine, sine, cosine) * rotationAmount * rotationStrength));
    if (phase > 2 * glm::pi<float>()) {
        deltaTime = 0;
        shakeDistance *= 1 - std::clamp(decay, 0.f, 1.f);
        rotationStrength *= 1 - std::clamp(decay, 0.f, 1.f);
    }
    deltaTime += time;
    currentDuration -= time;
    if (currentDuration <= 0)
        ShakeStop();
}

void CameraShakeSimple::ShakeStop()
{
    if (std::exchange(m_Run, false) && mainCamera) {
        mainCamera->sway = glm::vec3(0);
        mainCamera->tilt = glm::quat(1, 0, 0, 0);
    }
    IsUpdate = false;
}

}

/// Makes this the current shake, so that earlier ones stop.
void CameraShake::OnEnable()
{
    isPlaying = true;
    newest = *this;
}

void CameraShake::OnFrame()
{
    if (std::exchange(isPlaying, false))
        PlayShake();
}

void CameraShake::OnDisable()
{
    if (const Ref<stage::Eye> eye = std::exchange(shaken_, nullptr); eye && newest.Get() == this) {
        eye->sway = glm::vec3(0);
        eye->tilt = glm::quat(1, 0, 0, 0);
    }
}

void CameraShake::PlayShake()
{
    if ((shaken_ = Shown(world)))
        Start(Shake());
}

/// Shakes the camera. The farther it is from this object, the weaker; from a distance of 100 on, it doesn't move.
Routine CameraShake::Shake()
{
    const glm::vec3 eye = shaken_->transform->WorldPosition(), way = transform->WorldPosition() - eye;
    const float far = glm::length(way), near = 1 - std::clamp(far / 100, 0.f, 1.f);
    const glm::vec3 ahead = glm::normalize(shaken_->target - eye), right = glm::normalize(glm::cross(ahead, glm::vec3(0, 1, 0)));
    const glm::vec3 away = far > 0 ? -way / far : glm::vec3(0);
    // in the coordinates of the camera
    const glm::vec3 back(glm::dot(away, right), glm::dot(away, glm::cross(right, ahead)), glm::dot(away, ahead));
    const float start = visualRandom.Share() * 2000 - 1000;
    float time = 0;
    for (float elapsed = 0; elapsed < duration && newest.Get() == this && shaken_;) {
        const auto frame = float(world.clock.Delta());
        elapsed += frame;
        const float share = elapsed / duration, force = ShakeCurve(std::min(share, 1.f)) * near;
        time += force * frame;
        const float swing = std::sin(time * frequency) * force * strength;
        shaken_->sway += back * (frame * swing / 2);
        const float place = start + share * frequency / 10;
        const glm::vec3 noise { glm::perlin(glm::vec2(place + 1000)) + 0.5f, glm::perlin(glm::vec2(place, 0)) + 0.3f,
            glm::perlin(glm::vec2(0, place)) + 0.3f };
        shaken_->tilt = glm::quat(glm::radians(noise * swing * 2.f));
        co_await NextFrame();
    }
    OnDisable();
}

/// Adapts the camera to the shape of the screen once.
void CameraResolution::OnStart()
{
    const Ref<stage::Eye> eye = object->Find<stage::Eye>();
    eye->angle *= Narrowness(world);
    eye->orthographicSize *= Narrowness(world);
}

/// Adapts the values to the screen. If a value is still the one that was computed here, for example during a pause, it isn't adapted again.
void CameraResolutionUpdate::OnAfterFrame()
{
    const Ref<stage::Eye> eye = object->Find<stage::Eye>();
    const float factor = std::max(onlyNarrow ? 1.f : 0.f, Narrowness(world));
    const auto fit = [factor](float& value, Fitted& fitted) {
        if (value != fitted.to)
            fitted.wanted = value;
        value = fitted.to = fitted.wanted * factor;
    };
    fit(eye->angle, angle_);
    fit(eye->orthographicSize, size_);
}

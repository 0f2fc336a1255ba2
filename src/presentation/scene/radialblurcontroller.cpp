#include "presentation/scene/radialblurcontroller.h"

#include "battle/flow/ingamemanager.h"
#include "platform/stage/set.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "ui/framework/effects/effects.h"

DESCRIBE(M::Battle::RadialBlurController, maxBlur, radius, enterTime, stayTime, exitTime, Open)

namespace M::Battle {

namespace {

/// Starts or stops the behaviour trees of all enemies.
void LetEnemiesThink(bool isOn)
{
    if (InGameManager::IsValid())
        InGameManager::I()->SetEnemyAI(isOn);
}

}

/// Returns the blur of the battle's camera, which is added if there is none. Null without a camera.
Ref<RadialBlur> RadialBlurController::FindBlur() const
{
    if (radialBlur || !InGameCameraManager::IsValid())
        return radialBlur;
    const auto blurs = InGameCameraManager::I()->object->FindAll<RadialBlur>(Look::Everywhere);
    if (!blurs.empty())
        return blurs.front();
    const Ref<stage::Eye> eye = InGameCameraManager::I()->orbitRig()->Camera();
    return eye ? eye->object->Add<RadialBlur>() : nullptr;
}

void RadialBlurController::Open(int32_t index)
{
    radialBlur = FindBlur();
    if (radialBlur && std::exchange(curIndex, index) != index)
        Start(Play());
}

/// Blurs the picture. The Hold objects remove the blur and reactivate the enemies at the end, even if this object is destroyed earlier.
Routine RadialBlurController::Play()
{
    LetEnemiesThink(false);
    const Hold enemies(*this, [] { LetEnemiesThink(true); });
    radialBlur->Open();
    const Hold picture(*this, [blur = radialBlur] {
        if (!blur)
            return;
        blur->SetRadialBlur(/*radius=*/-1, 0); // -1 keeps the radius
        blur->Close();
    });
    radialBlur->SetRadialBlur(radius, 0);
    co_await Fade(0, maxBlur, enterTime);
    co_await Seconds(stayTime);
    co_await Fade(maxBlur, 0, exitTime);
}

/// Changes the strength of the blur gradually.
Routine RadialBlurController::Fade(float from, float to, float seconds)
{
    for (float passed = 0; passed < seconds;) {
        passed = std::min(seconds, passed + float(world.clock.Delta()));
        if (radialBlur)
            radialBlur->SetRadialBlur(/*radius=*/-1, from + (to - from) * passed / seconds); // -1 keeps the radius
        co_await NextFrame();
    }
}

}

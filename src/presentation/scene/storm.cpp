#include "presentation/scene/storm.h"

#include "battle/fighter/character.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"

#include <cmath>

using glm::vec3;

DESCRIBE(M::Battle::Scene::Storm)

namespace M::Battle::Scene {

namespace {

constexpr float reach = 11, high = 8; // half the width, and the height, of the box in which rain falls

}

void Storm::OnStart() { world.Get<audio::Mixer>().Ready("Thunder"); }

/// Starts lightning and thunder every 7 to 13 seconds.
void Storm::OnFrame()
{
    age_ += world.clock.Delta();
    if (age_ < next_)
        return;
    struck_ = age_;
    next_ = age_ + 7 + 6 * glm::fract(float(age_) * 1.618f);
    world.Get<audio::Mixer>().Play("Thunder");
}

void Storm::Flash(stage::Air& air) const
{
    const double since = age_ - struck_;
    const float light = since < .08 || (since > .16 && since < .5) ? float(std::max(0., 1 - since * 2)) : 0;
    for (vec3* part : { &air.top, &air.middle, &air.low, &air.shade, &air.light })
        *part += vec3(.34f, .38f, .46f) * light;
}

/// Draws the rain. The drops fall in fixed columns, so that they don't move with the hero.
void Storm::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const Ref<Character> hero = InGameCameraManager::IsValid() ? InGameCameraManager::I()->cameraTarget : nullptr;
    if (!hero)
        return;
    const vec3 middle = hero->transform->WorldPosition();
    const auto near = [](float column, float around) { return around + std::remainder(column - around, 2 * reach); };
    for (int i = 0; i < 170; ++i) {
        const float n = float(i), fallen = glm::fract(n * .618f + time * (1.5f + .3f * glm::fract(n * .37f)));
        const vec3 at(near(n * 7.31f, middle.x), high * (1 - fallen), near(n * 5.77f, middle.z));
        sparks.Streak(at, at + vec3(.10f, .62f, .03f), .015f, vec3(.34f, .41f, .50f));
        if (i % 3 == 0 && fallen > .86f) // a ring on the ground beside the drop, as if an earlier one had just hit it
            sparks.Ring({ at.x + .4f, .05f, at.z - .5f }, .05f + (fallen - .86f) * 1.3f, .03f, vec3(.5f, .6f, .7f) * (4 - 4 * fallen), 0);
    }
}

}

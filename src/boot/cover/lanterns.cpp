#include "boot/cover/lanterns.h"

#include <cmath>

DESCRIBE(Lanterns, count)

/// Draws each lantern at a place that follows from its number and the time. The factors only scatter the lanterns irregularly.
void Lanterns::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    for (int32_t i = 0; i < count; ++i) {
        const float n = static_cast<float>(i), rise = std::fmod(n * .618f + time * .012f, 1.f);
        const glm::vec3 at(
            std::fmod(n * 7.31f, 44.f) - 22 + std::sin(time * .2f + n) * .6f, .4f + rise * 13, -6 - std::fmod(n * 5.77f, 34.f));
        const float size = .24f + .08f * std::sin(n * 3);
        const float fade = std::min(1.f, std::min(rise * 6, (1 - rise) * 3));
        sparks.Glow(at, size * 2.6f, glm::vec3(.5f, .26f, .10f) * fade);
        sparks.Glow(at, size, glm::vec3(1, .82f, .5f) * fade);
    }
}

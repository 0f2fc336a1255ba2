#include "town/screens/towneffects.h"

#include <glm/gtc/constants.hpp>

#include <cmath>

using glm::vec3;

DESCRIBE(Blossom, count)
DESCRIBE(Gulls, count, radius)
DESCRIBE(Spray, size)
DESCRIBE(Beam, length, round)
DESCRIBE(Gateway, color, radius)
DESCRIBE(RunDust)
DESCRIBE(TargetArrow, Gone)

/// Draws the petals. Each one sinks, drifts to the side and turns, and then begins again at the top.
void Blossom::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    for (int32_t i = 0; i < count; ++i) {
        const float n = float(i), fall = std::fmod(n * .618f + time * .045f, 1.f);
        const vec3 from(std::fmod(n * 7.31f, 26.f) - 13, 5.4f, std::fmod(n * 5.77f, 18.f) - 11);
        const vec3 at = from + vec3(std::sin(fall * 8 + n) * .7f + fall * 1.8f, -5.35f * fall, std::cos(fall * 6 + n) * .4f);
        const float turn = time * 1.6f + n;
        sparks.Streak(at, at + vec3(std::cos(turn), .5f * std::sin(turn * 1.3f), .5f) * .085f, .045f, vec3(1, .66f, .74f), .9f);
    }
}

/// Draws the birds on their circles. Each wing consists of two streaks.
void Gulls::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    for (int32_t i = 0; i < count; ++i) {
        const float n = float(i), way = time * (.16f + .02f * std::fmod(n * 1.7f, 3.f)) + n * 1.9f,
                    out = radius * (.6f + .4f * std::sin(n * 2.3f));
        const vec3 at
            = transform->WorldPosition() + vec3(std::sin(way) * out, std::sin(time * .5f + n) * .5f + n * .35f, std::cos(way) * out * .6f);
        const vec3 side = glm::normalize(vec3(std::sin(way), 0, std::cos(way))) * .42f;
        // The bird beats its wings a few times, then glides for a while.
        const float beat = std::sin(time * .7f + n * 2) > 0 ? std::sin(time * 7 + n) * .22f : .08f;
        for (const float wing : { -1.f, 1.f }) {
            const vec3 elbow = at + side * wing * .55f + vec3(0, .12f + beat * .5f, 0);
            sparks.Streak(at, elbow, .07f, vec3(.98f, .95f, .96f), .95f);
            sparks.Streak(elbow, at + side * wing * 1.2f + vec3(0, beat, 0), .05f, vec3(.80f, .78f, .86f), .95f);
        }
    }
}

/// Draws seven jets with three drops each, and the rings where they meet the water.
void Spray::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const vec3 middle = transform->WorldPosition();
    for (int jet = 0; jet < 7; ++jet) {
        const float a = float(jet) * glm::two_pi<float>() / 7;
        const vec3 out(std::sin(a), 0, std::cos(a));
        const auto along
            = [&](float t) { return middle + (out * (.72f + .54f * t) + vec3(0, 1.80f + .12f * t - 1.34f * t * t, 0)) * size; };
        for (int drop = 0; drop < 3; ++drop) {
            const float t = std::fmod(time * 1.3f + float(drop) / 3 + float(jet) * .37f, 1.f);
            sparks.Streak(along(t), along(std::min(1.f, t + .12f)), .05f * size, vec3(.55f, .62f, .66f));
        }
        const float age = std::fmod(time * .9f + float(jet) * .29f, 1.f);
        sparks.Ring(middle + (out * 1.27f + vec3(0, .69f, 0)) * size, (.06f + .28f * age) * size, .03f,
            vec3(.75f, .9f, 1) * (1 - age) * .5f, /*cover=*/0);
    }
}

/// Draws the two turning beams of the lighthouse.
void Beam::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const vec3 lamp = transform->WorldPosition();
    const float way = time * glm::two_pi<float>() / round;
    for (const float side : { 0.f, glm::pi<float>() }) {
        const vec3 out(std::sin(way + side), -.02f, std::cos(way + side));
        sparks.Streak(lamp, lamp + out * length, 1.5f, vec3(.26f, .20f, .11f));
        // The light is brightest when it points towards the camera.
        const float towards = std::pow(std::max(0.f, out.z), 24.f);
        sparks.Glow(lamp, 2 + 5 * towards, vec3(.9f, .66f, .34f) * (.5f + towards));
    }
}

/// Draws the glowing rings and rising sparks of a place where the hero can leave the town.
void Gateway::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const vec3 middle = transform->WorldPosition() + vec3(0, .03f, 0);
    const vec3 light = color == "gold" ? vec3(1, .72f, .3f) : vec3(.4f, .72f, 1);
    sparks.Ring(middle, radius, .10f, light * (.8f + .2f * std::sin(time * 2)), /*cover=*/0);
    sparks.Ring(
        middle, radius * (.3f + .7f * std::fmod(time * .35f, 1.f)), .05f, light * .5f * (1 - std::fmod(time * .35f, 1.f)), /*cover=*/0);
    for (int i = 0; i < 16; ++i) {
        const float n = float(i), rise = std::fmod(n * .37f + time * .25f, 1.f), way = n * 2.4f + time * .4f;
        const vec3 at = middle + vec3(std::sin(way) * radius, rise * 2.2f, std::cos(way) * radius);
        sparks.Glow(at, .07f * (1 - rise) + .02f, light * (1 - rise));
    }
}

/// Draws the dust. Each puff stays where the foot touched the ground, while the character runs on.
void RunDust::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    const Ref<stage::Body> body = object->Find<stage::Body>();
    if (!body || body->clip != "run" || !body->mount.empty())
        return;
    constexpr float life = 0.36f, pace = 5;
    const vec3 back = transform->rotation * vec3(0, 0, -1), side(back.z, 0, -back.x);
    for (int32_t puff = 0; puff < 2; ++puff) {
        const float age = std::fmod(time + float(puff) * life / 2, life) / life;
        const vec3 at = transform->WorldPosition() + back * (0.1f + pace * life * age) + side * (puff ? 0.12f : -0.12f)
            + vec3(0, 0.06f + 0.16f * age, 0);
        sparks.Glow(at, 0.1f + 0.2f * age, vec3(.66f, .59f, .57f) * (1 - age), .5f * (1 - age));
    }
}

/// Draws two rings, of which the outer one shrinks and the inner one grows, while both fade.
void TargetArrow::Light(stage::Sparks& sparks, stage::Cast&, float time)
{
    if (begin_ < 0)
        begin_ = time;
    const float age = std::min(1.f, (time - begin_) / length), rest = 1 - age;
    const vec3 at = transform->WorldPosition();
    sparks.Ring(at, 0.5f - 0.3f * age, 0.05f, vec3(1, .84f, .42f) * rest, .5f * rest);
    sparks.Ring(at, 0.18f + 0.1f * age, 0.04f, vec3(1, .95f, .8f) * rest, .4f * rest);
}

#include "platform/stage/lights.h"

#include <glm/gtc/constants.hpp>

/// Lights that follow a shape: that of a figure, of a whirl, or of the object's own axes.
namespace light {

using namespace stage;
using glm::vec2, glm::vec3;

namespace {

constexpr float turn = glm::two_pi<float>();

vec3 Around(float angle, float radius, float y) { return { std::sin(angle) * radius, y, std::cos(angle) * radius }; }

}

/// Sparks on the whole surface of the figure that the effect is attached to, in whatever pose it is.
class DynamicParticleShapeSet : public Light {
public:
    void Show(const Spot& now) const override
    {
        const Ref<Body> body = now.Figure();
        if (!body)
            return;
        for (const vec3& place : now.cast.Surface(body->AsActor(), size_t(count), now.seed)) {
            const float beat = .5f + .5f * std::sin(now.seconds * speed * turn + now.Random() * turn);
            const vec3 risen(0, rise * glm::fract(now.Random() + now.seconds * speed), 0);
            now.sparks.Glow(place + risen, size * now.size, Color(now) * beat, Cover(now) * beat);
        }
    }

    int32_t count = 30;
    float size = 0.14f, speed = 1;
    float rise = 0; // how far the sparks rise from the figure
};

/// Small lights that whirl around an axis, faster near its middle.
class Vortex : public Light {
public:
    void Show(const Spot& now) const override
    {
        const vec3 axis = glm::normalize(direction),
                   side = glm::normalize(glm::cross(axis, std::abs(axis.y) < .9f ? vec3(0, 1, 0) : vec3(1, 0, 0)));
        const vec3 other = glm::cross(axis, side);
        for (int32_t i = 0; i < count; ++i) {
            const float first = now.Random() * turn, life = glm::fract(now.Random() + now.seconds * speed);
            const float far = radius.At(life), angle = first + whirl * turn * life / std::max(.2f, far);
            const vec3 place = at + axis * (height * life) + (side * std::cos(angle) + other * std::sin(angle)) * far;
            const float light = std::sin(life * glm::pi<float>());
            now.sparks.Glow(now.Place(place), size * now.size, Color(now) * light, Cover(now) * light);
        }
    }

    int32_t count = 20;
    vec3 direction { 0, 1, 0 };
    Run radius { 0.8f, 0.2f }; // distance from the axis during the life of a light
    float height = 1.4f, size = 0.09f, speed = 0.8f;
    float whirl = 0.6f; // how many turns a light makes in its life at a distance of 1 metre; nearer ones make more
};

/// Flat particles, such as leaves and ice, which keep the object's orientation instead of facing the camera.
class FixRotation : public Light {
public:
    void Show(const Spot& now) const override
    {
        const glm::mat3 axes = glm::mat3(now.pose) / std::max(now.size, .001f);
        for (int32_t i = 0; i < count; ++i) {
            const vec3 place = at + vec3(now.Random(), now.Random(), now.Random()) * radius.At(now.age);
            const vec3 spread = randomize * vec3(now.Random(), now.Random(), now.Random());
            const vec3 way = axes * (glm::quat(glm::radians(rotation + spread)) * vec3(0, 0, length * now.size / 2));
            now.sparks.Streak(now.Place(place) - way, now.Place(place) + way, width * now.size, Color(now), Cover(now));
        }
    }

    int32_t count = 8;
    vec3 rotation { 0 }, randomize { 0 }; // rotation in degrees, and how far that of each particle may differ from it
    Run radius { 0.5f };
    float length = 0.3f, width = 0.06f;
};

/// Water that shoots out of a place above the ground, turns with its source, and bursts into spray where it ends.
class Jet : public Light {
public:
    void Show(const Spot& now) const override
    {
        constexpr int strands = 9, steps = 7;
        const float way = glm::radians(glm::mix(from, to, now.age));
        const auto place = [&](float share, float aside, float up) {
            const float angle = way - glm::radians(bend) * share * share, far = glm::mix(start, reach, share);
            return now.Place(at + Around(angle, far, height * (1 - std::pow(share, 1.7f)) + up) + Around(angle + turn / 4, aside, 0));
        };
        for (int strand = 0; strand < strands; ++strand) {
            const float side = (float(strand) / (strands - 1) - .5f) * 2, beat = now.seconds * 9 + float(strand) * 1.9f;
            const vec3 color = glm::mix(Color(now), vec3(.94f, .98f, 1), strand % 3 == 0 ? .75f : .1f);
            const auto along = [&](int i) {
                const float share = float(i) / steps, wide = width * (.25f + .75f * share);
                return place(share, side * wide, .10f * std::sin(beat + share * 9) * (.3f + share));
            };
            for (int i = 0; i < steps; ++i) {
                const vec3 begin = along(i), end = along(i + 1), more = (end - begin) * .3f;
                now.sparks.Streak(begin - more, end + more, width * (.16f + .05f * float(i)) * now.size, color, Cover(now));
            }
        }
        for (int i = 0; i < 34; ++i) {
            const float life = glm::fract(now.Random() + now.seconds * 2.2f), out = now.Random() * 1.1f;
            const vec3 drop = place(1 + .10f * life, out * (.4f + life), 1.5f * life * (1.3f - life) * (1.2f + now.Random() * .6f));
            now.sparks.Glow(drop, (.13f + .22f * life) * now.size, vec3(.86f, .95f, 1) * (1 - life), .8f * (1 - life));
        }
    }

    float start = 1, reach = 8, height = 1.8f, width = 0.5f;
    float from = 0, to = 360, bend = 7; // degrees from ahead to the left, and by how many of them the far end lags behind
};

/// A pattern of short lines that moves over a round wall.
class UVAnimation : public Light {
public:
    void Show(const Spot& now) const override
    {
        const vec2 offset = uvOffsetSpeed * now.seconds;
        const int32_t columns = int32_t(uvDefaultTiling.x), rows = int32_t(uvDefaultTiling.y);
        for (int32_t row = 0; row < rows; ++row)
            for (int32_t column = 0; column < columns; ++column) {
                const float up = glm::fract((float(row) + .5f * float(column % 2)) / float(rows) + offset.y);
                const float angle = turn * (float(column) / float(columns) + offset.x),
                            r = radius.At(now.age) * std::sqrt(1 - bulge * up * up);
                const vec3 from = at + Around(angle, r, up * height), to = at + Around(angle + turn * .6f / float(columns), r, up * height);
                const float light = std::sin(up * glm::pi<float>());
                now.sparks.Streak(now.Place(from), now.Place(to), width * now.size, Color(now) * light, Cover(now) * light);
            }
    }

    vec2 uvDefaultTiling { 8, 5 }; // number of lines around the wall, and number of rows
    vec2 uvOffsetSpeed { 0.1f, 0.3f }; // turns around the wall, and heights of the wall, per second
    Run radius { 0.9f };
    float height = 1.6f, width = 0.05f;
    float bulge = 0.9f; // from 0 for a tube to 1 for a closed dome
};

}

DESCRIBE(light::DynamicParticleShapeSet, count, size, speed, rise)
DESCRIBE(light::Vortex, count, direction, radius, height, size, speed, whirl)
DESCRIBE(light::FixRotation, count, rotation, randomize, radius, length, width)
DESCRIBE(light::Jet, start, reach, height, width, from, to, bend)
DESCRIBE(light::UVAnimation, uvDefaultTiling, uvOffsetSpeed, radius, height, width, bulge)

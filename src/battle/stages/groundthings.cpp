#include "platform/stage/things.h"

#include "platform/describe.h"

#include <glm/gtc/constants.hpp>

// Things that lie on the ground of a stage, and the walls of round halls. Each `Build` adds shapes to the mesh `site.m`. There, `On` sets
// the pattern of the following shapes, and `Use` their colour, how much they shine and glow, and the width of their outline. `pools` are
// spots of light on the ground.

using glm::vec2, glm::vec3;

namespace thing {

/// The uneven outline of a round patch of ground. `out` is its usual radius along x; along z it is a little smaller.
struct Outline {
    vec3 At(float angle, float out) const
    {
        const float far = out * (1 + .16f * std::sin(angle * 2 + first) + .10f * std::sin(angle * 5 - first));
        return { std::sin(angle) * far, 0, std::cos(angle) * far * deep };
    }

    float first = 0, deep = .8f;
};

/// A patch of another kind of ground.
class Patch : public Standing {
public:
    void Build(Site& site) const override
    {
        const Outline outline { site.Random(0, glm::two_pi<float>()) };
        site.m.Place(Stand()).On(PatternOf(of)).Use(color, 0, 0, 0).Sheet(40, 4, /*closed=*/true, [&](float u, float v) {
            return Dot { outline.At(u * glm::two_pi<float>(), r * v) + vec3(0, v == 1 ? -.01f : .012f, 0) };
        });
    }

    bool IsFlat() const override { return true; }

    float r = 5;
    Paving of = Paving::Sand;
    Hue color = "#74685a";
};

/// Water that stands in a hollow and mirrors the sky.
class Pool : public Standing {
public:
    void Build(Site& site) const override
    {
        const Outline outline { site.Random(0, glm::two_pi<float>()), toes > 0 ? 1.35f : .8f };
        Spill(site, [&](float angle, float out) { return outline.At(angle, r * out); });
        for (int toe = 0; toe < toes; ++toe) {
            const float side = (float(toe) - float(toes - 1) / 2) / float(toes) * 1.7f;
            const vec3 middle(side * r, 0, -r * (1.75f - .3f * side * side));
            Spill(site, [&](float angle, float out) {
                return middle + vec3(std::sin(angle) * r * .2f * out, 0, std::cos(angle) * r * .28f * out);
            });
        }
    }

    bool IsFlat() const override { return true; }

    float r = 1.5f;
    int32_t toes = 0; // number of toes; with some, the pool is a footprint that points towards -z
    Hue color = "#54636c";

private:
    // Adds a surface of water within this outline, and wet ground around it.
    template <class Rim> void Spill(Site& site, const Rim& rim) const
    {
        site.m.Place(Stand()).On(plain).Use(color * .8f, 0, 0, 0).Sheet(30, 1, /*closed=*/true, [&](float u, float v) {
            return Dot { rim(u * glm::two_pi<float>(), 1.02f + .10f * v) + vec3(0, .012f * (1 - v), 0) };
        }); // wet ground around it
        site.m.On(pool).Use(color, 0, 0, 0).Sheet(30, 3, /*closed=*/true, [&](float u, float v) {
            return Dot { rim(u * glm::two_pi<float>(), 1.04f * v) + vec3(0, .016f, 0) };
        });
    }
};

/// Two rails on their sleepers.
class Rails : public Spanning {
public:
    void Build(Site& site) const override
    {
        const vec3 from(x, y, z), way = vec3(toX, y, toZ) - from, ahead = glm::normalize(way), side(ahead.z, 0, -ahead.x);
        const float length = glm::length(way);
        site.m.Place(glm::mat4(glm::vec4(side, 0), glm::vec4(0, 1, 0, 0), glm::vec4(ahead, 0), glm::vec4(from, 1)));
        const int count = int(length / .85f);
        for (int i = 0; i < count; ++i)
            site.m.On(planks)
                .Use(wood * site.Random(.84f, 1.1f), 0, 0, 0)
                .Box({ site.Random(-.04f, .04f), .02f, (float(i) + .5f) * length / float(count) }, { w / 2 + .35f, .035f, .13f });
        for (const float at : { -w / 2, w / 2 }) {
            site.m.On(plain).Use(color * .6f, 0, 0, 0).Box({ at, .05f, length / 2 }, { .085f, .03f, length / 2 });
            site.m.Use(color, .9f, 0, 0).Box({ at, .10f, length / 2 }, { .045f, .04f, length / 2 });
        }
    }

    bool IsFlat() const override { return true; }

    float w = 1.4f, y = 0;
    Hue color = "#a8a4ae", wood = "#5c4638";
};

enum class Litter : uint8_t { Shells, Stars, Pebbles, Leaves, Boards, Straw, Coal };

/// Many small things of one kind, which are scattered on the ground.
class Scatter : public Standing {
public:
    void Build(Site& site) const override
    {
        for (int i = 0; i < count; ++i) {
            const float way = site.Random(0, glm::two_pi<float>()), share = site.Random(0, 1),
                        out = std::sqrt(glm::mix(from * from, r * r, share)), turned = site.Random(0, glm::two_pi<float>());
            const float s = std::sin(turned), c = std::cos(turned), scale = size * site.Random(.7f, 1.3f);
            site.m.Place(glm::mat4(glm::vec4(c, 0, s, 0) * scale, glm::vec4(0, scale, 0, 0), glm::vec4(-s, 0, c, 0) * scale,
                glm::vec4(x + std::sin(way) * out, y, z + std::cos(way) * out, 1)));
            site.m.On(plain).Use((i % 3 ? color : other) * site.Random(.85f, 1.12f), 0, of == Litter::Coal && i % 3 == 0 ? .8f : 0, 0);
            Lay(site);
        }
    }

    bool IsFlat() const override { return true; }

    int32_t count = 40;
    float from = 0, r = 12;
    Litter of = Litter::Pebbles;
    Hue color = "#d8c8b0", other = "#c08a7a";

private:
    // Builds one of the things at the current place.
    void Lay(Site& site) const
    {
        switch (of) {
        case Litter::Shells: site.m.Ball({ 0, .02f, 0 }, { .13f, .06f, .10f }, 6); break;
        case Litter::Stars:
            for (int arm = 0; arm < 5; ++arm) {
                const float angle = float(arm) * glm::two_pi<float>() / 5;
                site.m.Tube(
                    { { { 0, .03f, 0 }, vec2(.06f, .035f) }, { { std::sin(angle) * .24f, .02f, std::cos(angle) * .24f }, vec2(.012f) } },
                    5);
            }
            break;
        case Litter::Leaves: site.m.Box({ 0, .012f, 0 }, { .10f, .008f, .06f }, .6f); break;
        case Litter::Boards: site.m.On(planks).Box({ 0, .025f, 0 }, { .75f, .025f, .11f }); break;
        case Litter::Straw: site.m.Box({ 0, .015f, 0 }, { .24f, .008f, .014f }); break;
        case Litter::Pebbles:
        case Litter::Coal: site.m.Hard().Ball({ 0, .03f, 0 }, { .12f, .08f, .10f }, 5); site.m.Hard(false);
        }
    }
};

/// The wall of a round hall, with arched windows through which light falls. It looks inwards.
class RoundWall : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(slabs);
        site.m.Use(color).Sheet(
            72, 6, true, [&](float u, float v) { return Dot { On(-u * turnOver, h * (1 - v) - depth * v, 0), 1.05f - .35f * v }; });
        for (const float high : { 0.f, .42f, .94f })
            site.m.On(plain).Use(color * 1.18f).Sheet(72, 3, /*closed=*/true, [&](float u, float v) {
                return Dot { On(-u * turnOver, h * high + .45f - .5f * v, v == 0 || v == 1 ? 0 : .3f) };
            });
        for (int i = 0; i < windows; ++i) {
            const float angle = (float(i) + .5f) * turnOver / float(windows), half = .9f / r;
            const auto arch = [&](float u, float v, float grown, float in) {
                const float a = (u - .5f) * 2, top = std::sqrt(std::max(0.f, 1 - a * a)) * .9f;
                return Dot { On(angle + a * (half + grown / r), glm::mix(h * .44f + 2.2f + top + grown, h * .44f + .9f - grown, v), in) };
            };
            site.m.Use(color * .62f).Sheet(8, 2, /*closed=*/false, [&](float u, float v) { return arch(1 - u, v, .25f, .06f); });
            site.m.Use(light, 0, 1, 0).Sheet(8, 2, /*closed=*/false, [&](float u, float v) { return arch(1 - u, v, 0, .10f); });
            site.scene.glows.push_back({ vec3(Stand() * glm::vec4(On(angle, h * .44f + 2, .5f), 1)), 3, light * .4f });
        }
        for (int i = 0; i < leaks; ++i) { // water runs down between the stones
            const float angle = (float(i) + site.Random(.1f, .9f)) * turnOver / float(leaks), from = h * site.Random(.35f, .9f),
                        wide = site.Random(.2f, .6f) / r;
            site.m.Use(water, .6f, .25f, 0).Sheet(2, 5, /*closed=*/false, [&](float u, float v) {
                return Dot { On(angle + (.5f - u) * wide * (1 + v), glm::mix(from, -depth, v), .12f + .25f * v), .8f + .3f * v };
            });
        }
    }

    std::optional<Block> Hides() const override { return std::nullopt; } // nobody looks at it from outside

    float r = 26, h = 9, depth = 2;
    int32_t windows = 14, leaks = 10;
    Hue color = "#6c7c84", light = "#d8f0e8", water = "#a8d8e0";

private:
    static constexpr float turnOver = glm::two_pi<float>();

    // A point of the wall at this angle and height, moved inwards by some metres.
    vec3 On(float angle, float up, float inwards) const { return { std::sin(angle) * (r - inwards), up, std::cos(angle) * (r - inwards) }; }
};

}

DESCRIBE(thing::Patch, r, of, color)
DESCRIBE(thing::Pool, r, toes, color)
DESCRIBE(thing::Rails, w, y, color, wood)
DESCRIBE(thing::Scatter, count, from, r, of, color, other)
DESCRIBE(thing::RoundWall, r, h, depth, windows, leaks, color, light, water)

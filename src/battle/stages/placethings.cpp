/*
 * Turns a few fields per type, such as a height, a count or a colour, into the shapes of one
 * landmark, with small random variations in size and tone. A `Build` first calls `Place`, so that
 * the points after it can be given relative to the thing's own foot, then sets pattern and colour
 * before the shapes they apply to. `Washing` spans two points and works in stage coordinates
 * instead. Some things also add a light or a pool, which have to match the glowing shape by
 * position, because nothing links them to the mesh.
 */
#include "platform/stage/things.h"

#include "platform/describe.h"

#include <glm/gtc/constants.hpp>

// Things that are typical of single places in the game. Each `Build` adds shapes to the mesh `site.m`. There, `On` sets the pattern of the
// following shapes, and `Use` their colour, how much they shine and glow, and the width of their outline. `pools` are spots of light on the
// ground.

using glm::vec2, glm::vec3;

namespace thing {

constexpr float turnOver = glm::two_pi<float>();

/// Crystals that grow out of the ground, and shine.
class Crystal : public Standing {
public:
    void Build(Site& site) const override
    {
        // `Hard` stays on for all shapes that follow, so it has to be switched off again at the
        // end.
        site.m.Place(Stand()).On(plain).Hard();
        for (int i = 0; i < count; ++i) {
            // The first crystal stands upright in the middle at full height. The others turn by
            // 2.4 radians each, about the golden angle, so that no two line up for any usual
            // `count`. With `h` 1.6 they are .56 to 1.2 high.
            const float way = float(i) * 2.4f, out = i == 0 ? 0 : site.Random(.2f, .55f), high = h * (i == 0 ? 1 : site.Random(.35f, .75f));
            // The foot lies .1 below the ground to hide its end, and the tip moves further out
            // than the foot, so the outer crystals lean away from the middle.
            const vec3 foot(std::sin(way) * out, -.1f, std::cos(way) * out),
                tip = foot + vec3(std::sin(way) * out * .9f, high, std::cos(way) * out * .9f);
            // The thickest place is 72% of the way up, and the foot has 80% of its width. A
            // crystal 1.6 high gets .258 there and about .206 at the foot.
            const float wide = high * .13f + .05f;
            site.m.Use(color * site.Random(.55f, .85f), .9f, .22f)
                .Tube({ { tip, vec2(.01f) }, { glm::mix(foot, tip, .72f), vec2(wide) }, { foot, vec2(wide * .8f) } }, 6);
        }
        site.m.Hard(false);
        site.Light(Stand(), { 0, h * .5f, .3f }, h * .6f, color * .30f);
        // A pool takes a finished position, so `Stand()` is applied here, while `Light` is given
        // the placement and a local point.
        site.scene.pools.push_back({ vec3(Stand() * glm::vec4(0, .03f, 0, 1)), 1.2f + h, color * .16f });
    }

    int32_t count = 6;
    float h = 1.6f;
    Hue color = "#8ff0e0";
};

/// Linen on a line between two houses.
class Washing : public Spanning {
public:
    void Build(Site& site) const override
    {
        const vec3 from(x, h, z), to(toX, h, toZ), way = to - from;
        // The line sags by a parabola that is 0 at both ends and .5 in the middle, whatever the
        // length.
        const auto line = [&](float v) { return from + way * v - vec3(0, 4 * v * (1 - v) * .5f, 0); };
        std::vector<stage::Ring> rings;
        for (int i = 0; i <= 10; ++i)
            rings.push_back({ line(float(i) / 10), vec2(.02f) });
        // The points are already in stage coordinates, hence the identity matrix.
        site.m.Place(glm::mat4(1)).On(plain).Use(vec3(.32f, .26f, .28f)).Tube(rings, 4);
        const Hue cloths[] { "#e8dcc8", "#b85a4a", "#d8e0e8", "#4a6a9c", "#e0b870" };
        const int count = int(glm::length(way) / 1.25f);
        for (int i = 0; i < count; ++i) {
            // Each cloth fills the part from .18 to .82 of its share of the line, which leaves a
            // gap to its neighbours.
            const float first = (float(i) + .18f) / float(count), last = (float(i) + .82f) / float(count), long_ = site.Random(.7f, 1.2f);
            site.m.Use(cloths[i % 5] * site.Random(.88f, 1.f)).Sheet(4, 4, /*closed=*/false, [&](float u, float v) {
                const vec3 across = glm::normalize(vec3(-way.z, 0, way.x));
                // The upper edge follows the sagging line exactly. The waves grow with `v`, up to
                // .10 at the lower edge, and `i` shifts them so that neighbours don't move alike.
                return Dot { line(glm::mix(first, last, u)) - vec3(0, v * long_, 0) + across * (.10f * std::sin(u * 6 + float(i)) * v),
                    1.05f - .15f * v };
            });
        }
    }

    float h = 3.4f;
};

/// A great balance with two pans, one of which lies deeper.
class Balance : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(vec3(.50f, .47f, .52f)).Box({ 0, .25f, 0 }, { .9f, .25f, .7f });
        site.m.On(plain).Use(vec3(.36f, .30f, .34f), .4f).Tube({ { { 0, 3.5f, 0 }, vec2(.09f) }, { { 0, .4f, 0 }, vec2(.2f) } }, 10);
        // With `tilt` .35 the ends of the beam are at 3.15 and 3.85. A negative value would lower
        // the right side, but the goods stay on the left.
        const vec3 left(-1.9f, 3.5f - tilt, 0), right(1.9f, 3.5f + tilt, 0);
        site.m.Use(color, .8f).Tube({ { left, vec2(.05f) }, { { 0, 3.5f, 0 }, vec2(.11f) }, { right, vec2(.05f) } }, 8);
        site.m.Ball({ 0, 3.6f, 0 }, vec3(.2f), 10);
        for (const vec3& end : { left, right }) {
            const vec3 pan = end - vec3(0, 1.9f, 0);
            site.m.Use(color, .8f)
                .Tube({ { pan + vec3(0, .04f, 0), vec2(.62f) }, { pan, vec2(.66f) }, { pan - vec3(0, .14f, 0), vec2(.3f) } }, 16);
            // Three strings, a third of a turn apart, end at .6, just within the rim of .62 and at
            // its height.
            for (int i = 0; i < 3; ++i) {
                const float angle = float(i) * turnOver / 3;
                site.m.Use(vec3(.30f, .27f, .34f))
                    .Tube({ { end, vec2(.018f) }, { pan + vec3(std::sin(angle) * .6f, .04f, std::cos(angle) * .6f), vec2(.018f) } }, 4);
            }
        }
        // Three lie side by side and two on top of them. Their places count from `left`, so they
        // follow the tilt: -1.72 is .18 above the pan, which hangs 1.9 below the beam.
        for (int i = 0; i < 5; ++i) // the goods on the left pan
            site.m.Use(vec3(.86f, .78f, .62f) * site.Random(.85f, 1.05f))
                .Ball(left + vec3(.24f * float(i % 3 - 1), -1.72f + .2f * float(i / 3), .12f * float(i % 2)), vec3(.2f, .15f, .17f), 8);
    }

    float tilt = .35f;
    Hue color = "#c89a48";
};

/// An iron rod that catches lightning, with a coil that still glows.
class Rod : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(iron).Use(vec3(.34f, .34f, .40f), .4f).Box({ 0, .3f, 0 }, { .6f, .3f, .6f }, .8f);
        // The lower rings have fixed heights, so `h` has to stay above 1. The foot at .5 is sunk
        // into the block, whose top is at .6.
        site.m.On(plain)
            .Use(vec3(.40f, .40f, .48f), .8f)
            .Tube({ { { 0, h, 0 }, vec2(.02f) }, { { 0, 1, 0 }, vec2(.09f) }, { { 0, .5f, 0 }, vec2(.14f) } }, 8);
        // Even rings glow, odd ones are plain copper. They are .1 high with gaps of .1 and narrow
        // upwards, from .76 up to 1.66, independent of `h`.
        for (int i = 0; i < 5; ++i)
            site.m.Use(i % 2 ? vec3(.72f, .46f, .28f) : color * .8f, .6f, i % 2 ? 0 : .8f)
                .Tube({ { { 0, .86f + .2f * float(i), 0 }, vec2(.27f - .03f * float(i)) },
                          { { 0, .76f + .2f * float(i), 0 }, vec2(.28f - .03f * float(i)) } },
                    12);
        site.m.Use(color, 0, 1).Ball({ 0, h * .72f, 0 }, vec3(.16f), 9);
        site.Light(Stand(), { 0, h * .72f, 0 }, 1.7f, color * .5f);
        site.scene.pools.push_back({ vec3(Stand() * glm::vec4(0, .03f, 0, 1)), 3.2f, color * .20f });
    }

    float h = 4.6f;
    Hue color = "#9ac4ff";
};

/// A round plate with copper coils and a glowing ring, which lightning will strike.
class Coil : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(vec3(.22f, .23f, .30f), .5f).Ball({ 0, 0, 0 }, { r, .05f, r }, 20);
        // The coils lie at .28, .54 and .80 of `r`, and only the middle one glows.
        for (int i = 1; i <= 3; ++i) {
            std::vector<stage::Ring> rings;
            // The last point, at a full turn, falls on the first one and closes the circle.
            for (int k = 0; k <= 24; ++k) {
                const float angle = float(k) / 24 * turnOver, far = r * (.26f * float(i) + .02f);
                rings.push_back({ { std::sin(angle) * far, .07f, std::cos(angle) * far }, vec2(.05f) });
            }
            site.m.Use(i == 2 ? color * .6f : vec3(.68f, .42f, .26f), .7f, i == 2 ? .7f : 0).Tube(rings, 5);
        }
        site.m.Use(color, 0, .8f).Ball({ 0, .1f, 0 }, vec3(.13f), 8);
        site.Light(Stand(), { 0, .3f, 0 }, r * .6f, color * .25f);
    }

    float r = 1.4f;
    Hue color = "#7ab0ff";
};

/// Broad steps that lead up towards -z.
class Stairs : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand());
        // Step `i` reaches from `rise * i` to `rise * (i + 1)`, and its front edge is at z = -.6 *
        // i. Each box is 6 deep and runs on beneath the next ones. Every step is .12 narrower on
        // each side, so many steps need a large `w`.
        for (int i = 0; i < steps; ++i)
            site.m.On(slabs)
                .Use(color * (.92f + .03f * float(i)), 0, 0, 0)
                .Box({ 0, rise * (float(i) + .5f), -.6f * float(i) - 3 }, { w / 2 - .12f * float(i), rise / 2, 3 });
        site.m.On(stones).Use(color * .85f);
        // The side walls touch the lowest step. They run from .6 in front of it to 2.6 behind the
        // front edge that one more step would have, and rise to .95 of the full height, with their
        // base sunk below the ground.
        for (const float side : { -1.f, 1.f })
            site.m.Box({ side * (w / 2 + .4f), rise * float(steps) * .35f, -.3f * float(steps) - 1 },
                { .4f, rise * float(steps) * .6f, 1.6f + .3f * float(steps) });
    }

    std::optional<Block> Hides() const override { return std::nullopt; }

    int32_t steps = 8;
    float w = 9, rise = .24f;
    Hue color = "#8a98a0";
};

/// The high seat of a king, in front of a wheel of spears.
class Throne : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(color);
        site.m.Box({ 0, .5f, .2f }, { 1.1f, .5f, .9f });
        site.m.Box({ 0, 2.2f, -.6f }, { 1.1f, 2.2f, .25f }, .8f);
        for (const float side : { -1.f, 1.f })
            site.m.Box({ side * 1.05f, 1.2f, .2f }, { .2f, .3f, .8f });
        site.m.On(plain).Use(gold, .8f, .1f);
        // The spears fan out from -1.36 to 1.36 radians around a point 2.6 high, with the fifth
        // upright. They stand inside the depth of the backrest, so only what passes its edges
        // shows: the upright one ends at 5.7, the backrest at 4.4.
        for (int i = 0; i < 9; ++i) {
            const float angle = (float(i) - 4) * .34f;
            site.m.Tube({ { { std::sin(angle) * 3.1f, 2.6f + std::cos(angle) * 3.1f, -.8f }, vec2(.02f) },
                            { { std::sin(angle) * .6f, 2.6f + std::cos(angle) * .6f, -.8f }, vec2(.09f) } },
                6);
        }
        site.m.Ball({ 0, 3.4f, -.3f }, { .34f, .34f, .1f }, 12);
    }

    // These numbers are independent of the shapes above and have to be adapted by hand. The outer
    // spears reach about 3 to each side, beyond this block.
    std::optional<Block> Hides() const override { return Upright({ 2.4f, 4, 2 }); }

    Hue color = "#5c7078", gold = "#d8b868";
};

/// A cocoon of silk that is about to open, with its light inside.
class Cocoon : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(color, .3f, .28f);
        site.m.Tube({ { { .1f, 1.7f, 0 }, vec2(.08f) }, { { .06f, 1.3f, 0 }, vec2(.34f) }, { { 0, .8f, 0 }, vec2(.5f), 0, 1.08f },
                        { { 0, .25f, 0 }, vec2(.36f) }, { { 0, 0, 0 }, vec2(.18f) } },
            12);
        // Threads run from within the silk to the ground, at five even angles.
        for (int i = 0; i < 5; ++i) {
            const float angle = float(i) * turnOver / 5 + .4f;
            site.m.Use(color * 1.05f, .2f)
                .Tube({ { { .06f, site.Random(.9f, 1.5f), 0 }, vec2(.025f) },
                          { { std::sin(angle) * 1.1f, 0, std::cos(angle) * 1.1f }, vec2(.014f) } },
                    4);
        }
        // The light sits at the front, towards +z. It reaches z = .52 where the silk has a radius
        // of .5, so it just breaks through; a thicker cocoon would swallow it.
        site.m.Use(glow, 0, 1, 0).Ball({ 0, .8f, .42f }, { .1f, .34f, .1f }, 8);
        site.Light(Stand(), { 0, .8f, .5f }, 1.2f, glow * .45f);
        site.scene.pools.push_back({ vec3(Stand() * glm::vec4(0, .03f, .4f, 1)), 2.2f, glow * .2f });
    }

    Hue color = "#d8ccb0", glow = "#ffc46a";
};

/// The ruins of an arcade, along x.
class Arches : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand());
        // There is one pillar more than arches, so the last round stops after its pillar. With the
        // defaults the pillars stand at -6.8, -3.4, 0, 3.4 and 6.8.
        for (int i = 0; i <= count; ++i) {
            const float at = (float(i) - float(count) / 2) * span;
            site.m.On(stones).Use(color).Box({ at, h * .3f, 0 }, { .34f, h * .3f, .4f });
            site.m.On(plain).Use(color * 1.12f).Box({ at, h * .6f, 0 }, { .46f, .1f, .5f });
            if (i == count)
                break;
            std::vector<stage::Ring> rings;
            // A fallen arch keeps only its first 72 of 180 degrees, a stump on the left pillar.
            // With `broken` outside 0 to 2, all arches stand.
            const int last = i % 3 == broken ? 4 : 10;
            for (int k = 0; k <= last; ++k) {
                const float angle = float(k) / 10 * glm::pi<float>();
                // Half an ellipse from this pillar to the next: it starts on the pillars at .6 of
                // `h` and peaks at `h`.
                rings.push_back({ { at + span / 2 - std::cos(angle) * span / 2, h * .6f + std::sin(angle) * h * .4f, 0 }, vec2(.3f) });
            }
            site.m.On(stones).Use(color * .95f).Tube(rings, 6);
        }
    }

    int32_t count = 4, broken = 1; // in each group of three arches, the index of the fallen one
    float span = 3.4f, h = 4;
    Hue color = "#7c8c94";
};

/// A kite of iron that hangs on a chain in the wind.
class Kite : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(vec3(.30f, .28f, .34f), .5f);
        const vec3 up(.8f, h, -.6f);
        // The middle of the chain is pulled .3 below the straight line, so that it sags.
        site.m.Tube({ { up, vec2(.02f) }, { up * .5f - vec3(0, .3f, 0), vec2(.025f) }, { { 0, 0, 0 }, vec2(.04f) } }, 5);
        site.m.Box({ 0, .12f, 0 }, { .3f, .12f, .3f });
        site.m.Use(color, .6f).Sheet(2, 2, /*closed=*/false, [&](float u, float v) {
            // The width shrinks to nothing at the top and bottom rows, which makes the sheet a
            // diamond, 2 high and 1.6 wide.
            const float wide = v < .1f || v > .9f ? 0 : .8f;
            return Dot { up + vec3((u - .5f) * 2 * wide, .9f - v * 2, .15f * std::abs(u - .5f)), .85f + .3f * u };
        });
    }

    float h = 3;
    Hue color = "#a04a3a";
};

}

// Each list names the fields that its type declares itself, so a new or renamed field has to be
// changed here too.
DESCRIBE(thing::Crystal, count, h, color)
DESCRIBE(thing::Washing, h)
DESCRIBE(thing::Balance, tilt, color)
DESCRIBE(thing::Rod, h, color)
DESCRIBE(thing::Coil, r, color)
DESCRIBE(thing::Stairs, steps, w, rise, color)
DESCRIBE(thing::Throne, color, gold)
DESCRIBE(thing::Cocoon, color, glow)
DESCRIBE(thing::Arches, count, broken, span, h, color)
DESCRIBE(thing::Kite, h, color)

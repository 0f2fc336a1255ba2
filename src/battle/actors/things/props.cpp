/*
 * Builds the meshes of scenery, one class for each kind of thing. Each `Build` places the mesh at
 * `Stand()` before it adds a shape, so the coordinates that follow are relative to the thing, with
 * the ground at y = 0. Settings made on `site.m` hold for the shapes that come after them, so the
 * order of the calls decides how each part looks. Neighbouring parts often overlap a little, which
 * hides the joints. Some things also shed light, which is added through `site.Light`, apart from
 * the mesh.
 */
#include "platform/stage/things.h"

#include "platform/describe.h"

#include <glm/gtc/constants.hpp>

// The looks of traps, pickups and breakable things, built from simple shapes. Each `Build` adds shapes to the mesh `site.m`. There, `On`
// sets the pattern of the following shapes, and `Use` their colour, how much they shine and glow, and the width of their outline.

using glm::vec3;

namespace thing {

/// Iron spikes in a plate on the ground.
class Spikes : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).Use(vec3(.30f, .27f, .32f), .3f);
        site.m.Tube({ { { 0, .07f, 0 }, vec2(r) }, { { 0, 0, 0 }, vec2(r + .08f) } }, 18);
        site.m.Fan(Circle(r, .07f), { 0, .075f, 0 }, vec3(.24f, .21f, .26f));
        for (int i = 0; i < 13; ++i) {
            // Spreads the spikes in a spiral. A turn of 2.4 radians, close to the golden angle,
            // keeps them from lining up, and the square root gives each about the same area. For r
            // = 1, spike 0 stands in the middle and spike 12 at .82 * sqrt(12 / 13) = .79, inside
            // the rim.
            const float turn = float(i) * 2.4f, out = r * .82f * std::sqrt(float(i) / 13);
            const vec3 at { out * std::cos(turn), .07f, out * std::sin(turn) };
            site.m.Hard().Use(vec3(.78f, .78f, .86f), .8f);
            site.m.Tube({ { at + vec3(0, .46f, 0), vec2(.005f) }, { at, vec2(.085f) } }, 6);
        }
        // Ends the mode set for the spikes, so that shapes added to this mesh later don't take it
        // over.
        site.m.Hard(false);
    }

    float r = 1;

private:
    using vec2 = glm::vec2;

    static std::vector<vec3> Circle(float radius, float y)
    {
        std::vector<vec3> rim;
        for (int i = 0; i < 18; ++i)
            rim.emplace_back(radius * std::cos(float(i) * glm::radians(20.f)), y, radius * std::sin(float(i) * glm::radians(20.f)));
        return rim;
    }
};

/// An iron grate in the floor, which glows faintly.
class Grate : public Standing {
public:
    void Build(Site& site) const override
    {
        // The glowing bed is only .02 high, while the bars reach .08, so it shows between them.
        site.m.Place(Stand()).Use(vec3(.9f, .34f, .12f), 0, .35f).Ball({ 0, 0, 0 }, { r * .92f, .02f, r * .92f });
        site.m.Use(vec3(.20f, .18f, .23f), .5f);
        for (int i = -4; i <= 4; ++i) {
            // Cuts each bar to the chord of the circle. Dividing by 4.6 instead of 4 keeps the
            // outer bars from shrinking to nothing: for r = 1.4, bar 4 lies at 1.22 and reaches
            // .69 to each side.
            const float at = r * float(i) / 4.6f, half = std::sqrt(r * r - at * at);
            site.m.Box({ at, .04f, 0 }, { .05f, .04f, half });
        }
        site.m.Box({ 0, .06f, 0 }, { r, .03f, .06f });
    }

    float r = 1.4f;
};

/// A puddle of any liquid on the floor.
class Puddle : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand());
        // The darker disc is lower and reaches further out, so it shows as a border around the
        // brighter one.
        Spill(site, 1, .014f, .5f, .5f); // the wet rim
        Spill(site, .94f, .03f, .72f, 1);
        for (const float side : { -1.f, 1.f }) // two highlights, as on a wet surface
            site.m.Use(glm::mix(vec3(color), vec3(1), .35f), .9f, 0, 0)
                .Ball({ side * r * .42f, .03f, side * r * .3f }, { r * .26f, .008f, r * .05f }, 16);
    }

    float r = 1.8f;
    stage::Hue color = "#d89a52";

private:
    /// Adds an irregular disc whose brightness changes from `middle` to `rim`.
    void Spill(Site& site, float size, float height, float rim, float middle) const
    {
        site.m.Use(color, .7f, 0, 0).Sheet(40, 4, /*closed=*/true, [&](float u, float v) {
            // The sines repeat 2 and 5 times per turn, both whole numbers, so the outline meets
            // itself where `u` goes from 1 back to 0. They change the radius by at most .23 of
            // itself: for r = 1.8 and size 1 it stays below 2.22.
            const float angle = u * glm::two_pi<float>(),
                        far = r * size * v * (1 + .14f * std::sin(angle * 2 + 1) + .09f * std::sin(angle * 5));
            // The surface is highest in the middle and sinks to the ground at the rim. The factor
            // .85 makes the puddle narrower along z.
            return stage::Dot { { std::sin(angle) * far, height * (1 - v * v * v), std::cos(angle) * far * .85f },
                glm::mix(middle, rim, v * v) };
        });
    }
};

/// A flask of lamp oil.
class Flask : public Standing {
public:
    void Build(Site& site) const override
    {
        using glm::vec2;
        site.m.Place(Stand()).Use(vec3(.35f, .62f, .95f), .4f, .5f).Ball({ 0, .24f, 0 }, { .22f, .2f, .22f });
        site.m.Tube({ { { 0, .62f, 0 }, vec2(.06f) }, { { 0, .4f, 0 }, vec2(.07f) } }, 10);
        site.m.Use(vec3(.6f, .42f, .28f)).Ball({ 0, .66f, 0 }, { .07f, .05f, .07f });
    }
};

/// A stone head that spits fire towards +z.
class Gargoyle : public Standing {
public:
    void Build(Site& site) const override
    {
        const vec3 stone(.42f, .40f, .48f);
        site.m.Place(Stand()).Use(stone, .1f).Box({ 0, .35f, 0 }, { .38f, .35f, .38f }, .8f);
        site.m.Ball({ 0, .98f, .04f }, { .36f, .34f, .36f });
        site.m.Use(stone * .8f).Ball({ 0, .86f, .34f }, { .2f, .13f, .16f });
        site.m.Use(vec3(1, .45f, .15f), 0, 1).Ball({ 0, .85f, .44f }, { .11f, .06f, .08f });
        for (const float side : { -1.f, 1.f }) {
            site.m.Use(vec3(1, .6f, .2f), 0, 1).Ball({ .14f * side, 1.05f, .33f }, { .05f, .05f, .04f });
            site.m.Use(stone * .7f)
                .Tube({ { { .34f * side, 1.5f, -.05f }, glm::vec2(.01f) }, { { .2f * side, 1.2f, 0 }, glm::vec2(.1f) } }, 6);
        }
        // The light isn't part of the mesh and therefore gets the thing's place separately. It
        // sits at the mouth.
        site.Light(Stand(), { 0, .9f, .5f }, .5f, { 1, .5f, .2f });
    }
};

/// Boards between two posts, along x.
class Gate : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(planks).Use(vec3(.55f, .38f, .27f));
        for (const float high : { .45f, 1.05f, 1.65f })
            site.m.Box({ 0, high, 0 }, { w / 2, .17f, .07f });
        site.m.On(plain).Use(vec3(.38f, .27f, .22f));
        // The posts are centred on the ends of the boards, so the gate is w + .28 wide in all, or
        // 4.28 by default.
        for (const float side : { -1.f, 1.f })
            site.m.Box({ side * w / 2, 1.05f, 0 }, { .14f, 1.05f, .14f });
        site.m.Use(vec3(.3f, .3f, .36f), .6f).Box({ 0, 1.05f, .1f }, { .16f, .2f, .05f });
    }

    float w = 4;
};

/// One barrel.
class Barrel : public Standing {
public:
    void Build(Site& site) const override
    {
        using glm::vec2;
        site.m.Place(Stand()).On(planks).Use(vec3(.66f, .42f, .28f));
        site.m.Tube({ { { 0, .9f, 0 }, vec2(.3f) }, { { 0, .45f, 0 }, vec2(.39f) }, { { 0, 0, 0 }, vec2(.3f), 0, .8f } }, 14);
        site.m.On(plain).Use(vec3(.48f, .32f, .22f)).Ball({ 0, .88f, 0 }, { .29f, .03f, .29f });
        site.m.Use(vec3(.33f, .30f, .38f), .5f);
        // On a straight line between the barrel's rings, its radius is about .344 at both heights,
        // so hoops of .372 stand out from it.
        for (const float y : { .68f, .22f })
            site.m.Tube({ { { 0, y + .04f, 0 }, vec2(.372f) }, { { 0, y - .04f, 0 }, vec2(.372f) } }, 14);
    }
};

/// A bowl of hot soup that somebody has dropped.
class SoupBowl : public Standing {
public:
    void Build(Site& site) const override
    {
        using glm::vec2;
        site.m.Place(Stand()).Use(vec3(.93f, .90f, .86f), .3f);
        site.m.Tube({ { { 0, .26f, 0 }, vec2(.3f) }, { { 0, .12f, 0 }, vec2(.24f) }, { { 0, 0, 0 }, vec2(.12f) } }, 16);
        site.m.Use(vec3(.85f, .3f, .3f)).Tube({ { { 0, .27f, 0 }, vec2(.31f) }, { { 0, .22f, 0 }, vec2(.3f) } }, 16);
        site.m.Use(vec3(1, .62f, .25f), .2f, .6f).Ball({ 0, .27f, 0 }, { .26f, .03f, .26f });
        site.m.Use(vec3(.5f, .8f, .4f)).Ball({ .08f, .3f, .05f }, { .06f, .03f, .04f });
        site.m.Ball({ -.1f, .3f, -.04f }, { .05f, .03f, .06f });
    }
};

/// A paper lantern that still burns.
class RedLantern : public Standing {
public:
    void Build(Site& site) const override
    {
        using glm::vec2;
        site.m.Place(Stand()).Use(vec3(1, .32f, .22f), 0, .8f).Ball({ 0, .3f, 0 }, { .25f, .24f, .25f });
        site.m.Use(vec3(.85f, .62f, .25f), .6f);
        site.m.Tube({ { { 0, .58f, 0 }, vec2(.1f) }, { { 0, .5f, 0 }, vec2(.13f) } }, 10);
        site.m.Tube({ { { 0, .1f, 0 }, vec2(.13f) }, { { 0, .02f, 0 }, vec2(.1f) } }, 10);
    }
};

/// A few gold coins.
class Coins : public Standing {
public:
    void Build(Site& site) const override
    {
        using glm::vec2;
        site.m.Place(Stand()).Use(vec3(1, .8f, .3f), .9f, .25f);
        const auto coin = [&](vec3 at) {
            site.m.Tube({ { at + vec3(0, .05f, 0), vec2(.13f) }, { at, vec2(.13f) } }, 12);
            site.m.Ball(at + vec3(0, .05f, 0), { .13f, .012f, .13f });
        };
        for (const vec3 at : { vec3(0, 0, 0), vec3(.02f, .055f, .01f), vec3(-.01f, .11f, 0), vec3(.22f, 0, .08f), vec3(-.12f, 0, .2f) })
            coin(at);
    }
};

/// Three steamed buns on a plate.
class Buns : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).Use(vec3(.35f, .55f, .75f), .4f);
        site.m.Tube({ { { 0, .06f, 0 }, glm::vec2(.44f) }, { { 0, 0, 0 }, glm::vec2(.25f) } }, 18);
        site.m.Use(vec3(1, .96f, .88f));
        // Three buns form a triangle on the plate. The fourth is centred at .36, low enough to
        // sink between them.
        for (const vec3 at : { vec3(-.15f, .17f, .09f), vec3(.15f, .17f, .09f), vec3(0, .17f, -.16f), vec3(0, .36f, 0) })
            site.m.Ball(at, { .17f, .13f, .17f });
        site.m.Use(vec3(.95f, .35f, .35f)).Ball({ 0, .48f, 0 }, { .04f, .02f, .04f });
    }
};

/// Glowing coals on the ground.
class Coals : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).Use(vec3(.16f, .12f, .15f)).Ball({ 0, 0, 0 }, { r, .05f, r });
        for (int i = 0; i < 34; ++i) {
            // The same spiral as for the spikes, so the coals cover the bed evenly. Only their
            // size is random.
            const float turn = float(i) * 2.4f, out = r * .9f * std::sqrt(float(i) / 34), size = site.Random(.07f, .17f);
            const vec3 at { out * std::cos(turn), .05f, out * std::sin(turn) };
            // Every third coal is dark, 12 of the 34. The others glow in one of two shades,
            // depending on whether `i` is odd.
            if (i % 3 == 0)
                site.m.Use(vec3(.22f, .17f, .2f));
            else
                site.m.Use(vec3(1, .36f + .2f * float(i % 2), .1f), 0, .9f);
            site.m.Ball(at, { size, size * .6f, size });
        }
        site.Light(Stand(), { 0, .3f, 0 }, r * .8f, { 1, .45f, .15f });
    }

    float r = 1.4f;
};

/// A ring of small lanterns around a bright spot.
class LightRing : public Standing {
public:
    void Build(Site& site) const override
    {
        // A disc whose brightness falls from `first` to `last` towards its outer edge.
        const auto disc = [&](float from, float to, float y, float first, float last) {
            site.m.Sheet(32, 5, /*closed=*/true, [&](float u, float v) {
                // `from` and `to` are shares of r. Starting at 0 gives a full disc, starting
                // further out a ring.
                const float angle = u * glm::two_pi<float>(), out = r * glm::mix(from, to, v);
                // The square root makes the brightness change fastest near the inner edge: between
                // 1 and .3, it is already down to .65 after a quarter of the way.
                return stage::Dot { { std::sin(angle) * out, y, std::cos(angle) * out }, glm::mix(first, last, std::sqrt(v)) };
            });
        };
        site.m.Place(Stand()).Use(vec3(.42f, .66f, .90f), .2f, .3f, 0);
        disc(0, .84f, .035f, 1, .3f);
        site.m.Use(vec3(.62f, .85f, 1), 0, .8f, 0);
        // Both rings lie .01 above the base disc, so that they aren't hidden in it.
        disc(.80f, .84f, .045f, 1, 1);
        disc(.42f, .445f, .045f, .8f, .8f);
        // Steps of .785, about an eighth of a full turn, put the lanterns around the circle of
        // radius r, outside the discs, which end at .84 r.
        for (int i = 0; i < 8; ++i) {
            const vec3 at { r * std::cos(float(i) * .785f), 0, r * std::sin(float(i) * .785f) };
            site.m.Use(vec3(.4f, .35f, .4f), .3f).Box(at + vec3(0, .05f, 0), { .08f, .05f, .08f });
            site.m.Use(vec3(.6f, .85f, 1), 0, 1).Ball(at + vec3(0, .2f, 0), { .08f, .11f, .08f });
        }
        site.Light(Stand(), { 0, .4f, 0 }, r * .8f, { .5f, .75f, 1 });
    }

    float r = 1.3f;
};

}

// The names after a class are its adjustable fields. Classes listed without one have no size or
// colour to set.
DESCRIBE(thing::Buns)
DESCRIBE(thing::Coals, r)
DESCRIBE(thing::LightRing, r)
DESCRIBE(thing::SoupBowl)
DESCRIBE(thing::RedLantern)
DESCRIBE(thing::Coins)
DESCRIBE(thing::Spikes, r)
DESCRIBE(thing::Gargoyle)
DESCRIBE(thing::Grate, r)
DESCRIBE(thing::Flask)
DESCRIBE(thing::Puddle, r, color)
DESCRIBE(thing::Gate, w)
DESCRIBE(thing::Barrel)

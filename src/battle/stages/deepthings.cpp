#include "platform/stage/things.h"

#include "platform/describe.h"

#include <glm/gtc/constants.hpp>

// Things in stages on the bottom of the sea, at the coast and on ships. Each `Build` adds shapes to the mesh `site.m`. There, `On` sets the
// pattern of the following shapes, and `Use` their colour, how much they shine and glow, and the width of their outline. `pools` are spots
// of light on the ground.

using glm::vec2, glm::vec3;

namespace thing {

/// A paved way, which lies straight along z.
class Causeway : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(slabs).Use(color, 0, 0, 0).Box({ 0, -.3f, 0 }, { w / 2, .3f, d / 2 });
        site.m.On(stones).Use(color * vec3(.78f, .76f, .84f));
        for (const float side : { -1.f, 1.f })
            site.m.Box({ side * (w / 2 + .2f), -.2f, 0 }, { .3f, .42f, d / 2 });
    }

    bool IsFlat() const override { return true; }

    float w = 12, d = 40;
    Hue color = "#8a8c94";
};

/// Two ribs of a whale, which nearly meet above the way.
class Ribs : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(color, .15f);
        for (const float side : { -1.f, 1.f }) {
            std::vector<stage::Ring> bone;
            for (int i = 8; i >= 0; --i) {
                const float up = float(i) / 8, out = std::cos(up * 1.35f) * w / 2;
                bone.push_back({ { side * out, h * std::sin(up * 1.45f), 0 }, vec2(glm::mix(.34f, .1f, up)) });
            }
            site.m.Tube(bone, 9);
        }
    }

    float w = 13, h = 5.5f;
    Hue color = "#e4dcc8";
};

/// A coral with seven branches, each of which forks.
class Coral : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(color, .1f, .08f);
        for (int i = 0; i < 7; ++i) {
            const float way = float(i) * 2.4f, lean = .25f + .09f * float(i % 4), high = h * site.Random(.6f, 1.f);
            const vec3 foot(std::sin(way) * .12f, 0, std::cos(way) * .12f), fork(std::sin(way) * lean, high * .55f, std::cos(way) * lean);
            site.m.Tube({ { fork, vec2(.10f) }, { foot, vec2(.17f) } }, 7);
            for (const float turn : { -.7f, .6f }) {
                const vec3 tip = fork + vec3(std::sin(way + turn) * .42f, high * .42f, std::cos(way + turn) * .42f);
                site.m.Tube({ { tip, vec2(.05f) }, { fork, vec2(.09f) } }, 6);
                site.m.Ball(tip, vec3(.085f), 6);
            }
        }
    }

    float h = 1.4f;
    Hue color = "#d8607a";
};

/// Long leaves that still stand as if there were water.
class Kelp : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain);
        for (int i = 0; i < 6; ++i) {
            const float way = site.Random(0, glm::two_pi<float>()), high = h * site.Random(.6f, 1.f), bow = site.Random(.2f, .5f);
            const vec3 foot(site.Random(-.35f, .35f), 0, site.Random(-.35f, .35f)), out(std::sin(way), 0, std::cos(way));
            site.m.Use(leaf * site.Random(.8f, 1.15f)).Sheet(2, 7, /*closed=*/false, [&](float u, float v) {
                const float up = 1 - v, wave = std::sin(up * 5 + way) * .12f;
                const vec3 across(out.z, 0, -out.x);
                return Dot { foot + out * (bow * up * up) + across * (wave + (u - .5f) * .3f * (1 - up * .8f)) + vec3(0, high * up, 0),
                    .75f + .4f * up };
            });
        }
    }

    float h = 2.4f;
    Hue leaf = "#4f7a48";
};

/// An anchor that leans in the sand.
class Anchor : public Standing {
public:
    void Build(Site& site) const override
    {
        const glm::mat4 lean(1, 0, 0, 0, .28f, .95f, .1f, 0, 0, -.1f, 1, 0, 0, 0, 0, 1);
        site.m.Place(Stand() * lean).On(plain).Use(color, .35f);
        site.m.Tube({ { { 0, 3.1f, 0 }, vec2(.11f) }, { { 0, .1f, 0 }, vec2(.17f) } }, 8);
        site.m.Box({ 0, 2.6f, 0 }, { .85f, .09f, .09f });
        for (const float side : { -1.f, 1.f }) {
            site.m.Tube(
                { { { side * 1.25f, 1.05f, 0 }, vec2(.07f) }, { { side * .95f, .45f, 0 }, vec2(.13f) }, { { 0, .1f, 0 }, vec2(.18f) } }, 8);
            site.m.Ball({ side * 1.22f, 1.05f, 0 }, { .2f, .26f, .1f }, 7);
        }
        for (int i = 0; i < 10; ++i) {
            const float way = float(i) * glm::two_pi<float>() / 10;
            site.m.Ball({ .24f * std::sin(way), 3.3f + .24f * std::cos(way), 0 }, vec3(.075f), 6);
        }
    }

    Hue color = "#7a5a4c";
};

/// A great ship, whose bow looks towards +z. It floats, or lies on its side where `lean` says so.
class Ship : public Standing {
public:
    void Build(Site& site) const override
    {
        const float angle = glm::radians(lean);
        const glm::mat4 roll(std::cos(angle), std::sin(angle), 0, 0, -std::sin(angle), std::cos(angle), 0, 0, 0, 0, 1, 0, 0, 0, 0, 1);
        const glm::mat4 stand = Stand(site.scene.waterLevel) * roll;
        site.m.Place(stand).On(planks).Use(wood);
        site.m.Tube(
            { { { 0, 2.3f, -5.2f }, { 1.2f, 1.5f } }, { { 0, 1.5f, -4.4f }, { 1.6f, 1.7f } }, { { 0, .9f, -1.5f }, { 1.95f, 1.5f } },
                { { 0, .9f, 1.5f }, { 1.9f, 1.45f } }, { { 0, 1.4f, 4 }, { 1.1f, 1.2f } }, { { 0, 2.4f, 6 }, { .08f, .3f } } },
            14);
        site.m.Box({ 0, 3.4f, -4.4f }, { 1.3f, .9f, 1 });
        site.m.On(plain).Use(wood * .7f);
        site.m.Tube({ { { 0, 3.4f, 8.4f }, vec2(.07f) }, { { 0, 2.2f, 5 }, vec2(.14f) } }, 7);
        for (const float z : { -2.6f, .5f, 3.f }) {
            const float high = z == .5f ? 10.f : 8.2f;
            site.m.Use(wood * .7f).Tube({ { { 0, high, z }, vec2(.07f) }, { { 0, 1, z }, vec2(.17f) } }, 7);
            for (const float part : { .42f, .72f }) {
                const float width = 2.6f - 1.4f * part, top = high * (part + .24f), low = high * part;
                site.m.Use(wood * .6f).Box({ 0, top, z }, { width + .2f, .06f, .06f });
                if (!isBare)
                    site.m.Use(sail).Sheet(5, 5, /*closed=*/false, [&](float u, float v) {
                        const float belly = std::sin(u * glm::pi<float>()) * std::sin(v * 2.6f + .3f);
                        return Dot { { (u - .5f) * 2 * width * (1 + .12f * v), glm::mix(top, low, v), z + .15f + .7f * belly },
                            1.05f - .2f * v };
                    });
            }
        }
        for (const vec3 at : { vec3(0, 4.9f, -5.2f), vec3(1.1f, 3.1f, 2.6f), vec3(-1.1f, 3.1f, 2.6f) }) {
            site.m.Use(lamp, 0, 1).Ball(at, vec3(.2f), 8);
            site.Light(stand, at, 1.8f, lamp * .7f);
        }
    }

    std::optional<Block> Hides() const override { return Upright({ 3, 4, 10 }); }

    float lean = 0;
    bool isBare = false; // without sails
    Hue wood = "#4c3a44", sail = "#5a6488", lamp = "#9ad0ff";
};

/// A milestone with a lantern on top.
class Milestone : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(color).Box({ 0, .6f, 0 }, { .32f, .6f, .2f }, .82f);
        site.m.On(plain).Use(color * .6f);
        for (const float y : { .55f, .72f, .89f })
            site.m.Box({ 0, y, .19f }, { .17f, .02f, .02f });
        site.m.Use(vec3(.55f, .9f, 1), 0, .9f).Ball({ 0, 1.32f, 0 }, { .13f, .17f, .13f }, 8);
        site.Light(Stand(), { 0, 1.35f, 0 }, 1, vec3(.25f, .5f, .6f));
        site.scene.pools.push_back({ vec3(Stand() * glm::vec4(0, .03f, 0, 1)), 2.2f, vec3(.10f, .24f, .30f) });
    }

    Hue color = "#98a0ac";
};

/// A sluice: a wall along x with a gate of boards that keeps the sea out, and the wheel that lifts it.
class Sluice : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(color);
        for (const float side : { -1.f, 1.f }) {
            site.m.Box({ side * (w / 2 + .9f), h / 2, 0 }, { .9f, h / 2, 1.1f }, .94f);
            site.m.Box({ side * (w / 2 + .9f), h + .2f, 0 }, { 1, .2f, 1.2f });
        }
        site.m.Box({ 0, h + .1f, 0 }, { w / 2, .28f, .7f });
        site.m.On(planks).Use(vec3(.36f, .40f, .38f));
        for (int i = 0; i < 5; ++i)
            site.m.Box({ 0, h * (float(i) + .5f) / 5.4f, 0 }, { w / 2, h / 11.6f, .16f });
        site.m.On(plain).Use(vec3(.30f, .28f, .34f), .5f);
        for (const float side : { -1.f, 1.f })
            site.m.Box({ side * w / 4, h / 2, .2f }, { .1f, h / 2, .06f });
        for (int i = 0; i < 16; ++i) { // the wheel
            const float way = float(i) * glm::two_pi<float>() / 16;
            const vec3 rim(std::sin(way) * 1.1f, h + 1.5f + std::cos(way) * 1.1f, .5f);
            site.m.Use(vec3(.62f, .44f, .26f), .4f).Ball(rim, vec3(.2f), 6);
            if (i % 2 == 0)
                site.m.Tube({ { rim, vec2(.05f) }, { { 0, h + 1.5f, .5f }, vec2(.07f) } }, 5);
        }
        for (int i = 0; i < 6; ++i) { // water that leaks through the gate
            const float x = w * (float(i) / 5 - .5f) * .86f, from = h * (.3f + .09f * float(i * 3 % 5));
            site.m.Use(vec3(.72f, .90f, .96f), .6f, .3f, 0)
                .Tube({ { { x, from, .2f }, vec2(.03f) }, { { x, from * .7f, .45f }, vec2(.05f) }, { { x, 0, .7f }, vec2(.12f) } }, 5);
        }
    }

    std::optional<Block> Hides() const override { return Upright({ w + 3, h, 2 }); }

    float w = 5, h = 5;
    Hue color = "#6c7684";
};

/// A wave that comes towards +z: foam, a crest, and the water behind it. A narrow one rolls over dry ground, so it runs down to it all
/// around, and takes a wet strip along.
class Surf : public Standing {
public:
    void Build(Site& site) const override
    {
        const bool isNarrow = low == 0;
        const auto side = [&](float u) { return isNarrow ? glm::smoothstep(0.f, 2.f, std::min(u, 1 - u) * w) : 1; };
        const auto top = [&](float u, float back) {
            const float crest = std::exp(-std::pow((back - .7f) * 1.1f, 2.f)) * (.88f + .12f * std::sin(u * w * 1.9f));
            const float end = isNarrow ? 1 - glm::smoothstep(.5f * d, d, back) : 1;
            return (low * std::min(back, 1.f) + h * crest * glm::smoothstep(0.f, .35f, back) * end) * side(u);
        };
        // The ends of a narrow wave stay behind.
        const auto place
            = [&](float u, float back) { return vec3((u - .5f) * w, top(u, back), (isNarrow ? side(u) - 1 : 0) * .7f - back); };
        if (isNarrow)
            Wet(site);
        site.m.Place(Stand()).On(plain).Use(color, .8f, .1f, 0);
        site.m.Sheet(int(w * 3), 14, /*closed=*/false, [&](float u, float v) {
            const float back = d * v * v;
            return Dot { place(u, back), .8f + .45f * std::exp(-back) };
        });
        for (int i = 0; i < int(w * 9); ++i) {
            const float u = (float(i) + .5f) / (w * 9), back = site.Random(.3f, .9f),
                        size = site.Random(.07f, .17f) * (.5f + .5f * side(u));
            site.m.Use(vec3(.93f, .98f, 1) * site.Random(.9f, 1), .2f, .25f, 0)
                .Ball(place(u, back) + vec3(0, .02f, 0), { size * 1.5f, size * .7f, size }, 7);
        }
    }

    float w = 5, d = 5, h = .9f, low = 0; // `low` is the height of the water behind the wave
    Hue color = "#34708a";

private:
    /// Adds shallow water below the wave, with foam around it.
    void Wet(Site& site) const
    {
        const auto rim = [this](float angle, float out) {
            const float wave = 1 + .05f * std::sin(angle * 7) + .04f * std::sin(angle * 11);
            return vec3(std::sin(angle) * (w / 2 + .5f), 0, std::cos(angle) * (d / 2 + .6f)) * (wave * out) + vec3(0, .014f, -d / 2 - .3f);
        };
        site.m.Place(Stand()).On(pool).Use(color, 0, 0, 0).Sheet(40, 2, /*closed=*/true, [&](float u, float v) {
            return Dot { rim(u * glm::two_pi<float>(), v) };
        });
        site.m.On(plain);
        for (int i = 0; i < int(w * 12); ++i) {
            const float size = site.Random(.05f, .12f);
            site.m.Use(vec3(.93f, .98f, 1) * site.Random(.9f, 1), .2f, .2f, 0)
                .Ball(rim(float(i) * glm::two_pi<float>() / (w * 12), site.Random(.9f, 1.02f)), { size * 1.6f, size * .3f, size }, 6);
        }
    }
};

/// A ship's mast, with its sail rolled up along x, and a lantern.
class Mast : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(planks).Use(wood);
        site.m.Tube({ { { 0, h, 0 }, vec2(.16f) }, { { 0, 0, 0 }, vec2(.38f) } }, 12);
        site.m.On(plain).Use(vec3(.30f, .28f, .34f), .5f);
        for (const float y : { .6f, 1.6f })
            site.m.Tube({ { { 0, y + .1f, 0 }, vec2(.43f) }, { { 0, y, 0 }, vec2(.44f) } }, 12);
        for (const float up : { .62f, .9f }) {
            const float half = w * (1.3f - up) / 1.36f;
            site.m.Use(wood * .7f).Box({ 0, h * up, .2f }, { half, .1f, .1f });
            for (int i = 0; i < 9; ++i)
                site.m.Use(sail).Ball({ half * (float(i) / 4 - 1) * .94f, h * up - .22f, .24f }, { half / 7, .2f, .2f }, 8);
        }
        for (const float side : { -1.f, 1.f }) // ropes to the rail
            site.m.Use(vec3(.34f, .28f, .26f))
                .Tube({ { { side * .2f, h * .86f, 0 }, vec2(.035f) }, { { side * 4.4f, .4f, -.6f }, vec2(.035f) } }, 4);
        site.m.Use(lamp, 0, 1).Ball({ 0, 2.6f, .56f }, { .18f, .24f, .18f }, 8);
        site.Light(Stand(), { 0, 2.6f, .6f }, 1.8f, lamp * .8f);
        site.scene.pools.push_back({ vec3(Stand() * glm::vec4(0, .03f, .8f, 1)), 4, lamp * .34f });
    }

    float w = 7, h = 11;
    Hue wood = "#6a4c48", sail = "#cfc8c0", lamp = "#ffc46a";
};

/// A ship's cannon, which looks towards +z.
class Cannon : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(planks).Use(vec3(.44f, .30f, .26f)).Box({ 0, .34f, -.2f }, { .34f, .2f, .7f });
        site.m.On(plain).Use(vec3(.20f, .20f, .26f), .7f);
        site.m.Tube({ { { 0, .78f, 1.15f }, vec2(.2f) }, { { 0, .76f, .95f }, vec2(.17f) }, { { 0, .7f, -.7f }, vec2(.27f) } }, 12);
        site.m.Ball({ 0, .69f, -.78f }, vec3(.2f), 8);
        for (const float side : { -1.f, 1.f })
            for (const float z : { -.65f, .3f })
                site.m.Use(vec3(.34f, .24f, .22f)).Ball({ side * .42f, .2f, z }, { .08f, .2f, .2f }, 10);
    }
};

}

DESCRIBE(thing::Causeway, w, d, color)
DESCRIBE(thing::Ribs, w, h, color)
DESCRIBE(thing::Coral, h, color)
DESCRIBE(thing::Kelp, h, leaf)
DESCRIBE(thing::Anchor, color)
DESCRIBE(thing::Ship, lean, isBare, wood, sail, lamp)
DESCRIBE(thing::Milestone, color)
DESCRIBE(thing::Sluice, w, h, color)
DESCRIBE(thing::Surf, w, d, h, low, color)
DESCRIBE(thing::Mast, w, h, wood, sail, lamp)
DESCRIBE(thing::Cannon)

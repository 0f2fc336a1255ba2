#include "platform/stage/things.h"

#include "platform/describe.h"

// Things in the streets, yards and harbours of towns. Each `Build` adds shapes to the mesh `site.m`. There, `On` sets the pattern of the
// following shapes, and `Use` their colour, how much they shine and glow, and the width of their outline. `pools` are spots of light on the
// ground.

using glm::vec2, glm::vec3;

namespace thing {

/// A baker's oven of bricks, with a fire in its mouth, which looks towards +z.
class Oven : public Standing {
public:
    void Build(Site& site) const override
    {
        const glm::mat4 stand = Stand();
        site.m.Place(stand).On(stones).Use(color).Box({ 0, .4f, 0 }, { 1.3f, .4f, 1.1f });
        site.m.Ball({ 0, .8f, 0 }, { 1.2f, 1.0f, 1.0f }, 18);
        site.m.Tube({ { { 0, 3.6f, -.3f }, vec2(.26f) }, { { 0, 1.5f, -.3f }, vec2(.36f), 0, .9f } }, 10);
        site.m.On(plain).Use(vec3(.16f, .10f, .11f)).Ball({ 0, 1.0f, .82f }, { .52f, .42f, .26f }, 12);
        site.m.Use(vec3(1, .52f, .16f), 0, 1, 0).Ball({ 0, .88f, .96f }, { .34f, .2f, .14f }, 10);
        site.Light(stand, { 0, .9f, 1.3f }, 2.4f, vec3(.9f, .45f, .15f));
        site.scene.pools.push_back({ vec3(stand * glm::vec4(0, .03f, 2, 1)), 3.4f, vec3(.42f, .20f, .06f) });
    }

    Hue color = "#b0705c";
};

/// A table with loaves, along x.
class Loaves : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(planks).Use(vec3(.62f, .44f, .32f)).Box({ 0, .78f, 0 }, { 1.4f, .06f, .5f });
        site.m.On(plain);
        for (const float x : { -1.2f, 1.2f })
            site.m.Box({ x, .38f, 0 }, { .07f, .38f, .4f });
        for (int i = 0; i < 9; ++i) {
            const vec3 at { -1.1f + .275f * float(i), .94f, i % 2 ? .18f : -.16f };
            site.m.Use(vec3(.86f, .58f, .30f) * site.Random(.85f, 1.1f)).Ball(at, { .19f, .12f, .15f }, 9);
            site.m.Use(vec3(.98f, .86f, .62f)).Ball(at + vec3(0, .1f, 0), { .1f, .03f, .03f }, 6);
        }
    }
};

/// Sacks of flour that lean on each other.
class Sacks : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain);
        for (const vec3 at : { vec3(-.45f, .36f, 0), vec3(.4f, .36f, .1f), vec3(0, .36f, .55f), vec3(0, .95f, .15f) }) {
            site.m.Use(vec3(.90f, .84f, .72f) * site.Random(.9f, 1.05f)).Ball(at, { .4f, .38f, .34f }, 10);
            site.m.Use(vec3(.62f, .36f, .28f)).Ball(at + vec3(0, .36f, 0), { .12f, .07f, .12f }, 7);
        }
    }
};

/// A fishing net that dries between two poles, along x.
class Net : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(vec3(.42f, .30f, .28f));
        for (const float side : { -1.f, 1.f })
            site.m.Tube({ { { side * w / 2, h, 0 }, vec2(.06f) }, { { side * w / 2, 0, 0 }, vec2(.09f) } }, 7);
        const auto hang = [this](float u, float v) {
            const float slack = 4 * u * (1 - u);
            return vec3((u - .5f) * w, h * .96f - slack * .35f - v * (h * .62f + slack * .2f), .12f * v * slack);
        };
        site.m.Use(color);
        const int columns = int(w / .45f), rows = 6;
        for (int i = 0; i <= columns; ++i) {
            for (int k = 0; k < rows; ++k) { // knots hold crossing strings
                const float u = float(i) / float(columns), v = float(k) / rows, next = float(k + 1) / rows;
                for (const int to : { i - 1, i + 1 }) {
                    if (to >= 0 && to <= columns)
                        site.m.Tube({ { hang(u, v), vec2(.014f) }, { hang(float(to) / float(columns), next), vec2(.014f) } }, 3);
                }
            }
        }
        for (int i = 0; i <= columns; i += 2)
            site.m.Use(vec3(.92f, .45f, .30f)).Ball(hang(float(i) / float(columns), 0), vec3(.09f), 7);
    }

    float w = 5, h = 2.6f;
    Hue color = "#6a8a80";
};

/// A post that boats are tied to.
class Bollard : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(vec3(.28f, .26f, .34f), .4f);
        site.m.Tube({ { { 0, .62f, 0 }, vec2(.24f) }, { { 0, .5f, 0 }, vec2(.26f) }, { { 0, .4f, 0 }, vec2(.16f) },
                        { { 0, 0, 0 }, vec2(.2f), 0, .8f } },
            12);
        site.m.Use(vec3(.80f, .68f, .48f)).Tube({ { { 0, .36f, 0 }, vec2(.24f) }, { { 0, .2f, 0 }, vec2(.25f) } }, 12);
    }
};

/// Beams and sacks across a street, along x.
class Barricade : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain);
        for (int i = 0; i < int(w * 1.6f); ++i) {
            const float x = (float(i) + .5f) / 1.6f - w / 2;
            for (int row = 0; row < 2; ++row)
                site.m.Use(vec3(.78f, .70f, .56f) * site.Random(.85f, 1.05f))
                    .Ball({ x + .3f * float(row), .2f + .34f * float(row), .08f * float(i % 2) }, { .4f, .21f, .3f }, 8);
        }
        site.m.On(planks).Use(vec3(.52f, .36f, .28f));
        for (float x = -w / 2 + .5f; x < w / 2; x += 1.6f) {
            site.m.Tube({ { { x + .55f, 1.7f, .5f }, vec2(.08f) }, { { x - .3f, 0, -.3f }, vec2(.1f) } }, 6);
            site.m.Tube({ { { x - .35f, 1.6f, .55f }, vec2(.08f) }, { { x + .5f, 0, -.3f }, vec2(.1f) } }, 6);
        }
    }

    float w = 4;
};

/// A carpet with a border, along z. It is flat enough not to cover the marks that announce attacks, if it lies on the floor itself.
class Carpet : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(border, 0, 0, 0).Box({ 0, 0, 0 }, { w / 2, .02f, d / 2 });
        site.m.Use(color, 0, 0, 0).Box({ 0, .015f, 0 }, { w / 2 - .22f, .02f, d / 2 - .22f });
    }

    bool IsFlat() const override { return true; }

    float w = 4, d = 20;
    Hue color = "#2c3c68", border = "#b88a44";
};

/// A great telescope on a stone foot, which looks up towards +z.
class Telescope : public Standing {
public:
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(vec3(.62f, .60f, .70f));
        site.m.Tube({ { { 0, .9f, 0 }, vec2(.8f) }, { { 0, 0, 0 }, vec2(1.1f) } }, 14);
        site.m.On(plain).Use(vec3(.42f, .30f, .26f), .3f);
        site.m.Tube({ { { 0, 2.4f, 0 }, vec2(.14f) }, { { 0, .8f, 0 }, vec2(.3f) } }, 9);
        site.m.Use(color, .8f, .1f);
        site.m.Tube({ { { 0, 5.3f, 3.1f }, vec2(.52f) }, { { 0, 5, 2.8f }, vec2(.46f) }, { { 0, 3, .7f }, vec2(.38f) },
                        { { 0, 1.9f, -.5f }, vec2(.24f) } },
            14);
        site.m.Use(vec3(.62f, .84f, 1), .9f, .7f).Ball({ 0, 5.3f, 3.12f }, { .44f, .34f, .3f }, 10);
        site.m.Use(vec3(.9f, .72f, .36f), .8f).Ball({ 0, 2.5f, .1f }, vec3(.42f), 10);
    }

    std::optional<Block> Hides() const override { return Upright({ 1.6f, 3, 1.6f }); }

    Hue color = "#c89a48";
};

}

DESCRIBE(thing::Oven, color)
DESCRIBE(thing::Loaves)
DESCRIBE(thing::Sacks)
DESCRIBE(thing::Net, w, h, color)
DESCRIBE(thing::Bollard)
DESCRIBE(thing::Barricade, w)
DESCRIBE(thing::Carpet, w, d, color, border)
DESCRIBE(thing::Telescope, color)

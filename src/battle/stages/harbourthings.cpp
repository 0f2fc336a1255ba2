#include "platform/stage/things.h"

#include "platform/describe.h"

// What stands about in the harbour's yards and streets.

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

}

DESCRIBE(thing::Oven, color)
DESCRIBE(thing::Loaves)
DESCRIBE(thing::Sacks)
DESCRIBE(thing::Net, w, h, color)
DESCRIBE(thing::Bollard)

// Landmarks and other eye-catching things for sceneries. Each adds its shapes with the Modeller `site.m`: `On` selects the pattern of the
// following surfaces, and `Use` their colour, shine and glow. Lengths are in metres, with y upwards. A ring of a tube has a centre and two
// radii; its fourth value is the brightness.
#include "platform/stage/things.h"

#include "platform/describe.h"

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

using glm::mat4, glm::vec2, glm::vec3;

namespace thing {

class Fountain : public Standing {
public:
    /// Adds a basin with water, a smaller bowl on a column above it, a bell that hangs from a bow, and seven jets that fall into the basin.
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(stones).Use(vec3(.72f, .68f, .78f));
        site.m.Tube({ { { 0, .55f, 0 }, vec2(1.55f) }, { { 0, .60f, 0 }, vec2(1.85f), 0, 1.1f }, { { 0, .48f, 0 }, vec2(1.92f) },
                        { { 0, .40f, 0 }, vec2(1.75f), 0, .8f }, { { 0, 0, 0 }, vec2(1.95f), 0, .85f } },
            28);
        site.m.On(plain).Use(vec3(.24f, .50f, .66f), 1, .22f, 0).Ball({ 0, .575f, 0 }, { 1.62f, .09f, 1.62f }, 20);
        site.m.Use(vec3(.76f, .71f, .82f))
            .Tube({ { { 0, 1.75f, 0 }, vec2(.16f) }, { { 0, 1.1f, 0 }, vec2(.20f) }, { { 0, .5f, 0 }, vec2(.38f) } }, 12);
        site.m.Tube({ { { 0, 1.70f, 0 }, vec2(.62f) }, { { 0, 1.78f, 0 }, vec2(.80f), 0, 1.1f }, { { 0, 1.60f, 0 }, vec2(.55f), 0, .8f },
                        { { 0, 1.45f, 0 }, vec2(.16f), 0, .7f } },
            18);
        site.m.Use(vec3(1, .80f, .42f), .9f, .25f)
            .Tube({ { { 0, 2.62f, 0 }, vec2(.05f) }, { { 0, 2.55f, 0 }, vec2(.17f) }, { { 0, 2.30f, 0 }, vec2(.24f) },
                      { { 0, 2.05f, 0 }, vec2(.36f) }, { { 0, 2.0f, 0 }, vec2(.34f) } },
                14); // a bell
        site.m
            .Use(vec3(.42f, .38f, .48f), .5f) // and the bow that it hangs from
            .Tube({ { { -.50f, 1.72f, 0 }, vec2(.06f) }, { { -.52f, 2.3f, 0 }, vec2(.045f) }, { { -.40f, 2.72f, 0 }, vec2(.045f) },
                      { { 0, 2.92f, 0 }, vec2(.055f) }, { { .40f, 2.72f, 0 }, vec2(.045f) }, { { .52f, 2.3f, 0 }, vec2(.045f) },
                      { { .50f, 1.72f, 0 }, vec2(.06f) } },
                8);
        site.m.Tube({ { { 0, 2.92f, 0 }, vec2(.03f) }, { { 0, 2.58f, 0 }, vec2(.03f) } }, 6);
        site.m.Use(vec3(1, .80f, .42f), .9f, .25f).Ball({ 0, 3.02f, 0 }, vec3(.085f), 8);
        for (int i = 0; i < 7; ++i) {
            float a = i * glm::two_pi<float>() / 7;
            vec3 out { sin(a), 0, cos(a) };
            site.m.Use(vec3(.78f, .93f, 1), 1, .5f, 0)
                .Tube({ { out * .72f + vec3(0, 1.78f, 0), vec2(.035f) }, { out * .95f + vec3(0, 1.70f, 0), vec2(.04f) },
                          { out * 1.15f + vec3(0, 1.2f, 0), vec2(.045f) }, { out * 1.25f + vec3(0, .5f, 0), vec2(.06f) } },
                    6);
        }
    }
};

class Boat : public Standing {
public:
    /// Adds a hull with pointed ends, a mast with a sail, and a lantern at one end.
    void Build(Site& site) const override
    {
        mat4 stand = Stand(site.scene.waterLevel);
        site.m.Place(stand)
            .On(planks)
            .Use(vec3(.58f, .36f, .28f))
            .Tube({ { { 0, .75f, -2.0f }, { .05f, .1f } }, { { 0, .25f, -1.3f }, { .62f, .42f } }, { { 0, .15f, 0 }, { .85f, .45f } },
                      { { 0, .25f, 1.3f }, { .62f, .42f } }, { { 0, .85f, 2.1f }, { .05f, .1f } } },
                12);
        site.m.On(plain).Use(vec3(.42f, .30f, .30f)).Tube({ { { 0, 4.4f, 0 }, vec2(.05f) }, { { 0, 0, 0 }, vec2(.08f) } }, 6);
        site.m.Use(sail).Sheet(5, 6, /*closed=*/false, [&](float u, float v) {
            return Dot { { .35f * sin(u * 3.1f) * sin(v * 2.6f + .3f), 4.2f - 3.2f * v, .08f + u * 1.9f * (.15f + v * .85f) },
                1.05f - .15f * v };
        });
        site.m.Use(vec3(1, .78f, .40f), 0, 1).Ball({ 0, 1.2f, -1.9f }, vec3(.13f), 8);
        site.Light(stand, { 0, 1.2f, -1.9f }, 1.3f, vec3(.7f, .4f, .15f));
    }

    Hue sail = "#f2dcb8";
};

class Lighthouse : public Standing {
public:
    /// Adds a foundation, a tower with bands of paint that gets narrower, a gallery, the lit lantern room, and its roof.
    void Build(Site& site) const override
    {
        const mat4 stand = Stand();
        site.m.Place(stand)
            .On(stones)
            .Use(vec3(.55f, .52f, .62f))
            .Tube({ { { 0, .9f, 0 }, vec2(1.35f) }, { { 0, -1.5f, 0 }, vec2(1.75f), 0, .7f } }, 14);
        site.m.On(plain);
        const auto radius = [&](float y) { return glm::mix(1.05f, .62f, y / h); };
        for (int i = 0; i < 6; ++i) { // bands of paint
            const float from = h * float(i) / 6, to = h * float(i + 1) / 6;
            site.m.Use(i % 2 ? vec3(color) : vec3(.93f, .88f, .84f))
                .Tube({ { { 0, to, 0 }, vec2(radius(to)) }, { { 0, from, 0 }, vec2(radius(from)) } }, 16);
        }
        site.m.Use(vec3(.30f, .27f, .38f), .4f).Tube({ { { 0, h + .12f, 0 }, vec2(.98f) }, { { 0, h, 0 }, vec2(.98f), 0, .8f } }, 16);
        site.m.Use(vec3(1, .86f, .55f), 0, 1, 0).Tube({ { { 0, h + 1.05f, 0 }, vec2(.46f) }, { { 0, h + .1f, 0 }, vec2(.46f) } }, 12);
        site.m.Use(color, .3f)
            .Tube({ { { 0, h + 1.75f, 0 }, vec2(.03f) }, { { 0, h + 1.3f, 0 }, vec2(.42f) }, { { 0, h + 1.02f, 0 }, vec2(.74f), 0, .8f } },
                14);
        site.Light(stand, { 0, h + .6f, 0 }, 3, vec3(.8f, .5f, .2f));
    }

    std::optional<Block> Hides() const override { return Upright({ 2, h, 2 }); }

    float h = 7;
    Hue color = "#b8463c";
};

class Bench : public Standing {
public:
    /// Adds iron legs on both sides, three planks to sit on, and two for the back.
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(vec3(.28f, .25f, .36f), .4f);
        for (const float x : { -.7f, .7f }) {
            site.m.Box({ x, .2f, 0 }, { .04f, .2f, .2f });
            site.m.Box({ x, .6f, -.2f }, { .04f, .26f, .03f });
        }
        site.m.On(planks).Use(wood);
        for (const float z : { -.12f, .02f, .16f })
            site.m.Box({ 0, .42f, z }, { .85f, .03f, .06f });
        for (const float y : { .62f, .78f })
            site.m.Box({ 0, y, -.23f }, { .85f, .055f, .025f });
    }

    Hue wood = "#a8704c";
};

/// A tub of flowers.
class Flowers : public Standing {
public:
    /// Adds the tub, four balls of leaves, and nine blossoms in a spiral.
    void Build(Site& site) const override
    {
        site.m.Place(Stand()).On(plain).Use(pot, .2f);
        site.m.Tube({ { { 0, .42f, 0 }, vec2(.36f) }, { { 0, .46f, 0 }, vec2(.42f), 0, 1.1f }, { { 0, .36f, 0 }, vec2(.40f) },
                        { { 0, 0, 0 }, vec2(.28f), 0, .8f } },
            12);
        for (int i = 0; i < 4; ++i)
            site.m.Use(leaf * site.Random(.85f, 1.1f))
                .Ball({ site.Random(-.2f, .2f), .56f, site.Random(-.2f, .2f) }, { .27f, .2f, .27f }, 8);
        for (int i = 0; i < 9; ++i) {
            const float a = float(i) * 2.4f, out = .10f + .028f * float(i);
            site.m.Use(i % 3 ? vec3(bloom) : vec3(1, .93f, .80f), 0, .25f)
                .Ball({ sin(a) * out, .80f - .5f * out, cos(a) * out }, vec3(.085f, .065f, .085f), 7);
        }
    }

    Hue pot = "#8a5f6c", leaf = "#4f8a68", bloom = "#ff8fa8";
};

}

DESCRIBE(thing::Fountain)
DESCRIBE(thing::Boat, sail)
DESCRIBE(thing::Lighthouse, h, color)
DESCRIBE(thing::Bench, wood)
DESCRIBE(thing::Flowers, bloom, pot, leaf)

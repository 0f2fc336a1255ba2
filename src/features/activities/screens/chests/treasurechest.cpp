#include "platform/describe.h"
#include "platform/stage/things.h"

using glm::vec2;
using glm::vec3;

namespace thing {

/// A wooden chest with metal bands, whose front looks towards +z.
class TreasureChest : public Standing {
public:
    void Build(Site& site) const override
    {
        constexpr float wide = .52f, deep = .34f, high = .27f;
        // the box and its round lid
        site.m.Place(Stand()).On(planks).Use(wood).Box({ 0, high, 0 }, { wide, high, deep });
        site.m.Tube({ { { -wide, high * 2, 0 }, vec2(.24f, deep) }, { { wide, high * 2, 0 }, vec2(.24f, deep) } }, 16);
        // the metal bands, and the lock
        site.m.On(plain).Use(band, .8f);
        for (const float x : { -.34f, .34f }) {
            site.m.Box({ x, high, 0 }, { .06f, high + .01f, deep + .02f });
            site.m.Tube(
                { { { x - .06f, high * 2, 0 }, vec2(.26f, deep + .02f) }, { { x + .06f, high * 2, 0 }, vec2(.26f, deep + .02f) } }, 16);
        }
        site.m.Box({ 0, high * 2, 0 }, { wide + .02f, .035f, deep + .025f });
        site.m.Box({ 0, high * 2 - .04f, deep + .03f }, { .1f, .12f, .03f });
        site.m.Use(vec3(.12f, .09f, .12f)).Ball({ 0, high * 2 - .04f, deep + .065f }, { .028f, .045f, .01f });
    }

    Hue wood = "#a0663e", band = "#f0c060";
};

}

DESCRIBE(thing::TreasureChest, wood, band)

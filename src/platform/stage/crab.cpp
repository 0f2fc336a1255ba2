// Crabs. They have the skeleton of low four-legged animals: their legs use the animations of legs, and their claws those of the head. Each
// function adds a part of the body with the Modeller `m`: `On` selects the bones that move the following shapes, and `Use` their colour,
// shine and glow. Positions and radii are in metres in the rest pose: x to the crab's left, y up, z ahead. `side` is 1 for the left side
// and -1 for the right one.
#include "platform/stage/figure.h"

using glm::vec2, glm::vec3;

namespace stage {

namespace {

struct Builder {
    Modeller m;
    const Beast& look;

    Modeller& On(const char* bone) { return m.On(BeastSkeleton().Find(bone)); }
    Modeller& On(const char* bone, const char* next) { return m.On(BeastSkeleton().Find(bone), BeastSkeleton().Find(next)); }

    /// Adds three flattened balls: the belly, the rim, and the arched shell on top, with its thorns.
    void Shell()
    {
        const vec3 shell = look.shell;
        On("body").Use(look.belly).Ball({ 0, .67f, .02f }, { .42f * look.wide, .15f, .38f }, 14);
        m.Use(shell * .8f).Ball({ 0, .74f, -.04f }, { .52f * look.wide, .08f, .44f }, 16);
        m.Use(shell, .3f).Ball({ 0, .79f, -.07f }, { .46f * look.wide, .25f, .39f }, 16);
        m.Use(look.mane.Or("#8a2f22"));
        for (int i = -3; i <= 3; ++i) { // thorns along the back edge
            const float turn = .42f * float(i);
            const vec3 out(std::sin(turn) * look.wide, 0, -std::cos(turn)), from = vec3(0, .84f, -.08f) + out * vec3(.36f, 0, .29f);
            m.Tube({ { from, vec2(.06f) }, { from + out * .12f + vec3(0, .10f, 0), vec2(.004f) } }, 7);
        }
    }

    /// Adds the mouth, and the eyes on their stalks.
    void Face()
    {
        On("body").Use(vec3(.16f, .08f, .1f)).Ball({ 0, .70f, .37f }, { .07f, .03f, .03f }, 8);
        for (const float side : { -1.f, 1.f }) {
            const vec3 eye(side * .16f, 1.06f, .36f);
            m.Use(look.coat).Tube({ { { side * .12f, .82f, .27f }, vec2(.04f) }, { eye, vec2(.03f) } }, 7);
            m.Use(vec3(1), .5f, .2f).Ball(eye, vec3(.075f), 10);
            m.Use(look.eyes, .5f, .3f, 0).Ball(eye + vec3(side * .01f, 0, .045f), { .045f, .055f, .035f }, 8);
        }
    }

    /// Adds two legs to each leg bone, as the skeleton has only four.
    void Leg(const char* upper, const char* lower, float side, float ahead)
    {
        const vec3 hip(side * .34f * look.wide, .68f, ahead), knee = hip + vec3(side * .30f, .14f, ahead * .3f),
                                                              foot(side * (.34f * look.wide + .44f), .02f, ahead * 1.7f);
        On(upper, lower)
            .Use(look.coat)
            .Tube({ { hip, vec2(.07f) }, { knee, vec2(.055f), .2f }, { glm::mix(knee, foot, .5f), vec2(.045f), .5f },
                      { foot, vec2(.01f), .8f } },
                8);
    }

    /// Adds an arm of two parts, and a claw with two fingers. `size` is a factor for the claw.
    void Claw(float side, float size)
    {
        const vec3 wrist(side * (.30f * look.wide + .20f), .76f, .66f), hand = wrist + vec3(-side * .06f, .03f, .16f) * size;
        On("neck").Use(look.coat).Tube({ { { side * .32f * look.wide, .70f, .22f }, vec2(.07f) },
                                           { { side * (.32f * look.wide + .27f), .74f, .42f }, vec2(.07f) }, { wrist, vec2(.06f) } },
            8);
        m.Use(look.shell, .3f).Ball(hand, vec3(.15f, .12f, .17f) * size, 12);
        for (const float finger : { -1.f, 1.f }) {
            const vec3 out(finger * .09f, .01f, .10f), tip(finger * .015f, .03f, .36f);
            m.Tube({ { hand + out * size, vec2(.07f) * size },
                       { hand + (out * .9f + vec3(finger * .04f, .02f, .11f)) * size, vec2(.055f) * size },
                       { hand + tip * size, vec2(.008f) } },
                8);
        }
    }
};

}

void BuildCrab(Figure& figure, const Beast& look, float detail)
{
    Builder build { Modeller(figure.mesh, detail), look };
    build.Shell();
    build.Face();
    for (const float side : { -1.f, 1.f }) {
        const bool isLeft = side > 0;
        for (const float ahead : { .20f, .06f })
            build.Leg(isLeft ? "legL" : "legR", isLeft ? "shinL" : "shinR", side, ahead);
        for (const float ahead : { -.08f, -.22f })
            build.Leg(isLeft ? "hindL" : "hindR", isLeft ? "hockL" : "hockR", side, ahead);
        build.Claw(side, isLeft ? 1.f : 1.3f); // one claw is larger than the other
    }
}

}

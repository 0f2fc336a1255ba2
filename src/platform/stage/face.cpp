// The head and the face painted on it.
#include "platform/stage/figure.h"

#include <glm/gtc/constants.hpp>

using glm::vec2, glm::vec3;

namespace stage {

// Returns a point of the head's surface in a direction. Face and hair are placed on it. The head has full cheeks and a small chin. `lift`
// is how far the point stands off the surface, as a share of the head's radius.
vec3 OnHead(float yaw, float pitch, float lift)
{
    vec3 way { sin(yaw) * cos(pitch), sin(pitch), cos(yaw) * cos(pitch) };
    float low = std::max(0.f, -way.y);
    vec3 radius { .262f * (1 + .10f * low - .38f * low * low), .245f, .245f * (1 - .10f * low * low) };
    return skull + way * radius * (1 + lift);
}

namespace {

/// Paints a face on a person's head. Positions are directions from the middle of the head: yaw and pitch, in radians.
struct Painter {
    const Person& look;
    Modeller& m;
    const vec3 skin = look.skin, ink { .13f, .08f, .14f };
    const int head = PersonSkeleton().Find("head");
    int bone = head; // moves the next spots and strokes

    void Show(FacePart part) { bone = int(PersonSkeleton().joints.size()) + part; }

    // Adds an oval spot, whose colour changes from the middle to the rim. Higher layers cover lower ones.
    void Oval(float yaw, float pitch, vec2 size, vec3 middle, vec3 rim, int layer, float glow = .35f)
    {
        m.On(bone).Use(middle, 0, glow, 0);
        std::vector<vec3> points;
        for (int i = 0; i < 16; ++i) {
            float a = i * glm::two_pi<float>() / 16;
            points.push_back(OnHead(yaw + size.x * cos(a), pitch + size.y * sin(a), .008f + .005f * layer));
        }
        m.Fan(points, OnHead(yaw, pitch, .012f + .006f * layer), rim);
    }

    // Adds a brush stroke to the face, thick in the middle and thin at its ends.
    void Stroke(vec2 from, vec2 middle, vec2 to, float width, vec3 color, int layer)
    {
        m.On(bone).Use(color, 0, .3f, 0);
        m.Sheet(1, 8, /*closed=*/false, [&](float u, float v) {
            vec2 at = from * (1 - v) * (1 - v) + middle * 2.f * v * (1 - v) + to * v * v;
            float half = width * (.25f + sin(v * glm::pi<float>()) * .75f);
            return Dot { OnHead(at.x, at.y + (.5f - u) * half * (to.x > from.x ? 1 : -1), .01f + .006f * layer) };
        });
    }

    // Paints an eye and its brow. The eye is painted open, shut for blinking, and as an arc for laughter; only one of them shows at a time.
    // `side` is 1 for the left eye and -1 for the right one.
    void Eye(float side, vec3 iris, bool angry)
    {
        float yaw = side * .40f;
        Show(Awake);
        Oval(yaw, -.13f, { .165f, angry ? .15f : .215f }, { 1, 1, 1 }, { .93f, .92f, .97f }, 0, .5f);
        Oval(yaw - side * .012f, -.135f, { .125f, angry ? .13f : .195f }, iris, iris * .35f, 1, .5f);
        Oval(yaw - side * .012f, -.12f, { .062f, angry ? .07f : .105f }, ink, ink, 2);
        // two reflections, on the same side in both eyes
        Oval(yaw + .045f, -.05f, { .046f, .062f }, vec3(1), vec3(1), 3, 1);
        Oval(yaw - .045f, -.22f, { .026f, .032f }, vec3(1), vec3(1), 3, .8f);
        float lid = angry ? -.02f : .08f, slope = angry ? -.10f : 0;
        Stroke({ yaw - .19f, lid - .04f + (side > 0 ? slope : 0) }, { yaw, lid + .07f },
            { yaw + .19f, lid - .04f + (side < 0 ? slope : 0) }, .075f, ink, 4);
        Show(Shut);
        Stroke({ yaw - .17f, -.10f }, { yaw, -.30f }, { yaw + .17f, -.10f }, .085f, ink, 4);
        Show(Laughing);
        Stroke({ yaw - .18f, -.22f }, { yaw, .12f }, { yaw + .18f, -.22f }, .10f, ink, 4);
        bone = head;
        float in = angry ? -.16f : .02f;
        Stroke({ yaw - .17f, .22f + (side > 0 ? in : 0) }, { yaw, .27f + in * .4f }, { yaw + .17f, .22f + (side < 0 ? in : 0) }, .055f,
            look.hair.color * vec3(.7f, .665f, .756f), 4);
    }

    // Paints the eyes, the cheeks and the beard, and the mouth in three versions: laughing, crying, and as the person's mood says.
    void Face()
    {
        bool angry = look.mood == Person::Mood::Angry;
        vec3 iris = look.eyes.Or("#4a8fd0");
        Eye(1, iris, angry);
        Eye(-1, iris, angry);
        vec3 blush = glm::mix(skin, vec3(1, .42f, .38f), .5f);
        for (float side : { -1.f, 1.f })
            if (!angry)
                Oval(side * .66f, -.42f, { .15f, .085f }, blush, skin, 0, .22f);
        vec3 lip = glm::mix(skin, vec3(.45f, .1f, .12f), .75f);
        Show(Laughing);
        Laugh(lip, 1.4f);
        Show(Crying);
        Oval(0, -.58f, { .10f, .11f }, lip * .6f, lip * .6f, 1, .3f);
        Show(Calm);
        if (angry)
            Stroke({ -.13f, -.60f }, { 0, -.50f }, { .13f, -.60f }, .06f, lip, 1);
        else if (look.mood == Person::Mood::Merry)
            Laugh(lip, 1);
        else
            Stroke({ -.10f, -.52f }, { 0, -.60f }, { .10f, -.52f }, .05f, lip, 1);
        bone = head;
        if (look.beard.isGiven)
            Beard(look.beard);
    }

    // Paints an open mouth with the tongue and the upper teeth.
    void Laugh(vec3 lip, float size)
    {
        Oval(0, -.56f, vec2(.13f, .10f) * size, lip * .7f, lip * .7f, 1, .3f);
        Oval(0, -.60f, vec2(.08f, .05f) * size, { .95f, .5f, .5f }, { .9f, .4f, .42f }, 2, .3f);
        Stroke({ -.15f * size, -.50f }, { 0, -.47f }, { .15f * size, -.50f }, .05f, { .98f, .96f, .94f }, 3);
    }

    // Adds a beard from ear to ear, around the mouth, with a tip below the chin.
    void Beard(vec3 color)
    {
        m.On(head).Use(color, .2f);
        m.Sheet(26, 6, /*closed=*/false, [&](float u, float v) {
            const float yaw = (u - .5f) * 2.7f, middle = std::exp(-yaw * yaw * 7);
            const float from = -.14f - .28f * std::exp(-yaw * yaw * 1.2f) - .32f * middle, to = -1.25f + .2f * std::abs(yaw);
            const float strand = .03f * std::cos(yaw * 22) * v;
            return Dot { OnHead(yaw, glm::mix(from, to, v), .02f + .20f * std::sin(v * 2.6f) * (.5f + .5f * middle) + strand),
                1.08f - .25f * v + strand * 2 };
        });
        for (float side : { -1.f, 1.f })
            Stroke({ side * .02f, -.42f }, { side * .16f, -.40f }, { side * .32f, -.60f }, .13f, color * 1.05f, 4);
    }

    // Adds the head as a closed sheet, a ball for each ear, and the face.
    void Head()
    {
        m.On(head).Use(skin, 0, .22f); // the face glows slightly, so that shadows never hide it
        m.Sheet(20, 14, /*closed=*/true,
            [&](float u, float v) { return Dot { OnHead(u * glm::two_pi<float>(), (.5f - v) * glm::pi<float>(), 0) }; });
        for (float side : { -1.f, 1.f })
            m.Ball(skull + vec3(side * .262f, -.04f, 0), { .035f, .055f, .04f }, 8);
        Face();
    }
};

}

void BuildHead(const Person& look, Modeller& m) { Painter { look, m }.Head(); }

}

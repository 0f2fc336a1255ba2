#include "platform/stage/lights.h"

#include "platform/text/settings.h"
#include "platform/world.h"

#include <spdlog/spdlog.h>

#include <glm/gtc/constants.hpp>

#include <charconv>
#include <cmath>

DESCRIBE(stage::Light, at, color, strength, cover, begin, end)
DESCRIBE(stage::Lights, effect, speed, age)

namespace stage {

text::Library<EffectPlan> effects;

Run Run::Read(std::string_view text)
{
    const auto number = [text](std::string_view part) {
        float value = 0;
        if (part.empty() || std::from_chars(part.data(), part.data() + part.size(), value).ptr != part.data() + part.size())
            throw std::invalid_argument(fmt::format("'{}' is neither a number nor two", text));
        return value;
    };
    const size_t comma = text.find(',');
    return comma == text.npos ? Run(number(text)) : Run(number(text.substr(0, comma)), number(text.substr(comma + 1)));
}

std::string Run::Write() const { return from == to ? fmt::format("{}", from) : fmt::format("{},{}", from, to); }

EffectPlan::EffectPlan(const text::Line& line)
{
    line.Here([&] { seconds = Run::Read(line.Word(2, "its seconds")).from; });
    isLoop = line.words.size() > 3 && line.words[3] == "loop";
    line.Only(3 + isLoop);
    if (seconds <= 0)
        line.Fail("an effect lasts longer than nothing");
    for (const text::Line& each : line.below) {
        if (each.words[0] == "state") {
            states[each.Word(1, "its name")] = New<const EffectPlan>(each);
            continue;
        }
        each.NothingBelow();
        each.Here([&] {
            const Keep<stage::Light> light = Class::Create<stage::Light>("light::" + each.words[0]);
            text::Settings(Class::Of(*light), each, 1).To(*light);
            lights.push_back(light);
        });
    }
}

void Lights::Show(std::string_view name)
{
    effect = name;
    age = 0;
    whole_ = plan_ = effects.Find(name);
    former_ = nullptr;
    Repeats(true);
    if (!plan_)
        spdlog::warn("there is no effect '{}'", name);
}

void Lights::Go(std::string_view state, float fade, float from)
{
    if (!HasState(state))
        return;
    former_ = plan_;
    formerAge_ = age;
    fadeFrom_ = age = from;
    fade_ = fade;
    plan_ = whole_->states.find(state)->second.get();
    Repeats(true);
}

void Lights::Repeats(bool repeats) { last_ = repeats || !plan_ ? std::numeric_limits<float>::infinity() : plan_->seconds; }

void Lights::OnStart()
{
    const float first = age;
    if (!plan_ && !effect.empty())
        Show(std::string(effect));
    age = first; // restored, because Show begins at 0
}

/// Advances the effect. The age of an endless one is reset after an hour, because after days a float would be too imprecise to add a
/// frame's time.
void Lights::OnFrame()
{
    constexpr float longest = 3600;
    age += world.clock.Delta() * speed;
    if (age < longest || !Lasts())
        return;
    age = std::fmod(age, plan_->seconds);
    former_ = nullptr;
}

/// Draws the current state of the effect, and the former one while that fades out.
void Lights::Light(Sparks& sparks, Cast& cast, float)
{
    const float passed = age - fadeFrom_, share = former_ && passed < fade_ ? passed / fade_ : 1;
    if (former_ && share < 1 && (former_->isLoop || formerAge_ + passed < former_->seconds))
        Light(*former_, formerAge_ + passed, 1 - share, sparks, cast);
    if (!IsOver())
        Light(*plan_, age, share, sparks, cast);
}

/// Returns the figure to which an object belongs, or null.
static Ref<Body> FigureAbove(const GameObject& object)
{
    for (const GameObject* each = &object; each;) {
        if (const Ref<Body> body = each->Find<Body>())
            return body;
        const Ref<GameObject> parent = each->transform->Parent();
        each = parent.Get();
    }
    return nullptr;
}

/// Draws the lights of one state. `now` is its age in seconds, and `share` its weight.
void Lights::Light(const EffectPlan& plan, float now, float share, Sparks& sparks, Cast& cast) const
{
    glm::mat4 pose = transform->Matrix();
    if (const Ref<Body> figure = FigureAbove(*object)) // the figure is drawn between its last two steps, so its lights must be, too
        pose[3] += glm::vec4(figure->Seen() - figure->transform->WorldPosition(), 0);
    const float life = std::fmod(now, plan.seconds) / plan.seconds,
                size = glm::length(glm::vec3(pose[0])) * this->size * (isCalm ? sparks.Calm(pose[3]) : 1);
    uint32_t seed = object->Id() * 31;
    for (const Keep<stage::Light>& light : plan.lights) {
        ++seed;
        if (life >= light->begin && life < light->end)
            light->Show({ sparks, cast, *object, pose, size, (life - light->begin) / (light->end - light->begin), now, share, seed });
    }
}

Ref<Body> Spot::Figure() const { return FigureAbove(object); }

}

namespace light {

using namespace stage;
using glm::vec3;

namespace {

constexpr float turn = glm::two_pi<float>();
constexpr float flat = .7f; // factor for the strength of large flat lights, so that the ground stays visible

/// Returns a point on a circle. Angle 0 is ahead, a quarter of a turn is to the left.
vec3 Around(float angle, float radius, float y = 0) { return { std::sin(angle) * radius, y, std::cos(angle) * radius }; }

/// Draws a part of a line. Streaks are thin at their ends, so neighbouring parts overlap.
void Join(const Spot& now, vec3 from, vec3 to, float width, vec3 color, float cover)
{
    const vec3 more = (to - from) * .3f;
    now.sparks.Streak(from - more, to + more, width * now.size, color, cover);
}

}

/// A flat ring on the ground.
class Ring : public Light {
public:
    void Show(const Spot& now) const override
    {
        now.sparks.Ring(now.Place(at + vec3(0, 0.05f, 0)), radius.At(now.age) * now.size, width.At(now.age) * now.size, Color(now),
            std::max(Cover(now), .45f * strength.At(now.age)));
    }

    Run radius { 1 }, width { 0.2f };
};

/// A filled circle on the ground.
class Disc : public Light {
public:
    void Show(const Spot& now) const override
    {
        now.sparks.Disc(now.Place(at + vec3(0, 0.045f, 0)), radius.At(now.age) * now.size, Color(now) * flat, Cover(now) * flat);
    }

    Run radius { 1 };
};

/// A flat strip on the ground around `at`. With the position and the size of a blow's hit box, it shows where the blow will land. Unless it
/// is narrow, it has a dark outline, because not everybody tells red from the colour of the ground.
class Lane : public Light {
public:
    void Show(const Spot& now) const override
    {
        const vec3 middle = at + vec3(0, 0.05f, 0), half = Around(glm::radians(turn), length.At(now.age) / 2);
        now.sparks.Lane(
            now.Place(middle - half), now.Place(middle + half), width.At(now.age) * now.size, Color(now) * flat, Cover(now) * flat);
        if (width.At(now.age) > 1)
            Outline(now, middle);
    }

    Run length { 4 }, width { 1 };
    float turn = 0; // degrees from ahead to the left

private:
    void Outline(const Spot& now, vec3 middle) const
    {
        constexpr float line = .2f, cover = .85f;
        const vec3 half = Around(glm::radians(turn), (length.At(now.age) - line) / 2),
                   side = Around(glm::radians(turn + 90), (width.At(now.age) - line) / 2);
        const vec3 corners[] { middle - half - side, middle + half - side, middle + half + side, middle - half + side };
        for (int i = 0; i < 4; ++i)
            now.sparks.Lane(now.Place(corners[i]), now.Place(corners[(i + 1) % 4]), line * now.size, vec3(.18f, .02f, .04f) * now.share,
                cover * now.share);
    }
};

/// A round light that faces the camera.
class Glow : public Light {
public:
    void Show(const Spot& now) const override { now.sparks.Glow(now.Place(at), size.At(now.age) * now.size, Color(now), Cover(now)); }

    Run size { 1 };
};

/// A star of thin rays that faces the camera.
class Star : public Light {
public:
    void Show(const Spot& now) const override
    {
        now.sparks.Star(now.Place(at), size.At(now.age) * now.size, Color(now), rays, now.Random() * turn);
    }

    Run size { 1 };
    int32_t rays = 4;
};

/// Sparks that fly out and sink.
class Burst : public Light {
public:
    void Show(const Spot& now) const override
    {
        now.sparks.Burst(now.Place(at), size * now.size, Color(now), count, now.age, int(now.seed));
    }

    float size = 1;
    int32_t count = 12;
};

/// An upright beam, such as a pillar of light.
class Beam : public Light {
public:
    void Show(const Spot& now) const override
    {
        const vec3 foot = now.Place(at);
        now.sparks.Streak(foot, foot + vec3(0, height.At(now.age) * now.size, 0), width.At(now.age) * now.size, Color(now), Cover(now));
    }

    Run height { 4 }, width { 0.3f };
};

/// The light of a projectile: a line that ends at the object, with a bright tip.
class Dart : public Light {
public:
    void Show(const Spot& now) const override
    {
        const vec3 head = now.Place(at), back = at - Around(glm::radians(turn), length.At(now.age), 0);
        now.sparks.Streak(now.Place(back), head, width.At(now.age) * now.size, Color(now), Cover(now));
        if (tip > 0)
            now.sparks.Glow(head, width.At(now.age) * tip * now.size, Color(now) * .7f);
    }

    Run length { 0.9f }, width { 0.05f };
    float tip = 4; // size of the tip, as a factor of the line's width
    float turn = 0; // degrees from ahead to the left
};

/// The trail of the weapon that the object's figure holds.
class Blade : public Light {
public:
    void Show(const Spot& now) const override
    {
        if (const Ref<Body> body = now.Figure())
            now.cast.Trail(now.sparks, body->AsActor(), seconds, Color(now));
    }

    float seconds = 0.14f; // how long the trail stays visible
};

/// An arc of light that sweeps around the object. `from` and `to` are in degrees from ahead to the left.
class Sweep : public Light {
public:
    void Show(const Spot& now) const override
    {
        // The head of the arc arrives early, and its tail starts late.
        const float head = glm::mix(from, to, std::min(now.age * 1.6f, 1.f)),
                    tail = glm::mix(from, to, std::max(now.age * 1.6f - .6f, 0.f));
        const int steps = std::max(14, int(std::abs(head - tail) / 8)); // enough for a full circle to look round
        std::vector<vec3> inner, outer;
        for (int i = 0; i <= steps; ++i) {
            const float angle = glm::radians(glm::mix(tail, head, float(i) / steps)), r = radius.At(now.age);
            const auto place = [&](float far) { return now.Place(at + Around(angle, far, std::sin(angle) * far * tilt)); };
            inner.push_back(place(r * (1 - width)));
            outer.push_back(place(r));
        }
        now.sparks.Trail(inner, outer, Color(now));
    }

    Run radius { 1.2f };
    float width = 0.5f; // as a share of the radius
    float from = -90, to = 90, tilt = 0;
};

/// Small lights that rise and fade without end.
class Motes : public Light {
public:
    void Show(const Spot& now) const override
    {
        for (int32_t i = 0; i < count; ++i) {
            const float angle = now.Random() * turn, far = std::sqrt(std::abs(now.Random())) * radius;
            const float risen = glm::fract(now.Random() + now.seconds * speed), light = std::sin(risen * glm::pi<float>());
            now.sparks.Glow(now.Place(at + Around(angle, far, risen * height)), size * now.size, Color(now) * light, Cover(now) * light);
        }
    }

    int32_t count = 12;
    float radius = 0.6f, height = 1.6f, size = 0.08f, speed = 1;
};

/// Streaks that circle the object and rise.
class Swirl : public Light {
public:
    void Show(const Spot& now) const override
    {
        constexpr int steps = 8;
        for (int32_t arm = 0; arm < arms; ++arm) {
            const float first = turn * (float(arm) / float(arms) + now.seconds * speed);
            const auto place = [&](int i) {
                const float share = float(i) / steps;
                return now.Place(at + Around(first + share * 2.2f, radius.At(now.age) * (1 - share * .25f), height * share));
            };
            for (int i = 0; i < steps; ++i)
                Join(now, place(i), place(i + 1), width, Color(now) * (.3f + .7f * float(i) / steps), Cover(now));
        }
    }

    int32_t arms = 3;
    Run radius { 1 };
    float height = 1.4f, width = 0.06f, speed = 1.5f;
};

/// A flash of lightning from above, which changes its shape 20 times a second.
class Bolt : public Light {
public:
    void Show(const Spot& now) const override
    {
        std::minstd_rand random(now.seed + uint32_t(now.seconds * 20));
        const auto next = [&] { return (float(random() % 2001) / 1000 - 1) * spread; };
        constexpr int steps = 7;
        vec3 from = now.Place(at + vec3(0, height, 0));
        for (int i = 1; i <= steps; ++i) {
            const float left = 1 - float(i) / steps;
            const vec3 to = now.Place(at + vec3(next() * std::min(left * 3, 1.f), height * left, next() * std::min(left * 3, 1.f)));
            Join(now, from, to, width, Color(now), Cover(now));
            from = to;
        }
        const float glow = width * 7 * now.size; // keeps the whole glow above the ground, which would cut it off
        now.sparks.Glow(from + vec3(0, glow, 0), glow, Color(now));
    }

    float height = 6, width = 0.09f, spread = 0.4f;
};

/// Flames on the ground.
class Flames : public Light {
public:
    void Show(const Spot& now) const override
    {
        for (int32_t i = 0; i < count; ++i) {
            const vec3 foot = at + Around(now.Random() * turn, std::sqrt(std::abs(now.Random())) * radius.At(now.age));
            const float beat = .6f + .4f * std::sin(now.seconds * 11 + now.Random() * turn),
                        high = height * beat * (.6f + .4f * now.Random());
            const vec3 lean(.12f * std::sin(now.seconds * 7 + float(i)), high, 0);
            now.sparks.Streak(now.Place(foot), now.Place(foot + lean), .14f * now.size, Color(now), Cover(now));
            now.sparks.Glow(now.Place(foot + vec3(0, high * .25f, 0)), .28f * now.size, Color(now) * .55f * beat);
        }
    }

    int32_t count = 12;
    Run radius { 1 };
    float height = 0.9f;
};

/// A dome of light over the object.
class Dome : public Light {
public:
    void Show(const Spot& now) const override
    {
        constexpr int rings = 5;
        const float r = radius.At(now.age), beat = .75f + .25f * std::sin(now.seconds * 6);
        for (int i = 0; i < rings; ++i) {
            const float angle = glm::half_pi<float>() * float(i) / rings;
            now.sparks.Ring(now.Place(at + vec3(0, std::sin(angle) * r, 0)), std::cos(angle) * r * now.size, .06f * now.size,
                Color(now) * beat, .3f * strength.At(now.age));
        }
        now.sparks.Glow(now.Place(at + vec3(0, r * .5f, 0)), r * 1.3f * now.size, Color(now) * .25f * beat);
    }

    Run radius { 0.9f };
};

}

DESCRIBE(light::Ring, radius, width)
DESCRIBE(light::Disc, radius)
DESCRIBE(light::Lane, length, width, turn)
DESCRIBE(light::Glow, size)
DESCRIBE(light::Star, size, rays)
DESCRIBE(light::Burst, size, count)
DESCRIBE(light::Beam, height, width)
DESCRIBE(light::Dart, length, width, tip, turn)
DESCRIBE(light::Blade, seconds)
DESCRIBE(light::Sweep, radius, width, from, to, tilt)
DESCRIBE(light::Motes, count, radius, height, size, speed)
DESCRIBE(light::Swirl, arms, radius, height, width, speed)
DESCRIBE(light::Bolt, height, width, spread)
DESCRIBE(light::Flames, count, radius, height)
DESCRIBE(light::Dome, radius)

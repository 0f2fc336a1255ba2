#include "platform/ui/lights.h"

#include "platform/world.h"

#include <cmath>

DESCRIBE(Glow, pulse)
DESCRIBE(Rays, count, spin)
DESCRIBE(Shine, every, seconds)
DESCRIBE(Sparks, kind, src, rate, burst, life, speed, aim, spread, weight, drag, size, grow, spin, color, mixed, stays, timing)

namespace {

constexpr float degree = 0.017453293f;

}

void Glow::Paint(theme::Painter& painter)
{
    const float breath = pulse > 0 ? 0.8f + 0.2f * float(std::sin(world.clock.RealNow() / pulse * 6.2831853)) : 1;
    painter.DrawGlow(Place().Middle(), glm::vec2(Place().w, Place().h) / 2.f, tint * breath);
}

void Rays::Paint(theme::Painter& painter)
{
    const float turned = float(std::fmod(world.clock.RealNow() * spin, 360.0));
    painter.DrawRays(Place().Middle(), std::min(Place().w, Place().h) / 2, count, turned, tint);
}

void Shine::OnEnable() { begun_ = world.clock.RealNow(); }

void Shine::Paint(theme::Painter& painter)
{
    const float share = float(std::fmod(world.clock.RealNow() - begun_, std::max(every, seconds))) / seconds;
    if (share >= 1)
        return;
    painter.Clip(Place());
    painter.DrawShine(Place(), share, tint);
    painter.Unclip();
}

void Sparks::OnEnable()
{
    chance_.seed(Id());
    Burst(burst);
}

void Sparks::Burst(int32_t count)
{
    for (int32_t i = 0; i < count; ++i)
        Emit();
}

/// Adds a particle at a random point of the box.
void Sparks::Emit()
{
    if (sparks_.size() >= Most)
        return;
    const float angle = (aim + Chance(-spread / 2, spread / 2)) * degree;
    const glm::vec2 half(std::max(0.f, w.points) / 2, std::max(0.f, h.points) / 2);
    // before the first layout, the written size is used
    const glm::vec2 room = Place().w > 0 ? glm::vec2(Place().w, Place().h) / 2.f : half;
    sparks_.push_back({
        .at = { Chance(-room.x, room.x), Chance(-room.y, room.y) },
        .way = glm::vec2(std::sin(angle), -std::cos(angle)) * speed * Chance(0.4f, 1),
        .turn = kind == theme::Light::Paper ? Chance(0, 360) : 0,
        .spin = Chance(-spin, spin),
        .age = 0,
        .life = life * Chance(0.6f, 1),
        .size = size * Chance(0.5f, 1),
        .color = int32_t(Chance(0, 1000)),
    });
}

void Sparks::OnFrame()
{
    if (timing != Timing::ByHand)
        Advance(timing == Timing::Real ? world.clock.RealDelta() : world.clock.Delta());
}

void Sparks::Advance(float seconds)
{
    // With `stays`, the particles keep their places on the screen when the widget moves.
    const glm::vec2 now = stays ? OnScreen().Middle() : glm::vec2(0), moved = now - std::exchange(seen_, now);
    if (moved != glm::vec2(0))
        for (Spark& spark : sparks_)
            spark.at -= moved;
    for (Spark& spark : sparks_) {
        spark.age += seconds;
        spark.way = spark.way * std::exp(-drag * seconds) + glm::vec2(0, weight * seconds);
        spark.at += spark.way * seconds;
        spark.turn += spark.spin * seconds;
    }
    std::erase_if(sparks_, [](const Spark& spark) { return spark.age >= spark.life; });
    // limited, because the device may have been asleep for days
    for (owed_ = std::min(owed_ + rate * seconds, float(Most)); owed_ >= 1; --owed_)
        Emit();
}

/// Returns the current colour of a particle. With `mixed`, a particle keeps its colour and becomes transparent at the end of its life.
theme::Color Sparks::ColorOf(const Spark& spark, const theme::Ramp& ramp) const
{
    const float share = spark.age / spark.life;
    if (!mixed)
        return theme::At(ramp, share);
    theme::Color color = ramp[size_t(spark.color) % ramp.size()];
    color.a *= std::min(1.f, (1 - share) * 5);
    return color;
}

void Sparks::Paint(theme::Painter& painter)
{
    const theme::Ramp ramp = theme::Current().RampOf(color.text, tint);
    if (!src.empty())
        return PaintPictures(painter, ramp);
    std::vector<theme::Spark> shown;
    shown.reserve(sparks_.size());
    for (const Spark& spark : sparks_) {
        const float share = spark.age / spark.life;
        shown.push_back({ Place().Middle() + spark.at, spark.size * (1 + (grow - 1) * share), spark.turn, ColorOf(spark, ramp) });
    }
    painter.DrawSparks(kind, shown);
}

void Sparks::PaintPictures(theme::Painter& painter, const theme::Ramp& ramp) const
{
    for (const Spark& spark : sparks_) {
        const float share = spark.age / spark.life;
        const glm::vec2 at = Place().Middle() + spark.at;
        const glm::vec2 scale((1 + (grow - 1) * share) * spark.size / size);
        painter.Enter(at, { .scale = scale, .turn = spark.turn, .alpha = ColorOf(spark, ramp).a });
        // always the same size, so that the cached picture can be used for all particles
        painter.DrawPicture(src, { at.x - size / 2, at.y - size / 2, size, size });
        painter.Leave();
    }
}

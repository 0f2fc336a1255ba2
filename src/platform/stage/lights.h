#pragma once

#include "platform/stage/hue.h"
#include "platform/stage/set.h"

#include "platform/text/library.h"

#include <random>

/// Effects that texts describe: blows, shots, shields, flames.
///
///     effect Quake 0.6                      // seconds; "loop" at the end begins anew until somebody takes it away
///       Ring radius=0.3,3 width=0.4,0.1 color=gold
///       Burst count=14 size=1.5 begin=0.1   // parts of its life
namespace stage {

/// A number that runs from one value to another while its light lives, or stays: "0.3,3" or "2".
struct Run {
    Run(float from = 0)
        : Run(from, from)
    {
    }
    Run(float from, float to)
        : from(from)
        , to(to)
    {
    }
    static Run Read(std::string_view text);
    std::string Write() const;
    float At(float age) const { return from + (to - from) * age; }

    float from, to;
};

/// Where and when a light shows.
struct Spot {
    glm::vec3 Place(glm::vec3 inside) const { return pose * glm::vec4(inside, 1); }
    /// From -1 to 1; the same in every picture of this effect.
    float Random() const { return float(random() % 2001) / 1000 - 1; }

    Sparks& sparks;
    Cast& cast;
    const GameObject& object;
    glm::mat4 pose;
    float size; // of the object
    float age; // of this light, from 0 to 1
    float seconds; // of the effect
    uint32_t seed;
    mutable std::minstd_rand random { seed };
};

/// One line of an effect. A new kind of light is a class in namespace `light` with a DESCRIBE line.
class Light : public Object {
public:
    virtual void Show(const Spot& now) const = 0;

    glm::vec3 at { 0 }; // seen from the object
    Hue color;
    Run strength { 1, 0 };
    float cover = 0; // of what is behind it; light alone is lost before a pale ground
    float begin = 0, end = 1;

protected:
    glm::vec3 Color(const Spot& now) const { return color * strength.At(now.age); }
    float Cover(const Spot& now) const { return cover * std::min(strength.At(now.age), 1.f); }
};

struct EffectPlan {
    static constexpr std::string_view kind = "effect";
    explicit EffectPlan(const text::Line& line);
    void Check() const { }

    float seconds = 1;
    bool isLoop = false;
    std::vector<Keep<Light>> lights;
};
extern text::Library<EffectPlan> effects;

/// Shows an effect at its object, and grows older with the game.
class Lights : public Effect {
public:
    /// Begins anew. An unknown one shows nothing and leaves a line in the log.
    void Show(std::string_view name);
    bool IsOver() const { return !plan_ || (!plan_->isLoop && age >= plan_->seconds); }
    void Light(Sparks& sparks, Cast& cast, float time) override;

    std::string effect; // shown from the start
    float speed = 1;
    float age = 0; // seconds

private:
    void OnStart() override;
    void OnFrame() override;

    const EffectPlan* plan_ = nullptr;
};

}

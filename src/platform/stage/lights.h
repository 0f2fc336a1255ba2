#pragma once

#include "platform/stage/hue.h"
#include "platform/stage/set.h"

#include "platform/text/library.h"

#include <limits>
#include <map>
#include <random>

/// Effects that texts describe: blows, shots, shields, flames. An effect can have states, which others make it go over to.
///
///     effect Quake 0.6                      // seconds; "loop" at the end begins anew until somebody takes it away
///       Ring radius=0.3,3 width=0.4,0.1 color=gold
///       Burst count=14 size=1.5 begin=0.1   // parts of its life
///       state Exit 0.3                      // lights of its own
///         Ring radius=3,0 color=gold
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
    /// Returns the figure that the effect hangs on, if any.
    Ref<Body> Figure() const;
    /// From -1 to 1; the same in every picture of this effect.
    float Random() const { return float(random() % 2001) / 1000 - 1; }

    Sparks& sparks;
    Cast& cast;
    const GameObject& object;
    glm::mat4 pose;
    float size; // of the object
    float age; // of this light, from 0 to 1
    float seconds; // of the effect
    float share; // of its light, while it goes over to another state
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
    glm::vec3 Color(const Spot& now) const { return color * strength.At(now.age) * now.share; }
    float Cover(const Spot& now) const { return cover * std::min(strength.At(now.age), 1.f) * now.share; }
};

struct EffectPlan {
    static constexpr std::string_view kind = "effect";
    explicit EffectPlan(const text::Line& line);
    void Check() const { }

    float seconds = 1;
    bool isLoop = false;
    std::vector<Keep<Light>> lights;
    std::map<std::string, Ptr<const EffectPlan>, std::less<>> states;
};
extern text::Library<EffectPlan> effects;

/// Shows an effect at its object, and grows older with the game.
class Lights : public Effect {
public:
    /// Begins anew. An unknown one shows nothing and leaves a line in the log.
    void Show(std::string_view name);
    bool IsOver() const { return !plan_ || age >= (plan_->isLoop ? last_ : plan_->seconds); }
    /// Whether it repeats itself until somebody ends it.
    bool Lasts() const { return plan_ && plan_->isLoop && std::isinf(last_); }
    bool HasState(std::string_view state) const { return whole_ && whole_->states.contains(state); }
    /// Goes over to a state of the effect within so many seconds. An effect without it stays as it is.
    void Go(std::string_view state, float fade = 0, float from = 0);
    /// Whether an effect that repeats itself goes on. Otherwise it ends with its first round.
    void Repeats(bool repeats);
    void Light(Sparks& sparks, Cast& cast, float time) override;

    std::string effect; // shown from the start
    float speed = 1;
    float age = 0; // seconds
    float size = 1; // of its lights, beside that of the object

private:
    void OnStart() override;
    void OnFrame() override;

    void Light(const EffectPlan& plan, float now, float share, Sparks& sparks, Cast& cast) const;

    const EffectPlan *whole_ = nullptr, *plan_ = nullptr; // the effect, and what of it is shown
    const EffectPlan* former_ = nullptr; // the state that it leaves
    float formerAge_ = 0, fadeFrom_ = 0, fade_ = 0;
    float last_ = std::numeric_limits<float>::infinity(); // the age at which it stops to repeat itself
};

}

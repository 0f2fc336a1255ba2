#pragma once

#include "platform/stage/hue.h"
#include "platform/stage/set.h"

#include "platform/text/library.h"

#include <limits>
#include <map>
#include <random>

/// Light effects that content texts describe, such as blows, shots, shields and flames. An effect can have several states, between which
/// code can switch.
///
///     effect Quake 0.6                      // duration in seconds; with "loop" at the end, it repeats until it is stopped
///       Ring radius=0.3,3 width=0.4,0.1 color=gold
///       Burst count=14 size=1.5 begin=0.1   // begins after a tenth of the duration
///       state Exit 0.3                      // another state, with lights of its own
///         Ring radius=3,0 color=gold
namespace stage {

/// A number that changes during the life of its light, from one value to another ("0.3,3"), or that stays the same ("2").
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

/// The position, size and age with which a light is drawn in a frame.
struct Spot {
    glm::vec3 Place(glm::vec3 inside) const { return pose * glm::vec4(inside, 1); }
    /// Returns the figure that the effect is attached to, or null.
    Ref<Body> Figure() const;
    /// Returns a random number from -1 to 1. The sequence is the same in each frame, so that the effect doesn't flicker.
    float Random() const { return float(random() % 2001) / 1000 - 1; }

    Sparks& sparks;
    Cast& cast;
    const GameObject& object;
    glm::mat4 pose;
    float size; // scale of the object
    float age; // age of this light, from 0 to 1
    float seconds; // age of the whole effect
    float share; // weight of the effect's current state, less than 1 while it fades to another one
    uint32_t seed;
    mutable std::minstd_rand random { seed };
};

/// One line of an effect. A new kind of light is a class in namespace `light` with a DESCRIBE line.
class Light : public Object {
public:
    /// Draws the light as it is at this moment.
    virtual void Show(const Spot& now) const = 0;

    glm::vec3 at { 0 }; // relative to the object
    Hue color;
    Run strength { 1, 0 };
    float cover = 0; // how much of the background it hides, because pure light can't be seen before a bright ground
    float begin = 0, end = 1; // when it begins and ends, as shares of the effect's duration

protected:
    glm::vec3 Color(const Spot& now) const { return color * strength.At(now.age) * now.share; }
    float Cover(const Spot& now) const { return cover * std::min(strength.At(now.age), 1.f) * now.share; }
};

/// The description of an effect, or of one of its states.
struct EffectPlan {
    static constexpr std::string_view kind = "effect";
    /// Reads an effect: its length in seconds, and from the lines below it its lights and states.
    explicit EffectPlan(const text::Line& line);
    void Check() const { }

    float seconds = 1;
    bool isLoop = false;
    std::vector<Keep<Light>> lights;
    std::map<std::string, Ptr<const EffectPlan>, std::less<>> states;
};
extern text::Library<EffectPlan> effects;

/// Shows an effect at the position of its object.
class Lights : public Effect {
public:
    /// Starts an effect from its beginning. For an unknown name, shows nothing and writes a line to the log.
    void Show(std::string_view name);
    bool IsOver() const { return !plan_ || age >= (plan_->isLoop ? last_ : plan_->seconds); }
    /// Returns whether the effect repeats without end, until Repeats(false) is called.
    bool Lasts() const { return plan_ && plan_->isLoop && std::isinf(last_); }
    bool HasState(std::string_view state) const { return whole_ && whole_->states.contains(state); }
    /// Fades to a state of the effect within `fade` seconds. `from` is the position in seconds at which that state begins. If the effect
    /// has no such state, nothing changes.
    void Go(std::string_view state, float fade = 0, float from = 0);
    /// Says whether a looping effect repeats without end. If not, it ends after its first pass.
    void Repeats(bool repeats);
    void Light(Sparks& sparks, Cast& cast, float time) override;

    std::string effect; // the name of the effect that is shown from the start
    float speed = 1;
    float age = 0; // in seconds
    float size = 1; // factor for the size of the lights, in addition to the object's scale
    bool isCalm = false; // whether it looks no larger in a close-up, where many in a row would fill the picture with flashes

private:
    void OnStart() override;
    void OnFrame() override;

    void Light(const EffectPlan& plan, float now, float share, Sparks& sparks, Cast& cast) const;

    const EffectPlan *whole_ = nullptr, *plan_ = nullptr; // the effect, and its current state
    const EffectPlan* former_ = nullptr; // the state that fades out
    // age of the former state at the change, age at which the new one began, and length of the fade
    float formerAge_ = 0, fadeFrom_ = 0, fade_ = 0;
    float last_ = std::numeric_limits<float>::infinity(); // the age at which it ends, if it loops
};

}

#pragma once

#include "platform/clock.h"
#include "platform/ui/painter.h"
#include "platform/ui/widget.h"

#include <random>

// Light for moments that matter: it is laid over what is there, takes no touches and no room of its own.
//
//     <Box at="center" w="600" h="600">
//       <Rays tint="gold@60"/>
//       <Glow tint="gold" pulse="1.2"/>
//       <Sparks kind="Glint" rate="12" color="white gold gold@0"/>
//     </Box>

/// A soft round light as large as its box.
class Glow : public Widget {
public:
    float pulse = 0; // seconds from one breath to the next; 0 is steady

protected:
    void Paint(theme::Painter& painter) override;
};

/// Beams from the middle of its box to its border, which turn slowly.
class Rays : public Widget {
public:
    int32_t count = 12;
    float spin = 14; // degrees a second

protected:
    void Paint(theme::Painter& painter) override;
};

/// A glint that runs over its box from time to time: for buttons that want to be pressed, and for titles.
class Shine : public Widget {
public:
    float every = 3, seconds = 0.7f; // from one to the next, and across

protected:
    void OnEnable() override;
    void Paint(theme::Painter& painter) override;

private:
    double begun_ = 0;
};

/// Small things that fly: sparks, stars, rings, paper. They begin somewhere in its box.
class Sparks : public Widget {
public:
    theme::Light kind = theme::Light::Dot;
    std::string src; // pictures in place of light, such as "money/gold"
    float rate = 0; // a second
    int32_t burst = 0; // at once, whenever it is switched on
    float life = 1; // seconds; each lives a little longer or shorter
    float speed = 60; // points a second, each a little more or less
    float aim = 0; // degrees, clockwise from "up"
    float spread = 360; // how far from there they may fly
    float weight = 0; // how it pulls them down, in points a second, a second
    float drag = 0; // share of the speed that is lost in a second
    float size = 14, grow = 0; // and the size at the end as a share of that
    float spin = 0; // degrees a second, to either side
    theme::Fill color = "white white@0"; // from birth to death
    bool mixed = false; // or each has one of them all its life
    bool stays = false; // where it was born, while the element moves on: a trail
    Timing timing = Timing::Game;

    void Burst(int32_t count);
    /// Lets time pass for them, for those who count it themselves.
    void Advance(float seconds);
    void Clear() { sparks_.clear(); }
    size_t Count() const { return sparks_.size(); }

    static constexpr size_t Most = 400;

protected:
    void OnEnable() override;
    void OnDisable() override { Clear(); }
    void OnFrame() override;
    void Paint(theme::Painter& painter) override;

private:
    struct Spark {
        glm::vec2 at, way; // from the middle of the box
        float turn, spin, age, life, size;
        int32_t color;
    };
    void Emit();
    float Chance(float least, float most) { return std::uniform_real_distribution<float>(least, most)(chance_); }
    theme::Color ColorOf(const Spark& spark, const theme::Ramp& ramp) const;
    void PaintPictures(theme::Painter& painter, const theme::Ramp& ramp) const;

    std::vector<Spark> sparks_;
    glm::vec2 seen_ { 0 }; // where the element was
    std::minstd_rand chance_; // its own: what only glitters must not change what the rules draw
    float owed_ = 0;
};

#pragma once

#include "platform/clock.h"
#include "platform/ui/painter.h"
#include "platform/ui/widget.h"

#include <random>

// Light effects for important moments. They are drawn over other elements, receive no touches and take no space in the layout.
//
//     <Box at="center" w="600" h="600">
//       <Rays tint="gold@60"/>
//       <Glow tint="gold" pulse="1.2"/>
//       <Sparks kind="Glint" rate="12" color="white gold gold@0"/>
//     </Box>

/// A soft round light that fills its box.
class Glow : public Widget {
public:
    float pulse = 0; // period of its pulsation in seconds; 0 is steady

protected:
    void Paint(theme::Painter& painter) override;
};

/// Slowly rotating beams from the centre of its box to its border.
class Rays : public Widget {
public:
    int32_t count = 12;
    float spin = 14; // degrees a second

protected:
    void Paint(theme::Painter& painter) override;
};

/// A reflection that moves across its box from time to time, for titles and for buttons that should be noticed.
class Shine : public Widget {
public:
    float every = 3, seconds = 0.7f; // interval, and duration of one reflection

protected:
    void OnEnable() override;
    void Paint(theme::Painter& painter) override;

private:
    double begun_ = 0;
};

/// A particle effect: sparks, stars, rings, paper. Particles start at random points of its box.
class Sparks : public Widget {
public:
    theme::Light kind = theme::Light::Dot;
    std::string src; // pictures instead of light, such as "money/gold"
    float rate = 0; // particles per second
    int32_t burst = 0; // particles emitted at once whenever it is enabled
    float life = 1; // lifetime in seconds, with a small random variation
    float speed = 60; // in units per second, with a small random variation
    float aim = 0; // direction in degrees, clockwise from "up"
    float spread = 360; // angle of the cone around that direction
    float weight = 0; // downward acceleration in units per second squared
    float drag = 0; // fraction of the speed that is lost in each second
    float size = 14, grow = 0; // initial size, and final size relative to it
    float spin = 0; // rotation in degrees per second, in a random direction
    theme::Fill color = "white white@0"; // colours over the lifetime
    bool mixed = false; // each particle keeps one of the colours instead
    bool stays = false; // particles stay behind when the element moves, which makes a trail
    Timing timing = Timing::Game;

    void Burst(int32_t count);
    /// Advances the particles, for callers that control the time themselves.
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
        glm::vec2 at, way; // relative to the centre of the box
        float turn, spin, age, life, size;
        int32_t color;
    };
    void Emit();
    float Chance(float least, float most) { return std::uniform_real_distribution<float>(least, most)(chance_); }
    theme::Color ColorOf(const Spark& spark, const theme::Ramp& ramp) const;
    void PaintPictures(theme::Painter& painter, const theme::Ramp& ramp) const;

    std::vector<Spark> sparks_;
    glm::vec2 seen_ { 0 }; // position of the element in the last frame, if `stays` is set
    std::minstd_rand chance_; // a generator of its own: decoration must not change the random numbers of the game's rules
    float owed_ = 0; // particles that are due; the fraction is kept for the next frame
};

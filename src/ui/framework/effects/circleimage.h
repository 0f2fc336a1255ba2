#pragma once

#include "platform/ui/widgets.h"

/// A picture that code can replace by another one for a while.
class BaseImage : public Image {
public:
    std::string overrideSprite;

    const std::string& Sprite() const { return overrideSprite.empty() ? src : overrideSprite; }

protected:
    void Paint(theme::Painter& painter) override;
};

/// A picture that is clipped to a disc, a ring or a sector, for faces and progress displays: `<CircleImage src="head/anna"
/// size="84" segements="40" fillPercent="0.75"/>`. Only the visible part reacts to touches.
class CircleImage : public BaseImage {
public:
    float fillPercent = 1; // visible part, anticlockwise from the right
    bool fill = true; // true for a disc, false for a ring
    float thickness = 5; // the width of the ring
    int32_t segements = 8; // number of straight edges of the full circle

protected:
    void Paint(theme::Painter& painter) override;
    bool Covers(glm::vec2 point) const override;

private:
    using Outline = std::vector<glm::vec2>;
    Outline Around(float radius) const;
    float Radius() const { return Place().w / 2; }
    float Hole() const { return fill ? 0 : Radius() - std::clamp(thickness, 0.f, Radius()); }
    static bool IsInside(glm::vec2 point, const Outline& outline);
};

#pragma once

#include "platform/ui/widget.h"

/// A filled shape. Its corners are shares of the size of its box, from the top left: `outline->corners = { { .5f, 0 }, { 1, 1 }, { 0, 1 }
/// }`. Straight lines from the middle of the box must reach all of them inside the shape.
class Outline : public Widget {
public:
    std::vector<glm::vec2> corners;

protected:
    void Paint(theme::Painter& painter) override;
};

/// A regular polygon, or a radar chart: the distance of each corner from the middle is its value, from 0 to 1. `<Radar id="radar"
/// tint="gold"/>`
class Radar : public Outline {
public:
    /// Sets the values, beginning with the corner at the top and going clockwise.
    void Values(const std::vector<float>& values);

    int32_t count = 5; // the number of corners until there are values

private:
    void OnCreate() override { Values(std::vector<float>(size_t(count), 1)); }
};

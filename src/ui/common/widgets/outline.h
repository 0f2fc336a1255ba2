#pragma once

#include "platform/ui/widget.h"

/// A filled shape whose corners are shares of its box, seen from its middle: `outline->corners = { { .5f, 0 }, { 1, 1 }, { 0, 1 } }`.
class Outline : public Widget {
public:
    std::vector<glm::vec2> corners;

protected:
    void Paint(theme::Painter& painter) override;
};

/// A regular shape, or a radar: each corner lies as far from the middle as its value says. `<Radar id="radar" tint="gold"/>`
class Radar : public Outline {
public:
    void Values(const std::vector<float>& values);

    int32_t count = 5; // of corners until there are values

private:
    void OnCreate() override { Values(std::vector<float>(size_t(count), 1)); }
};

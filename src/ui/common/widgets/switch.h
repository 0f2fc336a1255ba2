#pragma once

#include "platform/ui/widgets.h"

/// A switch whose knob slides to the left or right.
class Switch : public Toggle {
protected:
    glm::vec2 Content(float) override { return { 62, 30 }; }
    void Paint(theme::Painter& painter) override;
    void OnStart() override { knob_ = On() ? 1 : 0; }
    void OnFrame() override;

private:
    float knob_ = 0; // the position of the knob, from 0 (off) to 1 (on)
};

#pragma once

#include "platform/ui/widgets.h"

namespace Town {

/// The stick of the main screen. It comes to the finger wherever that lands on its area.
class TownStick : public Box {
protected:
    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2) const override { return true; }
    void OnCreate() override;
    void OnDown(const Touch& touch) override;
    void OnUp(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { Rest(); }
    void OnDisable() override { Rest(); }

private:
    void Rest();

    Ref<Widget> base, thumb;
    glm::vec2 start_ { 0 };
};

/// Figures and buildings that stand between the camera and the player's figure let it be seen.
class SeeThrough : public Component {
private:
    void OnAfterFrame() override;
};

}

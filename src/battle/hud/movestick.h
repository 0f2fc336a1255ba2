#pragma once

#include "platform/ui/widgets.h"

namespace M::Battle {

/// The stick that moves the hero. It comes to the finger wherever that lands on its area, and returns home afterwards.
class MoveStick : public Box {
protected:
    bool TakesPress() const override { return true; }
    bool TakesDrag(glm::vec2) const override { return true; }
    void OnDown(const Touch& touch) override;
    void OnUp(const Touch& touch) override;
    void OnDrag(const Touch& touch) override { Push(touch); }
    void OnDragEnd(const Touch&) override { Rest(); }
    void OnDisable() override { Rest(); }

private:
    void Push(const Touch& touch);
    void Rest();

    Ref<Widget> base, thumb;
    glm::vec2 start_ { 0 };
};

}

/*
 * Animates widgets by their shift from the layout place. The two methods named in DESCRIBE destroy
 * the object at the end, while moveTo keeps it and leaves the rest to its callback.
 */
#include "ui/common/awards/movemoney.h"

#include "platform/ui/widget.h"
#include "platform/world.h"

DESCRIBE(MoveGold, moveGetGold)
DESCRIBE(MoveSpar, moveGetSpar)

namespace {

/// Moves a widget away and then destroys it. `to` is the distance from its place in the layout.
void MoveAway(Component& mover, glm::vec2 to)
{
    mover.object->Active(true);
    const auto widget = mover.object->Find<Widget>();
    mover.world.tweens.To(*widget, &Widget::shift, to, 1.5).Then(*widget, [widget] { widget->object->Destroy(); });
}

}

void MoveGold::moveGetGold(float moveX, float moveY) { MoveAway(*this, { moveX, moveY }); }
void MoveSpar::moveGetSpar(float moveX, float moveY) { MoveAway(*this, { moveX, moveY }); }

void MoveSpar::moveTo(glm::vec2 start, glm::vec2 end, float time, float delayTimer, std::function<void()> callback)
{
    object->Active(true);
    const auto widget = object->Find<Widget>();
    // Set before the tween begins, so the widget already waits at `start` during the delay. With a
    // delay of 0.5 and a time of 1, it arrives after 1.5 seconds.
    widget->shift = start;
    auto& tween = world.tweens.To(*widget, &Widget::shift, end, time).Delay(delayTimer);
    if (callback)
        tween.Then(*this, std::move(callback));
}

#pragma once

#include "platform/clock.h"
#include "platform/ui/widget.h"

/// What was clicked last. Fingers press twice, and the second press is meant for the same thing. So it does nothing if the first one has
/// asked the server for something, or if what was clicked has gone, such as with its window: it isn't for what lay below or came up in its
/// place. `Request` and `SocketController::api` say when a click has asked; screens needn't.
class LastClick {
public:
    explicit LastClick(World&) { }

    void Note(Widget& widget, glm::vec2 place, const Clock& clock)
    {
        widget_ = widget;
        place_ = place;
        clickedAt_ = since_ = clock.RealNow();
        isUsedUp_ = isAwaited_ = false;
    }

    /// The click has asked the server for something. Does nothing for a click older than a second: then a timer asks.
    void UseUp(const Clock& clock)
    {
        if (clock.RealNow() - clickedAt_ <= 1)
            isUsedUp_ = isAwaited_ = true;
    }

    /// The answer is there. A press that comes right now isn't meant for what it has changed, so the time runs from here. Does nothing if
    /// somebody else has asked.
    void Answered(const Clock& clock)
    {
        if (std::exchange(isAwaited_, false))
            since_ = clock.RealNow();
    }

    /// Lets the next press count in any case.
    void Free() { isUsedUp_ = isAwaited_ = false; }

    /// Returns whether a press is the second half of a double one, and does nothing. It may have come at any time since the last frame.
    bool IsEcho(glm::vec2 place, const Clock& clock) const
    {
        constexpr double twice = 0.3; // seconds
        constexpr float near = 32; // half a thumb
        const bool isSoon = clock.RealNow() - clock.RealDelta() - since_ < twice;
        return isSoon && glm::distance(place, place_) < near && (isUsedUp_ || !(widget_ && widget_->object->ActiveInScene()));
    }

private:
    Ref<Widget> widget_;
    glm::vec2 place_ {};
    double clickedAt_ = -2, since_ = -2; // real time
    bool isUsedUp_ = false, isAwaited_ = false;
};

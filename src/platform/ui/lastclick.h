#pragma once

#include "platform/clock.h"
#include "platform/ui/widget.h"

/// The last click. Players often press twice, and mean the same thing. So a second press at the same place is ignored if the first one has
/// sent a request to the server, or if the clicked widget has disappeared, as with its window, or is covered by what it has opened;
/// otherwise it would hit whatever has appeared in that place. `Request` and `SocketController::api` report requests; screens needn't do
/// anything.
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

    /// Called when a request is sent to the server. If the last click is older than a second, the request isn't its result, and nothing
    /// happens.
    void UseUp(const Clock& clock)
    {
        if (clock.RealNow() - clickedAt_ <= 1)
            isUsedUp_ = isAwaited_ = true;
    }

    /// Called when the server has answered. A press right afterwards isn't meant for what the answer has changed on the screen, so the time
    /// for a second press starts again. Does nothing if the click hasn't sent a request.
    void Answered(const Clock& clock)
    {
        if (std::exchange(isAwaited_, false))
            since_ = clock.RealNow();
    }

    /// Makes the next press count in any case.
    void Free() { isUsedUp_ = isAwaited_ = false; }

    glm::vec2 Place() const { return place_; }

    /// Returns whether a press is the second half of a double press, and must be ignored. `there` is the widget that it reaches, or null if
    /// that isn't at Place(). The press may have happened at any time since the last frame, so the length of the frame is subtracted.
    bool IsEcho(glm::vec2 place, const Clock& clock, const Widget* there = nullptr) const
    {
        constexpr double twice = 0.3; // seconds
        constexpr float near = 32; // half the width of a thumb
        const bool isSoon = clock.RealNow() - clock.RealDelta() - since_ < twice;
        const bool isGone = !(widget_ && widget_->object->ActiveInScene());
        // If it has left that place, as the rows of a list do, the next press is meant for what has followed it.
        const bool isCovered = !isGone && there && there != widget_.Get() && widget_->OnScreen().Has(place_);
        return isSoon && glm::distance(place, place_) < near && (isUsedUp_ || isGone || isCovered);
    }

private:
    Ref<Widget> widget_;
    glm::vec2 place_ {};
    double clickedAt_ = -2, since_ = -2; // real time
    bool isUsedUp_ = false, isAwaited_ = false;
};

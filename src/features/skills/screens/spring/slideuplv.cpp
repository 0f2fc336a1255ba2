#include "features/skills/screens/spring/slideuplv.h"

#include "platform/world.h"

DESCRIBE(SlideUpLV)

void SlideUpLV::setData(
    float numTotal, float curr, float time, float endValue, std::function<void(float)> CB, std::function<void()> Complete)
{
    barsLeft_ = numTotal;
    fullness_ = curr;
    time_ = time;
    endValue_ = endValue;
    CB_ = std::move(CB);
    Complete_ = std::move(Complete);
}

/// Fills the bar step by step. Each level fills it once and begins with an empty one.
void SlideUpLV::OnFrame()
{
    if (!Complete_)
        return;
    if (barsLeft_ > 0) {
        const float step = world.clock.Delta() / time_;
        if (fullness_ >= 1)
            fullness_ = 0;
        barsLeft_ -= step;
        fullness_ += step;
        if (barsLeft_ > 0 && CB_)
            CB_(fullness_);
    }
    if (barsLeft_ > 0)
        return;
    if (CB_)
        CB_(endValue_);
    std::exchange(Complete_, nullptr)();
}

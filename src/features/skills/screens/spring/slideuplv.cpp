#include "features/skills/screens/spring/slideuplv.h"

#include "platform/world.h"

DESCRIBE(SlideUpLV)

void SlideUpLV::setData(
    float numTotal, float curr, float time, float endValue, std::function<void(float)> CB, std::function<void()> Complete)
{
    numTotal_ = numTotal;
    numCurrCB_ = curr;
    time_ = time;
    endValue_ = endValue;
    CB_ = std::move(CB);
    Complete_ = std::move(Complete);
}

void SlideUpLV::OnFrame()
{
    if (!Complete_)
        return;
    if (numTotal_ > 0) {
        const float step = world.clock.Delta() / time_;
        if (numCurrCB_ >= 1)
            numCurrCB_ = 0;
        numTotal_ -= step;
        numCurrCB_ += step;
        if (numTotal_ > 0 && CB_)
            CB_(numCurrCB_);
    }
    if (numTotal_ > 0)
        return;
    if (CB_)
        CB_(endValue_);
    std::exchange(Complete_, nullptr)();
}

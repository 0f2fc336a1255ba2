#pragma once

#include "platform/component.h"

#include <functional>

/// Runs a value up like a level bar: from where it is to 1, again from 0, and so on until the whole way is gone. One bar takes a given
/// time.
class SlideUpLV : public Component {
public:
    /// `numTotal` is the way in whole bars. `CB` hears of each new fill, at last of `endValue`; then `Complete` runs.
    void setData(float numTotal, float curr, float time, float endValue, std::function<void(float)> CB, std::function<void()> Complete);
    bool IsRunning() const { return bool(Complete_); }

private:
    void OnFrame() override;

    float barsLeft_ = 0, fullness_ = 0, time_ = 1, endValue_ = 0;
    std::function<void(float)> CB_;
    std::function<void()> Complete_;
};

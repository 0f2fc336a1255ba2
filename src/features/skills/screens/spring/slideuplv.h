#pragma once

#include "platform/component.h"

#include <functional>

/// Animates a value like an experience bar: it rises from the present value to 1, begins again at 0, and so on, until the whole distance is
/// covered. Filling one whole bar takes `time` seconds.
class SlideUpLV : public Component {
public:
    /// `numTotal` is the distance in whole bars, and `curr` the initial value. `CB` is called with each new value, and at the end with
    /// `endValue`. Then `Complete` is called.
    void setData(float numTotal, float curr, float time, float endValue, std::function<void(float)> CB, std::function<void()> Complete);
    bool IsRunning() const { return bool(Complete_); }

private:
    void OnFrame() override;

    float barsLeft_ = 0, fullness_ = 0, time_ = 1, endValue_ = 0;
    std::function<void(float)> CB_;
    std::function<void()> Complete_;
};

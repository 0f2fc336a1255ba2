#pragma once

#include "platform/component.h"

#include <string>

/// On a label: how long it is until a moment on the server's clock, told anew each second.
/// `<Label id="txtTime"><Countdown id="timer" over="OnOver"/></Label>`, then `timer->Until(activity->endtime)`.
class Countdown : public Component {
public:
    void Until(int32_t serverTime);
    void Stop() { until_ = 0; }
    int32_t Left() const;

    /// As Func::dateFormat writes it; "two" for the two largest units, "long" for them above one day and "h:m:s" below.
    std::string format = "h:m:s";
    /// What stands around it: "Ends in {0}". Empty for the time alone.
    std::string pattern;
    /// Raised once, when the time is over.
    Signal<> over;

private:
    void OnFrame() override;
    void Show();

    int32_t until_ = 0, shown_ = -1;
};

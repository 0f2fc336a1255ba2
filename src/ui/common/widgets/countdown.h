#pragma once

#include "platform/component.h"

#include <string>

/// Shows in a label how long it is until a moment on the server's clock, and updates that each second. `<Label id="txtTime"><Countdown
/// id="timer" over="OnOver"/></Label>`, then `timer->Until(activity->endtime)`.
class Countdown : public Component {
public:
    void Until(int32_t serverTime);
    void Stop() { until_ = 0; }
    int32_t Left() const;

    /// A format of Func::dateFormat. Or "two" for the two largest units, or "long", which means "two" for more than a day and "h:m:s" for
    /// less.
    std::string format = "h:m:s";
    /// The text around the time, such as "Ends in {0}". If it is empty, only the time is shown.
    std::string pattern;
    /// Emitted once, when the time is over.
    Signal<> over;

private:
    void OnFrame() override;
    void Show();

    int32_t until_ = 0, shown_ = -1;
};

#pragma once

#include "core/action.h"
#include "platform/component.h"

/// One countdown of the global timer. It steps about once a second by real time, by all that has passed
/// since, so that it is right after the program was held up.
class TimerClass {
public:
    using Step = Action<float, const std::string&>;

    TimerClass(float time, Step perHandler)
        : time(time)
        , perHandler(std::move(perHandler))
        , max_(time)
    {
    }

    /// Raised at the end, while the timer is still registered.
    Event<TimerClass&> TimeEndEvent;
    /// Raised when it is gone, so that a handler may start it anew under the same key.
    Event<TimerClass&> TimeAfterEndEvent;

    const std::string& Key() const { return key; }
    /// Makes it count up, and end there.
    void Max(float max);

    float time;
    Step perHandler;

private:
    friend class GlobalTimer;

    /// True when the end is reached.
    bool Advance(double now);

    std::string key;
    double lastTime = 0;
    float max_;
    float sign = -1;
    bool cancelled = false;
};

/// Countdowns by key that go on while screens open and close:
/// `if (!timer.AddTimer("DrawHeroCard", seconds, step)) timer.GetTimer("DrawHeroCard")->TimeEndEvent.Add(...);`
class GlobalTimer : public Component {
public:
    /// Starts a countdown; true when one of that key was running and goes on from the new time.
    bool AddTimer(const std::string& key, float time, TimerClass::Step perHandler);
    /// Starts a timer of your own. A key that is taken throws.
    void Start(const std::string& key, Ptr<TimerClass> timer);
    /// Returns null if there is no such timer.
    Ptr<TimerClass> GetTimer(const std::string& key) const;
    /// Removes a timer without raising its end events.
    void CancelTimer(const std::string& key);

private:
    void OnFrame() override;
    void OnDestroy() override { timers_.clear(); }

    std::vector<Ptr<TimerClass>> timers_; // in the order started
};

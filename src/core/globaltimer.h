#pragma once

#include "core/action.h"
#include "platform/component.h"

/// One countdown of the global timer. It is updated about once a second with the real time that has passed, so it stays correct even if the
/// program was suspended.
class TimerClass {
public:
    using Step = Action<float, const std::string&>;

    TimerClass(float time, Step perHandler)
        : time(time)
        , perHandler(std::move(perHandler))
        , max_(time)
    {
    }

    /// Called at the end, while the timer is still registered.
    Event<TimerClass&> TimeEndEvent;
    /// Called after the timer was removed, so that the function can start a new one with the same key.
    Event<TimerClass&> TimeAfterEndEvent;

    const std::string& Key() const { return key; }
    /// Makes the timer count up, and end at this number of seconds.
    void Max(float max);

    float time; // in seconds: what is left, or what has passed if the timer counts up
    Step perHandler; // called about once a second

private:
    friend class GlobalTimer;

    /// Updates the time. Returns true when the end is reached.
    bool Advance(double now);

    std::string key;
    double lastTime = 0;
    float max_;
    float sign = -1; // 1 if the timer counts up
    bool cancelled = false;
};

/// Countdowns that continue while screens open and close. Each has a key: `if (!timer.AddTimer("DrawHeroCard", seconds, step))
/// timer.GetTimer("DrawHeroCard")->TimeEndEvent.Add(...);`
class GlobalTimer : public Component {
public:
    /// Starts a countdown. If one with that key is already running, it continues from the new time, and the function returns true.
    bool AddTimer(const std::string& key, float time, TimerClass::Step perHandler);
    /// Starts a timer that the caller has created. Throws if the key is in use.
    void Start(const std::string& key, Ptr<TimerClass> timer);
    /// Returns null if there is no such timer.
    Ptr<TimerClass> GetTimer(const std::string& key) const;
    /// Removes a timer without calling its end events.
    void CancelTimer(const std::string& key);

private:
    void OnFrame() override;
    void OnDestroy() override { timers_.clear(); }

    std::vector<Ptr<TimerClass>> timers_; // in the order in which they were started
};

#pragma once

#include "data/base/loads.h"

class Port_ExchangeActivity;
class Port_GameEgg;
class Port_LuckyGameLog;
class Port_PlanShop;
class Port_PlanSnatch;
class Port_PlanSnatchLog;
class Port_PlanTreasureLog;
class Port_planTreasure;

/// Holds a port (the client's copy of server data) in Port_ActivityYY. The port registers beside its code: `static const bool registered =
/// PlanPort<Port_PlanShop>::Register();`
template <class T>
class PlanPort {
public:
    static bool Register()
    {
        make_ = []() -> Port* { return new T; };
        return true;
    }

    PlanPort()
        : port_(make_ ? make_() : nullptr)
    {
    }
    explicit operator bool() const { return port_.Get(); }
    T& operator*() const { return static_cast<T&>(*port_); }
    T* operator->() const { return &**this; }
    void Destroy() const
    {
        if (port_)
            port_->Destroy();
    }

private:
    static inline constinit Port* (*make_)() = nullptr;
    Keep<Port> port_;
};

/// The ports of activities for a limited time, which are called plans: `DataPort::activityYY->gameEgg->...`
class Port_ActivityYY : public Port {
public:
    void Destroy() override;

    PlanPort<Port_PlanSnatch> planSnatch;
    PlanPort<Port_PlanSnatchLog> planSnatchLog;
    PlanPort<Port_PlanShop> planShop;
    PlanPort<Port_LuckyGameLog> planLuckGameLog;
    PlanPort<Port_planTreasure> planTreasure;
    PlanPort<Port_PlanTreasureLog> planTreasureLog;
    PlanPort<Port_GameEgg> gameEgg;
    PlanPort<Port_ExchangeActivity> exchangeActivity;
};

/// Registers the function of such a port that loads a key of server replies.
template <class T>
bool LoadsPlan(std::string_view key, PlanPort<T> Port_ActivityYY::* port, void (T::*load)(const json::value&))
{
    return OnReplyKey(key, [port, load](const json::value& value, const json::object&) {
        T& plans = *((*DataPort::activityYY).*port);
        (plans.*load)(value);
    });
}

#pragma once

#include "port.h"

class Port_ExchangeActivity;
class Port_GameEgg;
class Port_LuckyGameLog;
class Port_PlanShop;
class Port_PlanSnatch;
class Port_PlanSnatchLog;
class Port_PlanTreasureLog;
class Port_planTreasure;

/// The ports of activities that run as plans: `DataPort::activityYY->gameEgg->...`. They register like others:
/// `static const bool known = Port_ActivityYY::planShop.Register();`
class Port_ActivityYY : public Port {
public:
    Port_ActivityYY();
    ~Port_ActivityYY() override;
    void Destroy() override;

    static inline constinit PortOf<Port_PlanSnatch> planSnatch;
    static inline constinit PortOf<Port_PlanSnatchLog> planSnatchLog;
    static inline constinit PortOf<Port_PlanShop> planShop;
    static inline constinit PortOf<Port_LuckyGameLog> planLuckGameLog;
    static inline constinit PortOf<Port_planTreasure> planTreasure;
    static inline constinit PortOf<Port_PlanTreasureLog> planTreasureLog;
    static inline constinit PortOf<Port_GameEgg> gameEgg;
    static inline constinit PortOf<Port_ExchangeActivity> exchangeActivity;
};

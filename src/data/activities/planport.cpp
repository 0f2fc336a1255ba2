/*
 * Registers the port that holds the plan ports, and destroys those together.
 */
#include "data/activities/planport.h"

static const bool registered = DataPort::activityYY.Register();

void Port_ActivityYY::Destroy()
{
    const auto destroy = [](const auto&... port) { (port.Destroy(), ...); };
    // A port added to the class must be added here too, or its data survives.
    destroy(planSnatch, planSnatchLog, planShop, planLuckGameLog, planTreasure, planTreasureLog, gameEgg, exchangeActivity);
}

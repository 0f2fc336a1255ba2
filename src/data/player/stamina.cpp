#include "data/player/stamina.h"

#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "game/townservice.h"
#include "net/request.h"

DESCRIBE(RenewAction, UpdateTime)

static const bool registered = TownService<RenewAction>("RenewAction");

void RenewAction::OnStart() { Repeat(0, 5, "UpdateTime"); }

/// Requests the player's stamina when some has probably grown back.
void RenewAction::UpdateTime()
{
    constexpr int32_t leastPause = 60; // seconds between two requests
    constexpr int32_t late = 10; // in seconds; the request is sent late, in case this clock is ahead of the server's
    const auto& user = DataPort::user->data;
    const auto& rules = DataPort::BaseInit;
    if (!user || !rules || user->action >= rules->actionMax || rules->renewActionTime == -1)
        return;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now - int32_t(user->actionTime) < rules->renewActionTime + late || now - lastRequest < leastPause)
        return;
    lastRequest = now;
    Request("Action.Renew").Quietly().Send(*this);
}

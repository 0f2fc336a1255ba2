#include "data/dungeons/sweepport.h"

#include "data/base/loads.h"
#include "data/dungeons/records.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

static const bool registered = DataPort::raids.Register() && Loads("user_raids", DataPort::raids, &RaidsPort::Load);

namespace {

const std::string countdown = "raids";

}

void RaidsPort::Load(const json::value& value)
{
    Refresh(userRaids, value);
    const Ref<GlobalTimer> timer = Singleton::Instance()->globalTimer();
    timer->CancelTimer(countdown);
    const bool isRunning = userRaids && userRaids->recoveryET >= 0; // negative if the player has the full number
    recoveryAt = isRunning ? Singleton::Instance()->curServerTime() + userRaids->recoveryET : 0;
    if (isRunning) {
        // one second later, since the server's clock may be a moment behind
        timer->AddTimer(countdown, static_cast<float>(userRaids->recoveryET + 1), {});
        timer->GetTimer(countdown)->TimeAfterEndEvent.Add([port = Ref<RaidsPort>(*this)](TimerClass&) {
            if (port)
                port->RecoveryFinish();
        });
    }
    onValueChanged();
}

void RaidsPort::RecoveryFinish()
{
    constexpr int32_t pause = 60; // seconds between two requests
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!userRaids || Singleton::Instance()->globalTimer()->GetTimer(countdown) || now - currTime < pause)
        return;
    currTime = now;
    SocketController::api("Raids.RecoveryRaids");
}

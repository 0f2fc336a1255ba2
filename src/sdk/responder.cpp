#include "sdk/responder.h"

#include "platform/http/client.h"
#include "platform/world.h"

namespace {

/// Waits for the answer, or until the time is over.
Routine Listen(
    std::shared_ptr<http::Transfer> transfer, double until, Ref<Component> asks, std::function<void(const std::string&)> onCallOver)
{
    co_await Until([=] { return transfer->IsDone() || !asks || asks->world.clock.RealNow() >= until; });
    if (!asks)
        co_return;
    const bool isReceived = transfer->IsDone() && transfer->Answer().IsGood();
    onCallOver(isReceived ? transfer->Answer().body : "");
}

}

void Responder::CallServer(Component& asks, std::string address, std::function<void(const std::string&)> onCallOver)
{
    World& world = asks.world;
    const auto transfer
        = world.Get<http::Client>().Send({ .address = std::move(address), .seconds = OutTime + 1, .idleSeconds = OutTime + 1 });
    world.routines.Start(Listen(transfer, world.clock.RealNow() + OutTime, asks, std::move(onCallOver)));
}

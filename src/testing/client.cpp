#include "client.h"

#include "platform/underway.h"

#include <chrono>
#include <thread>

Client::Client(server::Local::Settings settings)
    : servers([this] { return static_cast<int64_t>(world.clock.WallNow()); }, std::move(settings))
{
    world.clock.WallNow(1'700'000'000); // the same day in every test
}

void Client::Pass(double seconds, double frame)
{
    for (double left = seconds; left > 1e-6; left -= frame) {
        Settle();
        world.Frame(std::min(left, frame));
    }
}

bool Client::PassUntil(const std::function<bool()>& condition, double atMost)
{
    for (const double end = world.clock.RealNow() + atMost; world.clock.RealNow() < end && !condition();)
        Pass(0.02);
    return condition();
}

void Client::Settle()
{
    using Clock = std::chrono::steady_clock;
    const Underway& underway = world.Get<Underway>();
    servers.Poll();
    for (const auto begun = Clock::now(); underway.Any() && !servers.KeepsSilent(); servers.Poll()) {
        if (Clock::now() - begun > std::chrono::seconds(20))
            throw std::runtime_error("something has been under way for 20 seconds of real time");
        std::this_thread::sleep_for(std::chrono::microseconds(50));
        world.Frame(0);
    }
}

#include "client.h"

Client::Client(std::filesystem::path keepPlayersIn)
    : game([this] { return static_cast<int64_t>(world.clock.WallNow()); }, std::move(keepPlayersIn))
{
    world.clock.WallNow(1'700'000'000); // the same day in every test
}

void Client::Pass(double seconds, double frame)
{
    for (double left = seconds; left > 1e-6; left -= frame)
        world.Frame(std::min(left, frame));
}

bool Client::PassUntil(const std::function<bool()>& condition, double atMost)
{
    for (const double end = world.clock.RealNow() + atMost; world.clock.RealNow() < end && !condition();)
        Pass(0.02);
    return condition();
}

#include "core/theworld.h"

#include <stdexcept>
#include <utility>

namespace {

World* running = nullptr;

/// Returns the functions that reset static state.
std::vector<std::function<void()>>& Resets()
{
    static std::vector<std::function<void()>> resets;
    return resets;
}

}

World& TheWorld()
{
    if (!running)
        throw std::logic_error("no world is running");
    return *running;
}

bool HasWorld() { return running != nullptr; }

RunningWorld::RunningWorld(World& world)
{
    if (running)
        throw std::logic_error("another world is running already");
    running = &world;
    for (const auto& reset : Resets())
        reset();
}

RunningWorld::~RunningWorld() { running = nullptr; }

bool OnFreshStart(std::function<void()> reset)
{
    Resets().push_back(std::move(reset));
    return true;
}

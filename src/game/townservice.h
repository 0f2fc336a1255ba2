#pragma once

#include "data/base/dataport.h"
#include "game/arrival.h"
#include "game/singleton.h"

/// Registers a component that runs on the game's global object from the player's arrival in town until the next login:
/// `const bool registered = TownService<CheckForMailNew>("CheckForMailNew");` `step` is its place in the order of arrival.cpp.
template <class T>
bool TownService(std::string_view step)
{
    const auto end = [] {
        if (Singleton::isValue())
            if (const auto running = Singleton::Instance()->object->Find<T>())
                running->Destroy();
    };
    return DataPort::AtReset(end) && OnArrival(step, [] {
        const auto everything = Singleton::Instance()->object;
        if (!everything->Find<T>())
            everything->template Add<T>();
    });
}

#pragma once

#include <chrono>
#include <functional>
#include <thread>

/// Waits in real time until the condition holds, and calls `step` about once a millisecond. Returns false if the condition doesn't hold
/// after a minute, which is far longer than a busy machine needs.
inline bool Await(const std::function<bool()>& condition, const std::function<void()>& step = [] { })
{
    using namespace std::chrono;
    for (const auto end = steady_clock::now() + minutes(1); !condition(); step()) {
        if (steady_clock::now() > end)
            return false;
        std::this_thread::sleep_for(milliseconds(1));
    }
    return true;
}

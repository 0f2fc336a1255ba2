#pragma once

#include <algorithm>
#include <chrono>
#include <functional>

/// Returns the time of the fastest of many runs, in microseconds. Other programs on the machine can only make a run slower.
inline double Best(const std::function<void()>& body, int runs = 300)
{
    double best = 1e9;
    for (int i = 0; i < runs; ++i) {
        const auto start = std::chrono::steady_clock::now();
        body();
        best = std::min(best, std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
    return best;
}

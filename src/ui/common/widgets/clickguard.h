#pragma once

#include <cstdint>

/// Ignores clicks that follow another one too soon. Players often click twice, and the first click has already sent its request:
///
///     if (!guard_.Takes())
///         return;
class ClickGuard {
public:
    explicit ClickGuard(int32_t seconds = 2)
        : seconds_(seconds)
    {
    }

    /// Returns false if the last accepted click was less than `seconds` ago.
    bool Takes();
    /// Accepts the next click in any case, such as after a refusal.
    void Reset() { nextAt_ = 0; }

private:
    int32_t seconds_;
    double nextAt_ = 0;
};

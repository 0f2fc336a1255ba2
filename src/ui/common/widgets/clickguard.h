#pragma once

#include <cstdint>

/// Takes a press once in a while, since fingers press twice and the first press has sent its request already:
///
///     if (!guard_.Takes())
///         return;
class ClickGuard {
public:
    explicit ClickGuard(int32_t seconds = 2)
        : seconds_(seconds)
    {
    }

    /// False when the last press that was taken is younger.
    bool Takes();
    /// The next press is taken in any case, such as after a refusal.
    void Reset() { nextAt_ = 0; }

private:
    int32_t seconds_;
    double nextAt_ = 0;
};

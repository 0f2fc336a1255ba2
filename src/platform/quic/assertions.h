#pragma once

#include <exception>

namespace quic {

/// While one of these exists, a failed assertion or `abort` of a C library throws an exception on this thread, instead of ending the
/// program. What strangers send may lead there. The library stops in the middle of its work, so nobody may use again what it worked on.
class AssertionsThrow {
public:
    AssertionsThrow();
    ~AssertionsThrow();
    AssertionsThrow(const AssertionsThrow&) = delete;
    AssertionsThrow& operator=(const AssertionsThrow&) = delete;

private:
    const bool before_;
};

/// Returns whether the work came to its end, without a failed assertion or another exception.
template <class Work>
bool Survives(Work&& work)
{
    const AssertionsThrow whileItRuns;
    try {
        work();
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

}

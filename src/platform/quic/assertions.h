#pragma once

#include <exception>

namespace quic {

/// While an object of this class exists, a failed assertion or `abort` in a C library throws an exception on this thread instead of ending
/// the program. Packets from attackers may cause such failures. The library is interrupted in the middle of its work, so the objects that
/// it was changing must not be used again.
class AssertionsThrow {
public:
    AssertionsThrow();
    ~AssertionsThrow();
    AssertionsThrow(const AssertionsThrow&) = delete;
    AssertionsThrow& operator=(const AssertionsThrow&) = delete;

private:
    const bool before_;
};

/// Runs `work`. Returns false if it was interrupted by a failed assertion or another exception.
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

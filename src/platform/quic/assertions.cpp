#include "platform/quic/assertions.h"

#include <atomic>
#include <cstdio>
#include <ctime>
#include <stdexcept>
#include <utility>

#include <dlfcn.h>

namespace quic {

namespace {

thread_local bool assertionsThrow = false;

/// Throws an exception if an AssertionsThrow exists, but only once. If the exception can't leave the library, this is called again, and
/// then the program ends as usual.
void ThrowIfWanted()
{
    if (std::exchange(assertionsThrow, false))
        throw std::runtime_error("a library has failed");
}

/// Prints the message of the C library, but at most once a second, so that nobody can fill the log with failing assertions.
void Print(const char* assertion, const char* file, unsigned line, const char* function)
{
    static std::atomic<std::time_t> printed = 0;
    if (const std::time_t now = std::time(nullptr); printed.exchange(now) != now || !assertionsThrow)
        std::fprintf(stderr, "%s:%u: %s: Assertion `%s' failed.\n", file, line, function, assertion);
}

[[noreturn]] void EndProgram()
{
    reinterpret_cast<void (*)()>(dlsym(RTLD_NEXT, "abort"))();
    __builtin_unreachable();
}

}

AssertionsThrow::AssertionsThrow()
    : before_(std::exchange(assertionsThrow, true))
{
}
AssertionsThrow::~AssertionsThrow() { assertionsThrow = before_; }

}

// These functions replace those of the C library, because shared libraries find the program's symbols first. Checks within the C library
// itself, such as those for damaged memory, don't call them, and still end the program. The C++ names differ from the linker's names,
// because the headers of the C library declare that its functions don't throw.

extern "C" {

[[noreturn]] void FailAssertion(const char* assertion, const char* file, unsigned line, const char* function) asm("__assert_fail");
[[noreturn]] void Abort() asm("abort");

void FailAssertion(const char* assertion, const char* file, unsigned line, const char* function)
{
    quic::Print(assertion, file, line, function);
    quic::ThrowIfWanted();
    quic::EndProgram();
}

void Abort()
{
    quic::ThrowIfWanted();
    quic::EndProgram();
}
}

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

/// When the exception finds no way out of the library, the program ends as usual: then this is called once more.
void ThrowIfWanted()
{
    if (std::exchange(assertionsThrow, false))
        throw std::runtime_error("a library has failed");
}

/// The C library would print the same. Whoever makes assertions fail all the time doesn't fill the log.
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

// Shared libraries call the program's functions of these names rather than those of the C library. The C library's own checks, such as
// those for damaged memory, come by none of them, and still end the program. The names in C++ differ from those that the linker sees, as
// the C library's headers promise that nothing is thrown.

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

#include "platform/quic/assertions.h"

#include <cstdio>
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
    std::fprintf(stderr, "%s:%u: %s: Assertion `%s' failed.\n", file, line, function, assertion);
    quic::ThrowIfWanted();
    quic::EndProgram();
}

void Abort()
{
    quic::ThrowIfWanted();
    quic::EndProgram();
}
}

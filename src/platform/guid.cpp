#include "platform/guid.h"

#include <fmt/format.h>

#include <random>

std::string NewGuid()
{
    thread_local std::mt19937_64 source { std::random_device()() }; // not world.random, whose numbers must repeat for the same seed
    const uint64_t high = source(), low = source();
    return fmt::format("{:08x}-{:04x}-4{:03x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xffff, high & 0xfff, (low >> 48 & 0x3fff) | 0x8000,
        low & 0xffffffffffff);
}

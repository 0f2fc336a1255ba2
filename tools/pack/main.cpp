#include "tools/pack/build.h"

#include <fmt/format.h>

// Usage: pack OUT [PLATFORM]

int main(int count, char** words)
{
    if (count < 2) {
        fmt::print(stderr, "pack OUT [PLATFORM]\n");
        return 2;
    }
    try {
        BuildPacks(words[1], count > 2 ? words[2] : "Linux");
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}

#include "servers/process.h"
#include "testing/rehearsal.h"

#include <gtest/gtest.h>

#include <fmt/format.h>

#include <filesystem>

#include <unistd.h>

// Fonts stay open and drawing drivers keep memory of their own until the program ends; neither is a leak of ours.
#if __has_feature(address_sanitizer)
extern "C" const char* __asan_default_options() { return "detect_leaks=0:external_symbolizer_path=/usr/bin/llvm-symbolizer-19"; }
#endif

/// Several test runs at a time must not meet: each keeps its files in a folder of its own.
struct OwnFolder {
    OwnFolder()
    {
        std::filesystem::create_directories(path);
        setenv("TMPDIR", path.c_str(), 1);
        setenv("TEST_TMPDIR", path.c_str(), 1);
    }
    ~OwnFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    const std::filesystem::path path = std::filesystem::temp_directory_path() / fmt::format("tests-{}", getpid());
};

int main(int count, char** words)
{
    if (count >= 3 && std::string_view(words[1]) == "--serve") { // a test of the server process
        server::Serve(words[2], std::filesystem::path(words[2]) / "content", count > 3 ? words[3] : "");
        return 0;
    }
    if (tour::RehearseFor(count, words))
        return 0;
    const OwnFolder folder;
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}

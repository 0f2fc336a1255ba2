#pragma once

#include <fmt/format.h>

#include <cstdlib>
#include <filesystem>

#include <unistd.h>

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

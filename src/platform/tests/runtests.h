#pragma once

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

#include <execinfo.h>
#include <unistd.h>

/// Gives each run of the tests its own folder for files, so that several runs at the same time don't interfere.
struct OwnFolder {
    OwnFolder()
    {
        std::string pattern = std::filesystem::temp_directory_path() / "tests-XXXXXX";
        if (!mkdtemp(pattern.data()))
            throw std::system_error(errno, std::generic_category(), pattern);
        path = pattern;
        setenv("TMPDIR", path.c_str(), 1);
        setenv("TEST_TMPDIR", path.c_str(), 1);
    }
    ~OwnFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::filesystem::path path;
};

/// Ends the program if a test hangs, and prints where. `addr2line -Cfe PROGRAM` translates the numbers in parentheses.
class Patience : public testing::EmptyTestEventListener {
public:
    Patience() { std::signal(SIGALRM, End); }

private:
    /// The longest tests take two minutes, and several times as long on a busy machine. The limit is lower for tests that another test has
    /// started and waits for, so that they end first.
    void OnTestStart(const testing::TestInfo&) override { alarm(GTEST_FLAG_GET(also_run_disabled_tests) ? 500 : 600); }
    void OnTestEnd(const testing::TestInfo&) override { alarm(0); }

    static void End(int)
    {
        constexpr std::string_view news = "This test takes far too long. It hangs here:\n";
        void* calls[50];
        if (write(STDOUT_FILENO, news.data(), news.size()) > 0)
            backtrace_symbols_fd(calls, backtrace(calls, std::size(calls)), STDOUT_FILENO);
        std::signal(SIGABRT, SIG_DFL);
        std::abort();
    }
};

/// Runs the tests that the words of the command line select.
inline int RunTests(int count, char** words)
{
    const OwnFolder folder;
    testing::InitGoogleTest(&count, words);
    testing::UnitTest::GetInstance()->listeners().Append(new Patience);
    return RUN_ALL_TESTS();
}

#include "platform/process/children.h"
#include "platform/tests/await.h"
#include "platform/world.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include <sched.h>
#include <sys/resource.h>
#include <sys/wait.h>

TEST(Process, ChildrenStartAndEnd)
{
    World world;
    process::Children& children = world.Get<process::Children>();
    const auto file = std::filesystem::temp_directory_path() / fmt::format("children-{}", getpid());
    std::vector<std::string> ended;
    const auto start = [&](const std::string& name, std::vector<std::string> arguments) {
        return children.Start({ "/bin/sh", std::move(arguments), { "SECRET=s e" } }, [&, name] { ended.push_back(name); });
    };
    const auto await = [&](size_t count) { return Await([&] { return ended.size() == count; }, [&] { world.Frame(0.001); }); };
    start("writer", { "-c", "printf '%s|%s' \"$1\" \"$SECRET\" > \"$0\"", file.string(), "a b; exit" });
    ASSERT_TRUE(await(1));
    std::string text;
    std::getline(std::ifstream(file), text);
    EXPECT_EQ(text, "a b; exit|s e"); // each value arrives as exactly one argument, whatever it contains
    std::filesystem::remove(file);

    const int32_t willing = start("willing", { "-c", "sleep 100 & wait" });
    const int32_t stubborn = start("stubborn", { "-c", "trap '' TERM; echo > \"$0\"; while :; do sleep 0.1; done", file.string() });
    ASSERT_TRUE(Await([&file] { return std::filesystem::exists(file); })); // until the program has begun to ignore SIGTERM
    std::filesystem::remove(file);
    EXPECT_EQ(children.Count(), 2u);
    children.Kill(willing);
    children.Kill(stubborn);
    ASSERT_TRUE(await(3));
    EXPECT_EQ(ended, (std::vector<std::string> { "writer", "willing", "stubborn" }));
    EXPECT_THROW(children.Start({ "/no/such/program" }, [] { }), std::runtime_error);
}

TEST(Process, NothingRunsUnwatched)
{
    World world;
    process::Children& children = world.Get<process::Children>();
    rlimit before {};
    getrlimit(RLIMIT_NOFILE, &before);
    const rlimit few { 100, before.rlim_max };
    setrlimit(RLIMIT_NOFILE, &few);
    // This thread has a table of open files for itself. In the common one, the threads of earlier tests may just be closing some.
    std::thread([&children] {
        unshare(CLONE_FILES);
        std::vector<int> files;
        for (int file = dup(STDERR_FILENO); file >= 0; file = dup(STDERR_FILENO))
            files.push_back(file);
        EXPECT_THROW(children.Start({ "/bin/sleep", { "100" } }, [] { }), std::runtime_error) << "no file is left for its handle";
        std::ranges::for_each(files, close);
    }).join();
    setrlimit(RLIMIT_NOFILE, &before);
    EXPECT_EQ(children.Count(), 0u);
    EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "the program has ended";
}

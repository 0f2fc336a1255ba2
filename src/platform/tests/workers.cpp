#include "platform/underway.h"
#include "platform/workers.h"
#include "platform/tests/probe.h"

#include <thread>

TEST_F(Platform, WorkersHandTheirResultsToTheGamesThread)
{
    const auto here = std::this_thread::get_id();
    std::vector<std::string> told;
    Workers& workers = world.Get<Workers>();
    workers.Run([here] { return std::this_thread::get_id() != here; },
        [&](bool isElsewhere) { told.push_back(isElsewhere && std::this_thread::get_id() == here ? "result" : "wrong thread"); });
    workers.Run([] { throw std::runtime_error("broken"); }, [&] { told.push_back("never"); });
    EXPECT_TRUE(world.Get<Underway>().Any());
    while (world.Get<Underway>().Any())
        world.Frame(0);
    EXPECT_EQ(told, std::vector<std::string> { "result" });
    EXPECT_EQ(std::exchange(failures, {}).size(), 1u);
}

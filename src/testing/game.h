#pragma once

#include "testing/client.h"

#include <gtest/gtest.h>

/// The fixture of the game's tests: `TEST_F(GameTest, ...)`, or a class derived from it. Whatever the guard
/// catches meanwhile fails the test; one that provokes failures takes them out of `failures`.
class GameTest : public testing::Test {
protected:
    GameTest()
    {
        onFailure = [this](const Failure& failure) { failures.push_back(failure.object + " " + failure.operation + ": " + failure.cause); };
    }
    ~GameTest() override
    {
        EXPECT_EQ(failures, std::vector<std::string>());
        onFailure = nullptr;
    }

    std::vector<std::string> failures;
    Client client;
    World& world = client.world;
};

#pragma once

#include "testing/client.h"

#include <gtest/gtest.h>

/// The fixture for tests of the game: `TEST_F(GameTest, ...)`, or a class derived from it. If Guard catches an exception during a test, the
/// test fails. A test that provokes exceptions must remove them from `failures`.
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

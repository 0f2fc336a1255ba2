#pragma once

#include "core/theworld.h"
#include "data/tables/build.h"
#include "servers/gameserver.h"

#include <gtest/gtest.h>

#include <filesystem>

/// The fixture of tests of the local game server alone: a world of its own, which outlives a restart.
class GameServerTest : public testing::Test {
protected:
    GameServerTest()
    {
        tables::UseSource();
        std::filesystem::remove_all(folder);
        Restart();
    }
    ~GameServerTest() override
    {
        game.reset();
        std::filesystem::remove_all(folder);
    }

    void Restart()
    {
        game.reset();
        game.emplace([this] { return now; }, folder);
    }

    World world;
    const RunningWorld running { world };
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "game-server-test";
    int64_t now = 1'700'000'000;
    std::optional<server::Game> game;
};

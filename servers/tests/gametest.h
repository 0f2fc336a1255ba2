#pragma once

#include "core/theworld.h"
#include "data/tables/build.h"
#include "servers/gameserver.h"

#include <gtest/gtest.h>

#include <filesystem>

/// The fixture for tests of the game server alone. Its world is stored in a folder, so it survives `Restart`.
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

    void Restart(uint32_t luck = 0)
    {
        game.reset();
        game.emplace([this] { return now; }, folder, luck);
    }

    /// Creates a player who has chosen a role. One who begins at level 15 or higher has played for weeks.
    server::Player& Enter(const std::string& account, int32_t level = 1)
    {
        server::Player& player = game->Find(account);
        player.FirstLevel(level);
        game->Ask(player, "Main.test", { { "name", account }, { "roleId", 1001 } });
        return player;
    }
    json::object Ask(const std::string& account, std::string_view request, json::object params = {})
    {
        return game->Ask(account, request, params).reply;
    }
    bool IsRefused(const std::string& account, std::string_view request, json::object params = {})
    {
        return Ask(account, request, std::move(params)).contains("err1");
    }

    World world;
    const RunningWorld running { world };
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("game-server-{}", getpid());
    int64_t now = 1'700'000'000;
    std::optional<server::Game> game;
};

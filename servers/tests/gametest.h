#pragma once

#include "core/theworld.h"
#include "data/tables/build.h"
#include "platform/values/members.h"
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

    /// Ends the game and starts it again, with another salt as each start of the servers. Whoever has played must still have their player,
    /// unless the test has ended the game itself in order to change its files.
    void Restart()
    {
        const std::map<std::string, int64_t> players = game ? Played() : std::map<std::string, int64_t>();
        game.reset();
        game.emplace([this] { return now; }, folder, salt++);
        for (const auto& [account, uid] : players)
            EXPECT_EQ(game->UidOf(account), uid) << account << " has lost their player";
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

    /// Returns the accounts that have chosen a role, with the ids of their players.
    std::map<std::string, int64_t> Played()
    {
        std::map<std::string, int64_t> players;
        game->Keeper()->ReadAll([&](const server::Archive::Entry& entry) {
            if (entry.part != server::Archive::Notes || entry.key != "server")
                return;
            if (const std::string account(values::TextIn(json::parse(entry.Text()).as_object(), "account")); game->HasRole(account))
                players[account] = game->UidOf(account);
        });
        return players;
    }

    World world;
    const RunningWorld running { world };
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("game-server-{}", getpid());
    int64_t now = 1'700'000'000;
    uint32_t salt = 0; // of the next start
    std::optional<server::Game> game;
};

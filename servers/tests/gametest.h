#pragma once

#include "core/theworld.h"
#include "data/base/build.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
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

    /// A request that a player pays for, with what it takes and what it brings. "i_1043:3" is an award; "user_pet.blood" is the sum of that
    /// column in the player's records, where each text counts as another number. Without ":3", it only has to change. Some records count
    /// the attempts that were used: there, ":-1" is one attempt.
    struct Purchase {
        const char* request;
        json::object params;
        const char *price, *goods;
    };
    /// Has the player "anna" send these requests one after the other, and checks what each of them takes and brings.
    void AnnaBuys(const std::vector<Purchase>& purchases)
    {
        server::Player& anna = game->Find("anna");
        const auto isRight = [](std::string_view thing, int64_t change) {
            const std::string_view number = values::Entry(thing, 1, ':');
            return number.empty() ? change != 0 : change == values::ParseLong(number);
        };
        for (const auto& [request, params, price, goods] : purchases) {
            anna.Chance().Seed(3); // Each draw depends only on this, and none of them brings pearls.
            const int64_t held = Amount(anna, price), before = Amount(anna, goods);
            const std::string reply = json::serialize(Ask("anna", request, params));
            const int64_t paid = held - Amount(anna, price), come = Amount(anna, goods) - before;
            EXPECT_TRUE(isRight(price, paid)) << request << " takes " << paid << ", not " << price << ": " << reply;
            EXPECT_TRUE(isRight(goods, come)) << request << " brings " << come << ", not " << goods << ": " << reply;
        }
    }
    static int64_t Amount(const server::Player& player, std::string_view thing)
    {
        const std::string_view name = values::Entry(thing, 0, ':'), key = values::Entry(name, 0, '.'), column = values::Entry(name, 1, '.');
        if (column.empty())
            return player.Has(name);
        const json::value* found = player.All().if_contains(key);
        const json::value records = found ? *found : json::value(player.Notes(key));
        size_t sum = 0;
        for (const json::value& row : records.is_array() ? records.get_array() : json::array { records })
            if (const json::value* value = row.as_object().if_contains(column))
                sum += value->is_number() ? value->to_number<int64_t>() : std::hash<json::value>()(*value);
        return int64_t(sum);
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

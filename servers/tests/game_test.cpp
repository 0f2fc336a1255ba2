#include "servers/gameserver.h"

#include "core/theworld.h"

#include <gtest/gtest.h>

#include <fstream>

namespace {

const server::Answers shop {
    { "Test.buy",
        [](server::Player& player, const json::object& wish) -> json::object {
            player.Push("sig_test", { { "sold", wish.at("id") } });
            const std::string bought = player.Give(fmt::format("i_{}:2", wish.at("id").as_int64()));
            player.Take("gold:60");
            return { { "addWards", bought } };
        } },
};
const server::Share purse("test", [](server::Player& player) { player.Record("user")["gold"] = 100; });

}

TEST(GameServer, SendsWhatAnAnswerChangedAndKeepsNothingOfARefusedOne)
{
    World world;
    const RunningWorld running(world); // shares ask for table rows
    const auto folder = std::filesystem::path(testing::TempDir()) / "game-server-test";
    std::filesystem::remove_all(folder);
    {
        server::Game game([] { return 1'000; }, folder);
        game.Find("anna").TakeShares();
        const auto bought = game.Ask("anna", "Test.buy", { { "id", 1001 } });
        EXPECT_EQ(bought.reply.at("user"), json::parse(R"({"gold":40})"));
        EXPECT_EQ(bought.reply.at("user_item").at(0).at("num"), 2);
        EXPECT_EQ(bought.reply.at("addWards"), "i_1001:2");
        EXPECT_EQ(bought.messages.size(), 1u);
    }
    server::Game game([] { return 2'000; }, folder);
    game.Find("anna").TakeShares(); // had before
    const auto refused = game.Ask("anna", "Test.buy", { { "id", 1001 } });
    EXPECT_TRUE(refused.reply.contains("err1"));
    EXPECT_TRUE(refused.messages.empty());
    EXPECT_EQ(game.Find("anna").Has("gold"), 40);
    EXPECT_EQ(game.Find("anna").Has("i_1001"), 2);
    game.StartAfresh();
    EXPECT_EQ(game.Find("anna").Has("i_1001"), 0);
}

TEST(GameServer, NamesADamagedFileAndLeavesItForWhoeverMendsIt)
{
    const auto folder = std::filesystem::path(testing::TempDir()) / "damaged-players";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "anna.json") << R"({"state":{"user":)";
    server::Game game([] { return 1'000; }, folder);
    try {
        game.Find("anna");
        FAIL() << "took half a player";
    } catch (const std::runtime_error& error) {
        EXPECT_EQ(std::string(error.what()).find((folder / "anna.json").string()), 0u) << error.what();
    }
    EXPECT_EQ(std::filesystem::file_size(folder / "anna.json"), 17u);
    std::filesystem::remove_all(folder);
}

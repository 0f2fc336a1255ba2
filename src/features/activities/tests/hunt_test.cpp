#include "data/activities/gamerecords.h"
#include "servers/tests/gametest.h"

using server::Player;

namespace {

class HuntTest : public GameServerTest {
protected:
    void GoToGulf() { Ask("anna", "W.B", { { "d", "101|1.0|0|1.0||||0|0|0|2" } }); }
    json::array& Chests(Player& player) { return player.Shared("hunt")["chests"].as_array(); }
};

}

TEST_F(HuntTest, AChestWhoseGuardsWonCanBeTriedAgain)
{
    Player& anna = Enter("anna");
    GoToGulf();
    Chests(anna)[0].as_object()["status"] = 0;
    EXPECT_EQ(Ask("anna", "Chest.LockBox", { { "id", 1 } })["ok"], 1);
    EXPECT_EQ(Chests(anna)[0].at("status"), 1);
    Ask("anna", "W.L"); // leaves the scene for the fight
    GoToGulf();
    EXPECT_EQ(Chests(anna)[0].at("status"), 0);

    Ask("anna", "Chest.LockBox", { { "id", 1 } });
    now += 200;
    game->Pass();
    EXPECT_EQ(Chests(anna)[0].at("status"), 0) << "nobody keeps it for ever";
}

TEST_F(HuntTest, TheTideIsPaidForOnlyWhenItBringsChests)
{
    Player& anna = Enter("anna");
    anna.Record("user")["vip"] = 15;
    anna.Record("user")["spar"] = 1000;
    GoToGulf();
    for (json::value& chest : Chests(anna))
        chest.as_object()["cid"] = 4;
    EXPECT_FALSE(IsRefused("anna", "Chest.Rain"));
    EXPECT_EQ(anna.Has("spar"), 900);
    for (const json::value& chest : Chests(anna))
        EXPECT_GE(chest.at("cid").to_number<int64_t>(), 3) << "only fine ones";
    EXPECT_TRUE(IsRefused("anna", "Chest.Rain")) << "the tide is there already";
    for (json::value& chest : Chests(anna))
        chest.as_object()["status"] = 0;
    now += 400;
    EXPECT_TRUE(IsRefused("anna", "Chest.Rain")) << "there is no place left";
    EXPECT_EQ(anna.Has("spar"), 900);
}

TEST_F(HuntTest, BeatenGuardsPayHoweverLongTheFightTook)
{
    for (const int64_t seconds : { 60, 200, 3600 }) {
        Player& anna = Enter("anna");
        GoToGulf();
        Chests(anna)[0].as_object()["status"] = 0;
        Chests(anna)[0].as_object()["fightid"] = 1;
        Ask("anna", "Chest.LockBox", { { "id", 1 } });
        Ask("anna", "W.L");
        now += seconds;
        game->Pass();
        EXPECT_TRUE(Ask("anna", "Chest.OpenBox", { { "id", 1 } }).contains("addWards")) << seconds;
        EXPECT_TRUE(IsRefused("anna", "Chest.OpenBox", { { "id", 1 } })) << "once";
    }
}

TEST_F(HuntTest, NobodyTakesAllChests)
{
    const auto free
        = [this] { return std::ranges::count_if(Chests(Enter("anna")), [](const json::value& chest) { return chest.at("status") == 0; }); };
    const auto goThere = [this](const std::string& who) {
        Enter(who);
        Ask(who, "W.B", { { "d", "101|1.0|0|1.0||||0|0|0|2" } });
    };
    GoToGulf();
    for (const std::string who : { "ben", "clara" }) { // each opens as many chests as possible within a second
        goThere(who);
        for (int32_t id = 1; id <= 120; ++id)
            if (Ask(who, "Chest.LockBox", { { "id", 1 + id % 60 } })["ok"] == 1)
                Ask(who, "Chest.OpenBox", { { "id", 1 + id % 60 } });
    }
    EXPECT_GE(free(), 18);
    for (int32_t hunter = 0; hunter < 60; ++hunter) { // each locks one chest
        const std::string who = fmt::format("hunter{}", hunter);
        goThere(who);
        for (int32_t id = 1; id <= 60 && Ask(who, "Chest.LockBox", { { "id", id } })["ok"] != 1; ++id) { }
    }
    EXPECT_GE(free(), 18);
}

/// Others could see which chest a player goes to, and open it first with one of many accounts.
TEST_F(HuntTest, NobodyIsFollowedFromChestToChest)
{
    Player& anna = Enter("anna");
    anna.Record("user")["vip"] = 15;
    anna.Record("user")["spar"] = 1000;
    GoToGulf();
    const auto take = [this](const std::string& who, const json::value& id) {
        return Ask(who, "Chest.LockBox", { { "id", id } })["ok"] == 1 && Ask(who, "Chest.OpenBox", { { "id", id } }).contains("addWards");
    };
    const auto freeOnes = [&] {
        std::vector<json::value> ids;
        for (const json::value& chest : Chests(anna))
            if (chest.at("status") == 0)
                ids.push_back(chest.at("id"));
        return ids;
    };
    for (int32_t tries = 0; tries < 10; ++tries) {
        const json::value id = freeOnes().back();
        const std::string ben = fmt::format("ben{}", tries);
        Enter(ben);
        Ask(ben, "W.B", { { "d", "101|1.0|0|1.0||||0|0|0|2" } });
        EXPECT_TRUE(take(ben, id));
        now += 8;
        EXPECT_TRUE(take("anna", id));
        EXPECT_FALSE(take("anna", id)) << "once";
    }

    const auto goThere = [this](const std::string& who) {
        Enter(who);
        Ask(who, "W.B", { { "d", "101|1.0|0|1.0||||0|0|0|2" } });
    };
    goThere("clara");
    for (int32_t i = 0; i < User_chest::mostADay; ++i) // anna can still open these chests, and new ones appear in their places
        EXPECT_TRUE(take("clara", freeOnes().front()));
    goThere("dan");

    const std::vector<json::value> before = freeOnes();
    Ask("anna", "Chest.Rain");
    std::vector<json::value> fine = freeOnes();
    std::erase_if(fine, [&before](const json::value& id) { return std::ranges::find(before, id) != before.end(); });
    ASSERT_EQ(fine.size(), 10u);
    for (const json::value& id : fine)
        EXPECT_TRUE(take("dan", id));
    for (const json::value& id : fine) {
        now += 20;
        GoToGulf();
        EXPECT_TRUE(take("anna", id)) << "whoever has called the tide";
    }
}

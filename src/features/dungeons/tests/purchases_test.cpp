#include "platform/values/lists.h"
#include "servers/tests/gametest.h"

#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsofaday.h"
#include "platform/values/numbers.h"

TEST_F(GameServerTest, WhoeverPaysForANewStartInADungeonGetsOne)
{
    constexpr int32_t pier = 101; // a stage without a limit
    server::Player& anna = Enter("anna", 42);
    anna.Record("user")["vip"] = 5;
    anna.Record("user")["spar"] = 1000;
    anna.Row("user_copy", pier, "copyID")["num"] = 0;
    Ask("anna", "Copy.AddChallengeNum", { { "cid", pier } });
    EXPECT_GT(anna.Row("user_copy", pier, "copyID")["num"].to_number<int32_t>(), 0);
    EXPECT_TRUE(IsRefused("anna", "Copy.AddChallengeNum", { { "cid", pier } })) << "attempts are left";

    const int64_t pearls = anna.Has("spar");
    anna.Record("user_flourish")["status"] = "1,1,2,1,1,1,1,1"; // no opponent is left who could get another mask
    EXPECT_TRUE(IsRefused("anna", "Flourish.refreshData"));
    EXPECT_EQ(anna.Has("spar"), pearls);
}

TEST_F(GameServerTest, MoreOfADayCostsMoreEachTimeUntilTheVipLevelAllowsNoMore)
{
    constexpr int32_t pier = 101, kraken = 11;
    server::Player& anna = Enter("anna", 42);
    anna.Record("user")["vip"] = 4;
    anna.Give("spar:100000");
    anna.Add("user_teamboss", { { "cid", kraken }, { "num", 0 }, { "buynum", 0 } });
    EXPECT_TRUE(IsRefused("anna", "CopyActivityCombat.buy", { { "type", "TeamBoss" }, { "cid", kraken } })) << "all fights are left";
    const auto useUp = [&] {
        anna.Row("user_copy", pier, "copyID")["num"] = 0;
        anna.Row("user_teamboss", kraken, "cid")["num"] = 3;
        anna.Record("user")["skillCount"] = 0;
        anna.Row("user_pet", 1002, "pid")["skillawake"] = "1:2,0,0#0,0,0";
    };
    const struct {
        const char* request;
        json::object params;
        size_t allowed;
    } purchases[] { { "Ladder.BuyCount", {}, 6 }, { "Copy.AddChallengeNum", { { "cid", pier } }, 3 },
        { "CopyActivityCombat.buy", { { "type", "TeamBoss" }, { "cid", kraken } }, 3 }, { "RewardOrder.resetData", {}, 9 },
        { "Flourish.reset", {}, 5 }, { "Skill.BuyNum", {}, 6 }, { "Skill.ResetAwakeSkillNum", { { "pid", 1002 } }, 5 } };
    for (const auto& [request, params, allowed] : purchases) {
        std::vector<int64_t> prices;
        for (bool isRefused = false; !isRefused && prices.size() < 20;) {
            useUp();
            const int64_t pearls = anna.Has("spar");
            isRefused = IsRefused("anna", request, params);
            if (!isRefused)
                prices.push_back(pearls - anna.Has("spar"));
        }
        EXPECT_EQ(prices.size(), allowed) << request;
        EXPECT_TRUE(std::ranges::is_sorted(prices) && std::set(prices.begin(), prices.end()).size() > 2) << request;
    }
}

TEST_F(GameServerTest, TrialsBringWhatTheirButtonsPromise)
{
    server::Player& anna = Enter("anna", 42);
    anna.Row("user_pet", 1002, "pid")["blood"] = 40;
    anna.Row("user_pet", 1003, "pid")["blood"] = 0;
    anna.Record("user_rewardorder")["resetNum"] = 3; // the free ones
    anna.Add("user_flourish_shop", { { "goods", "i_1012:5" }, { "cost", "gold:2000" }, { "status", "0" } });
    AnnaBuys({
        { "Tower.AddPetBlood", { { "pid", 1002 } }, "spar", "user_pet.blood:60" },
        { "Tower.RivivalPet", { { "pid", 1003 } }, "spar", "user_pet.blood:100" },
        { "Tower.RivivalRide", { { "rid", 11 } }, "spar", "user_ride.isUsed" },
        { "Tower.Raids", {}, "user_tower.num:1", "gold" },
        { "RewardOrder.resetData", {}, "spar", "user_rewardorder.fightData" },
        { "Flourish.buyShop", { { "gid", 0 } }, "gold:2000", "i_1012:5" },
        { "CopyActivityCombat.buy", { { "type", "HeroContents" } }, "spar:30", "user_copyactivity_famous.num:-1" },
        { "CopyActivityCombat.buy", { { "type", "LadderCompetition" } }, "spar:20", "highladder.challengesNumber:-1" },
        { "CopyActivityCombat.buy", { { "type", "WorldBoss" } }, "spar:20", "worldboss.times:-1" },
    });
}

/// A stored world has the rules of the version that wrote it.
TEST_F(GameServerTest, EachLoginTellsHowOftenPlayersCanFight)
{
    Enter("anna", 42).Rows("base_copyactivity_num").front().as_object()["num"] = 99;
    EXPECT_EQ(Ask("anna", "Main.test").at("base_copyactivity_num").at(0).at("num"), FightsOfADay::WorldBoss);
}

TEST_F(GameServerTest, ATrialCanBeWonTwiceADay)
{
    const json::object goldRush { { "cid", 1 } }, won { { "cid", 1 }, { "win", 1 }, { "star", "1,1,1" } };
    Enter("anna", 42);
    for (const char* day : { "the first day", "the next day" }) {
        int32_t victories = 0;
        while (victories < 5 && !IsRefused("anna", "CopyActivity.goFight", goldRush) && !IsRefused("anna", "CopyActivity.endFight", won))
            ++victories;
        EXPECT_EQ(victories, 2) << day;
        now += 86'400;
    }
}

TEST_F(GameServerTest, AVictoryInAFrenzyBringsTwiceTheGold)
{
    server::Player& anna = Enter("anna", 42);
    anna.Give("i_1045:100");
    anna.Row("user_copy", 101, "copyID")["starMissionStatus"] = "1,1,1";
    const auto won = [&](int32_t frenzy, uint32_t draw) {
        anna.Record("user")["action"] = 100;
        Ask("anna", "Copy.goFight", { { "cid", 101 }, { "frenzy", frenzy } });
        anna.Chance().Seed(draw);
        const int64_t before = anna.Has("gold");
        Ask("anna", "Copy.endFight", { { "cid", 101 }, { "win", 1 }, { "star", "1,1,1" } });
        return anna.Has("gold") - before;
    };
    std::set<int64_t> seen;
    for (uint32_t draw = 0; draw < 10; ++draw) {
        const int64_t plain = won(0, draw);
        EXPECT_EQ(won(1, draw), 2 * plain) << draw;
        seen.insert(plain);
    }
    EXPECT_GT(seen.size(), 1u) << "some of these draws bring gold, too";
}

TEST_F(GameServerTest, AStageThatThePlayerNeverSawCostsNothing)
{
    server::Player& anna = Enter("anna", 42);
    const auto leftAfterBegin = [&] {
        game->Tell(anna, "W.B", { { "d", "1|0|0|0||||0|0|0|2" } }); // the player is in town
        Ask("anna", "Copy.goFight", { { "cid", 101 }, { "frenzy", 0 } });
        return anna.Has("action");
    };
    const int64_t full = anna.Has("action"), once = leftAfterBegin();
    EXPECT_LT(once, full);
    game->Leave(anna); // the game was closed before an answer arrived
    Enter("anna", 42);
    EXPECT_EQ(leftAfterBegin(), once);
    game->Tell(anna, "W.L", {});
    game->Leave(anna);
    Enter("anna", 42);
    EXPECT_EQ(leftAfterBegin(), once - (full - once)) << "this one was seen";
}

TEST_F(GameServerTest, OtherMasksComeToWhoeverIsNotBeaten)
{
    constexpr auto beaten = "1,1,2,0,0,0,0,0";
    server::Player& anna = Enter("anna", 38);
    anna.Give("spar:10000");
    json::object& map = anna.Record("user_flourish");
    int32_t drawn = 0;
    for (int32_t time = 0; time < 20; ++time) {
        map["mask"] = "1,4,4,4,4,4,4,4"; // the first mask can be bought
        map["status"] = beaten;
        Ask("anna", "Flourish.refreshData");
        const auto masks = values::Numbers(map["mask"].as_string());
        EXPECT_EQ(masks.front(), 1);
        drawn += std::ranges::count_if(masks, [](int32_t mask) { return mask != 4; }) > 1;
    }
    EXPECT_GT(drawn, 15) << "who pays for masks gets some";
    Ask("anna", "Flourish.reset");
    EXPECT_EQ(values::Numbers(map["mask"].as_string()).front(), 1) << "a new map keeps what was won";
    EXPECT_EQ(values::Numbers(map["status"].as_string()), std::vector<int32_t>({ 1, 0, 0, 0, 0, 0, 0, 0 }));
}

/// The player buys all masks that are offered.
TEST_F(GameServerTest, MasksGrowWithTheLevelAndNotWithThePurse)
{
    server::Player& anna = Enter("anna", 42);
    anna.Give("gold:10000000,spar:10000");
    constexpr int32_t merchant = 4;
    const auto bought = [&](int32_t days) {
        int32_t masks = 0;
        for (int32_t i = 0; i < days; ++i, now += 86400) {
            Ask("anna", "Flourish.init"); // creates the map of the new day
            for (int32_t place = 0; place < 8; ++place) {
                if (values::Numbers(anna.Record("user_flourish")["mask"].as_string()).at(size_t(place)) == merchant)
                    continue;
                anna.Record("user")["action"] = 100;
                Ask("anna", "Flourish.startFight", { { "fid", Rows<Base_flourish>().All().at(size_t(place))->id } });
                Ask("anna", "Flourish.endFight", { { "idx", place }, { "isWin", 1 } });
                const int64_t gold = anna.Has("gold"), pearls = anna.Has("spar");
                Ask("anna", "Flourish.buyMask", { { "idx", place } });
                masks += anna.Has("gold") < gold || anna.Has("spar") < pearls;
            }
        }
        return masks;
    };
    EXPECT_EQ(bought(30), 14) << "as many as level 42 allows";
    anna.Record("user")["lv"] = 45;
    EXPECT_EQ(bought(30), 6) << "two for each new level";
}

TEST_F(GameServerTest, FeathersForSweepsComeBackOneAnHourUntilThereAreEnough)
{
    constexpr int64_t hour = 3600;
    server::Player& anna = Enter("anna", 42);
    anna.Take(fmt::format("i_1045:{}", anna.Has("i_1045") - 2));
    struct {
        int64_t pass, held, left;
    } const steps[] { { 0, 2, hour }, { hour - 1, 2, 1 }, { 1, 3, hour }, { 90 * hour, 5, 0 }, { hour, 5, 0 } };
    for (const auto& [pass, held, left] : steps) {
        now += pass;
        const json::object reply = Ask("anna", "Raids.RecoveryRaids");
        EXPECT_EQ(anna.Has("i_1045"), held);
        EXPECT_EQ(reply.at("user_raids").at("recoveryET"), left == 0 ? 0 : now + left) << held;
    }
    anna.Record("user")["spar"] = 20;
    EXPECT_FALSE(IsRefused("anna", "Raids.AddRaidsNum"));
    EXPECT_TRUE(IsRefused("anna", "Raids.AddRaidsNum")) << "nothing is left to pay with";
    EXPECT_EQ(anna.Has("i_1045"), 10);
}

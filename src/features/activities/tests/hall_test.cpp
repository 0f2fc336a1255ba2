#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/rows.h"
#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uicontroller.h"

namespace {

/// Tests of the local server's answers to a player, with a clock that the test sets.
class HallTest : public PortsTest {
protected:
    HallTest()
    {
        server::Player& player = client.game.Find("anna");
        LoginReply("anna");
        player.Record("user")["vip"] = 0;
    }

    json::object Ask(const char* request, json::object params = {}) { return client.game.Ask("anna", request, params).reply; }
    bool IsRefused(const char* request, json::object params) { return Ask(request, std::move(params)).contains("err1"); }
    void PassDays(double days) { client.world.clock.WallNow(client.world.clock.WallNow() + days * 86'400); }

    /// Returns the running plan of a type, or an empty object.
    json::object PlanOf(PlanType type)
    {
        const json::object reply = Ask("Plan.getData");
        for (const json::value& plan : reply.at("list").as_array())
            if (plan.at("type") == int32_t(type))
                return plan.as_object();
        return {};
    }
};

}

TEST_F(HallTest, APlanCountsUntilItsEndAndTheNextOneBeginsAnew)
{
    const json::value first = PlanOf(PlanType::P1_CostMoney).at("id");
    EXPECT_TRUE(IsRefused("Plan.getPrize", { { "pid", first }, { "lid", 1 } })) << "nothing was bought";
    Ask("Recharge.RechargeRMB", { { "id", 1 } });
    EXPECT_EQ(PlanOf(PlanType::P1_CostMoney).at("status"), 1);
    EXPECT_FALSE(IsRefused("Plan.getPrize", { { "pid", first }, { "lid", 1 } }));
    EXPECT_TRUE(IsRefused("Plan.getPrize", { { "pid", first }, { "lid", 1 } })) << "only once";
    PassDays(8);
    EXPECT_TRUE(IsRefused("Plan.get", { { "pid", first } }));
    const json::value next = PlanOf(PlanType::P1_CostMoney).at("id");
    EXPECT_NE(next, first);
    EXPECT_EQ(Ask("Plan.get", { { "pid", next } }).at("user_plan").at("sum"), 0);
}

TEST_F(HallTest, WhoRisesInVipFetchesTheExtrasOfDaysSignedBefore)
{
    const auto week = [this] { return Ask("Sign.resetData").at("user_sign").at("statusWeek"); };
    EXPECT_EQ(Ask("Sign.signWeek").at("addWards"), "gold:5000");
    EXPECT_TRUE(IsRefused("Sign.signWeek", {})) << "once a day";
    EXPECT_EQ(week(), "1,0,0,0,0,0,0");
    Ask("Recharge.RechargeRMB", { { "id", 1 } });
    EXPECT_EQ(client.game.Find("anna").Record("user_sign")["statusWeek"], "3,0,0,0,0,0,0") << "or the hall hides a full week";
    EXPECT_EQ(Ask("Sign.signWeek").at("addWards"), "spar:10");
    EXPECT_EQ(week(), "1,0,0,0,0,0,0");
    PassDays(1);
    EXPECT_EQ(Ask("Sign.signWeek").at("addWards"), "i_1001:2,i_1001:2");
}

TEST_F(HallTest, EachDayBringsNewSuppers)
{
    const server::Player& anna = client.game.Find("anna");
    constexpr double lunch = 12.5 * 3'600, day = 86'400;
    PassDays(1 + (lunch - double(anna.Now() - anna.DayZero())) / day);
    EXPECT_FALSE(IsRefused("Activity.getActionAwards", { { "id", 0 } }));
    PassDays(1);
    EXPECT_EQ(Ask("Activity.getData").at("user_activity_action").at("status"), "0,3,3") << "the red dot goes by them";
}

TEST_F(HallTest, TheBankKeepsOneDepositAndPaysItBackDayByDay)
{
    client.game.Find("anna").Record("user")["spar"] = 1000;
    const auto claim = [](int32_t day) { return json::object { { "day", day }, { "type", 1 } }; };
    Ask("Activity_bank.Desposit", { { "addSpar", "100" }, { "type", 1 } });
    EXPECT_TRUE(IsRefused("Activity_bank.Desposit", { { "addSpar", "100" }, { "type", 0 } })) << "one at a time";
    EXPECT_TRUE(IsRefused("Activity_bank.Desposit", { { "addSpar", "-100" }, { "type", 1 } }));
    EXPECT_TRUE(IsRefused("Activity_bank.GetAward", claim(0))) << "not on the same day";
    PassDays(7);
    for (int32_t day = 0; day < 7; ++day)
        EXPECT_FALSE(IsRefused("Activity_bank.GetAward", claim(day)));
    EXPECT_EQ(client.game.Find("anna").Has("spar"), 1000 - 100 + 120);
    EXPECT_EQ(Ask("Activity_bank.Init").at("user_activity_bank").at("deposit"), 0) << "it takes the next one";
}

TEST_F(HallTest, TheBankPaysTheSameForPearlsThatAreAddedLater)
{
    server::Player& anna = client.game.Find("anna");
    const auto save = [this](int32_t pearls) { Ask("Activity_bank.Desposit", { { "addSpar", std::to_string(pearls) }, { "type", 1 } }); };
    for (const int32_t claimedBefore : { 0, 5, 6 }) {
        anna.Record("user")["spar"] = 1000;
        save(100);
        PassDays(7);
        const auto claim = [this](int32_t day) { return !IsRefused("Activity_bank.GetAward", { { "day", day }, { "type", 1 } }); };
        for (int32_t day = 0; day < claimedBefore; ++day)
            EXPECT_TRUE(claim(day));
        save(200);
        save(100);
        for (int32_t day = 0; day < 7; ++day)
            EXPECT_TRUE(claim(day)) << day;
        EXPECT_EQ(anna.Has("spar"), 1000 - 400 + 480) << claimedBefore;
    }
    EXPECT_EQ(anna.Row("user_activity", 2, "aid").at("sum"), 0) << "nothing was spent";
}

TEST_F(HallTest, WhatThePointShopSellsIsGivenWhole)
{
    server::Player& anna = client.game.Find("anna");
    anna.Record("user")["point"] = 60;
    const int64_t before = anna.Has("i_1045");
    EXPECT_EQ(Ask("Point.BuyGoods", { { "gid", 3 }, { "num", 2 } }).at("addWards"), "i_1045:10");
    EXPECT_EQ(anna.Has("i_1045"), before + 10);
}

TEST_F(HallTest, OrdinaryPlayersCheerOnceASeason)
{
    client.game.Find("anna").Record("user")["createtime"] = client.game.Find("anna").Now();
    for (int season = 0; season < 2; ++season) {
        EXPECT_TRUE(Ask("NewRank.award_NewRank", { { "type", 0 } }).contains("addWards"));
        EXPECT_TRUE(IsRefused("NewRank.award_NewRank", { { "type", 0 } }));
        PassDays(28);
    }
}

TEST_F(HallTest, EachSeasonHasAPictureWithAHero)
{
    server::Player& anna = client.game.Find("anna");
    anna.Record("user")["createtime"] = anna.Now();
    for (int season = 0; season < 2; ++season) {
        EXPECT_EQ(Ask("Puzzle.init").at("user_puzzle").at("status"), "0,0,0,0,0,0,0,0,0");
        anna.Record("user_puzzle")["status"] = "2,2,2,2,2,2,2,2,2";
        EXPECT_TRUE(Ask("Puzzle.award_Puzzle").contains("addWards"));
        EXPECT_TRUE(IsRefused("Puzzle.award_Puzzle", {}));
        PassDays(28);
        EXPECT_EQ(Ask("Main.test").at("user_puzzle").at("isGet"), 0); // also before the player opens the new picture
    }
}

TEST_F(HallTest, WhoHasRaisedAllHeroesCanCompleteThePicture)
{
    for (json::value& hero : client.game.Find("anna").Rows("user_pet"))
        hero.as_object()["lv"] = 90;
    EXPECT_EQ(Ask("Puzzle.init").at("user_puzzle").at("status"), "0,0,0,0,1,0,0,0,0");
}

TEST_F(HallTest, TheWheelIsFreeTwiceADay)
{
    server::Player& anna = client.game.Find("anna");
    const json::value pid = PlanOf(PlanType::P8_LuckySpin).at("id");
    const auto spin = [&] {
        anna.Record("user")["spar"] = 0;
        return !IsRefused("Plan.getWheelPrize", { { "pid", pid }, { "type", 0 } });
    };
    for (int day = 0; day < 2; ++day) {
        EXPECT_TRUE(spin());
        EXPECT_TRUE(spin());
        EXPECT_FALSE(spin()) << "the third one costs pearls";
        PassDays(1);
    }
}

TEST_F(HallTest, AFullDrawIsDrawnAndTheNextOneBegins)
{
    for (int visit = 0; visit < 30; ++visit) {
        const json::object hall = Ask("Activity_snatch.Init");
        for (const json::value& draw : hall.at("user_activity_snatch").as_array())
            EXPECT_LT(draw.at("num").to_number<int64_t>(), Rows<Base_activitySnatch>().Find(draw.at("snid").to_number<int32_t>())->max);
    }
    EXPECT_FALSE(Ask("Activity_snatch.Init").at("user_activity_snatch_log").as_array().empty());
}

TEST_F(HallTest, FeatsCountTheStagesThatWerePassed)
{
    Ask("Copy.goFight", { { "cid", 101 } });
    Ask("Copy.endFight", { { "cid", 101 }, { "win", 1 }, { "star", "1,1,1" } });
    EXPECT_EQ(client.game.Find("anna").Row("user_achieve", 31, "aid").at("progress"), 1);
}

TEST_F(HallTest, ThereAreEnoughHeroesAndFloorsForAllFeats)
{
    enum Feat : int32_t { Heroes = 2, Floors = 4 };
    const auto& pets = Rows<Base_pet>().All();
    const int64_t heroes = 1 + std::ranges::count(pets, 0, [](const auto& hero) { return hero->lead; }), // the player's own role included
        floors = std::ssize(Rows<Base_copyActivityTower>().All());
    for (const auto& feat : Rows<Base_achieve>().All())
        if (feat->type == Heroes || feat->type == Floors) {
            EXPECT_LE(feat->goal, feat->type == Heroes ? heroes : floors) << feat->id;
        }
}

/// A player who leaves a level of the mine gets what was dug up there.
TEST_F(HallTest, NothingThatWasDugUpStaysBehind)
{
    server::Player& anna = client.game.Find("anna");
    anna.Add("user_experience_dig",
        { { "edid", 1 }, { "shovel", 0 }, { "status", "2,0,1,3" }, { "content", "i_1218:3,0,2_2001,i_1219:1" }, { "content2", "" },
            { "isopen", 1 } });
    EXPECT_EQ(Ask("ExperienceDig.closeTreasure", { { "edid", 1 } }).at("addWards"), "i_1218:3");
}

/// A server with faulty data can send incomplete lines, or fewer states than lines.
TEST_F(HallTest, APlansPanelSkipsLinesThatItCantRead)
{
    Load(R"({ "user_plan": { "pid": 5, "gets": "1", "sum": 70, "sumNote": "Pearls",
        "property": "60#gold:1#First\n\n80#gold:2\n90#gold:3#Third" } })");
    const auto plan = New<Base_plan>();
    plan->id = 5;
    const auto panel = templates.Make<ActivityPanel>("ActivityYYPanelSum", *UIController::Canvas()->Find<Widget>());
    panel->OpenPlan(plan);
    Load(R"({ "user_plan": { "pid": 5, "sum": 75 } })");
    EXPECT_EQ(panel->object->FindAll<TableView>(Look::Everywhere).front()->Rows().size(), 2u);
}

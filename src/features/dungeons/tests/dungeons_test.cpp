#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/dungeons/sweepstatus.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/rows.h"
#include "features/dungeons/model/copyact.h"
#include "features/dungeons/screens/stageinfo.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "testing/ports.h"

using Status = CopySweepBtnStatusVO::Status;

TEST_F(PortsTest, AStageIsSweptAsOftenAsStarsStaminaTriesAndTicketsAllow)
{
    Enter("known");
    const Ptr<User_copy> stage = DataPort::copy->GetCopyBuyID(101); // each attempt costs six points of stamina
    const Ptr<User_item> tickets = DataPort::item->GetUserBag(BaseIDSet::ITEM_SWEEP);
    ASSERT_TRUE(stage && tickets);
    struct Case {
        int32_t stars, action, tries, bought, tickets;
        Status status;
        int32_t most;
    };
    for (const Case& each : {
             Case { 3, 60, 5, 0, 2, Status::Ready, 2 },
             Case { 3, 11, 5, 0, 9, Status::Ready, 1 },
             Case { 2, 60, 5, 0, 9, Status::FewStars, 5 },
             Case { 3, 5, 5, 0, 9, Status::NoAction, 0 },
             Case { 3, 60, 5, 0, 0, Status::NoTicket, 0 },
             Case { 3, 60, 0, 0, 9, Status::CanReset, 0 },
             Case { 3, 60, 0, 99, 9, Status::NoTries, 0 },
         }) {
        stage->starNum = each.stars;
        stage->num = each.tries;
        stage->resetNum = each.bought;
        DataPort::user->data->action = each.action;
        tickets->num = each.tickets;
        const CopySweepBtnStatusVO status(101, true);
        EXPECT_EQ(status.status, each.status) << int(each.status);
        EXPECT_EQ(status.sweepMax, each.most) << int(each.status);
    }
    EXPECT_EQ(CopySweepBtnStatusVO(-5, true).status, Status::Locked);
}

static std::string TextOf(const Widget& panel, std::string_view name)
{
    for (const auto& label : panel.object->FindAll<Label>())
        if (label->object->name == name)
            return label->text;
    throw std::logic_error(fmt::format("there is no {}", name));
}

TEST_F(PortsTest, PanelsTellOfAStage)
{
    Enter("known");
    const auto copy = DataPort::copyAct->GetCopyLast();
    ASSERT_TRUE(copy);
    for (const auto& [name, story] :
        { std::pair("ReadyFightInfo", ""), std::pair("ReadyFightInfo_Goblin", copy->baseData()->story.c_str()) }) {
        const auto panel = templates.Make(name, world)->Find<ReadyFightInfo>();
        panel->Data(copy);
        EXPECT_EQ(TextOf(*panel, "txt_story"), story) << name;
        EXPECT_FALSE(TextOf(*panel, "txt_lv").empty()) << name;
    }
    const auto panel = templates.Make("CopyFightInfo", world)->Find<CopyFightInfo>();
    panel->Data(New<CopySelectChapterVO>(DataPort::copy->GetCopyBuyID(101)));
    EXPECT_FALSE(TextOf(*panel, "txtMissions").empty());
}

TEST_F(PortsTest, WhatScreensPromiseIsGiven)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    const auto ask = [&](const char* request, const json::object& params) {
        const json::object reply = client.game.Ask("anna", request, params).reply;
        EXPECT_FALSE(reply.contains("err1")) << request << json::serialize(reply);
        return reply;
    };

    ask("Tower.Open", {});
    anna.Rows("user_tower").front().as_object()["layer"] = 19;
    ask("Tower.StartFight", {});
    ask("Tower.EndFight", { { "isWin", true }, { "fightpro", "" } });
    EXPECT_TRUE(anna.HasRow("user_ride", 21, "rid")) << "floor 20 brings a mount";

    anna.Record("user_flourish")["mask"] = "3,1,1,1,1,1,1,1"; // the first mask gives life and costs pearls
    anna.Record("user_flourish")["status"] = "1,0,0,0,0,0,0,0";
    ask("Flourish.buyMask", { { "idx", 0 } });
    EXPECT_EQ(anna.Rows("user_flourish_mask").front().at("hp"), 2400);

    anna.Give("i_1045:5");
    const int64_t before = anna.Has("exp");
    anna.Row("user_copy", 101, "copyID")["starMissionStatus"] = "1,1,1";
    const json::object swept = ask("Raids.StartRaids", { { "cid", 101 }, { "modifiedNum", 1 } });
    EXPECT_TRUE(swept.at("raidsAwards").at(0).as_string().starts_with("exp:60,gold:")) << json::serialize(swept);
    EXPECT_NE(anna.Has("exp"), before);

    const int64_t feathers = anna.Has("i_1045");
    for (const auto& [frenzy, learnt] : { std::pair(1, "pexp:20,"), std::pair(0, "pexp:10,") }) {
        ask("Copy.goFight", { { "cid", 101 }, { "frenzy", frenzy } });
        EXPECT_EQ(anna.Has("i_1045"), feathers - 1);
        const json::object won = ask("Copy.endFight", { { "cid", 101 }, { "win", 1 }, { "star", "1,1,1" } });
        EXPECT_TRUE(won.at("addWards").as_string().find(learnt) != json::string::npos) << json::serialize(won);
        EXPECT_TRUE(client.game.Ask("anna", "Copy.endFight", { { "cid", 101 }, { "win", 1 }, { "star", "1,1,1" } }).reply.contains("err1"))
            << "it counts once";
    }

    const auto elite = Rows<Base_openFunc>().First([](const Base_openFunc& row) { return row.typeID == j精英副本; });
    const auto first = Rows<Base_copy>().First([](const Base_copy& row) { return row.type == Base_copy::TYPE_ELITE; });
    EXPECT_EQ(elite->lv, first->openLv) << "a guide leads there as soon as elite stages are announced";
}

TEST_F(PortsTest, TheTowersWoundsHealOvernight)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    client.game.Ask("known", "Tower.StartFight", {});
    client.game.Ask("known", "Tower.EndFight", { { "isWin", false }, { "fightpro", "" }, { "pid1", 1001 }, { "blood1", 0. } });
    EXPECT_EQ(known.Row("user_pet", 1001, "pid")["blood"], 0);
    client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
    client.game.Ask("known", "Tower.Reset", {});
    EXPECT_EQ(known.Row("user_pet", 1001, "pid")["blood"], 100);
    client.game.Ask("known", "Tower.StartFight", {});
    client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
    client.game.Ask("known", "Tower.EndFight", { { "isWin", false }, { "fightpro", "" }, { "pid1", 1001 }, { "blood1", 0. } });
    EXPECT_EQ(known.Row("user_pet", 1001, "pid")["blood"], 100);
}

TEST_F(PortsTest, StagesTrainTheWholeLineUpExceptTheMainRoles)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    const auto isMain = [&](const json::value& hero) {
        return values::NamesId(known.Record("user")["haverole"].as_string(), hero.at("pid").to_number<int64_t>());
    };
    int64_t first = 0, role = 0;
    for (json::value& hero : known.Rows("user_pet")) {
        if (hero.at("position") == 1)
            hero.as_object()["position"] = 0;
        if (isMain(hero))
            role = hero.at("pid").to_number<int64_t>();
        else if (first == 0 && hero.at("lv").to_number<int64_t>() > 0 && hero.at("position") == 0)
            first = hero.at("pid").to_number<int64_t>();
    }
    ASSERT_NE(first, 0);
    known.Row("user_pet", first, "pid")["position"] = 1;
    known.Row("user_pet", first, "pid")["exp"] = 0;
    known.Row("user_pet", role, "pid")["position"] = 2;
    client.game.Ask("known", "Copy.goFight", { { "cid", 101 }, { "frenzy", 0 } });
    client.game.Ask("known", "Copy.endFight", { { "cid", 101 }, { "win", 1 }, { "star", "1,1,1" } });
    EXPECT_GT(known.Row("user_pet", first, "pid")["exp"].to_number<int64_t>(), 0);
    EXPECT_EQ(known.Row("user_pet", role, "pid")["exp"], known.Has("exp")) << "it grows with the player";
}

TEST_F(PortsTest, WhatBeganBeforeMidnightUsesUpNothingOfTheNewDay)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    constexpr int64_t elite = 10101;
    const auto tries = [&] { return known.Row("user_copy", elite, "copyID")["num"].to_number<int32_t>(); };
    const int32_t fresh = tries();
    const auto fight = [&](int64_t pause) {
        client.game.Ask("known", "Copy.goFight", { { "cid", elite }, { "frenzy", 0 } });
        client.game.Ask("known", "RewardOrder.startFight", {});
        client.world.clock.WallNow(client.world.clock.WallNow() + pause);
        client.game.Ask("known", "Copy.endFight", { { "cid", elite }, { "win", 1 }, { "star", "1,1,1" } });
        return client.game.Ask("known", "RewardOrder.endFight", { { "isWin", "1,1,1" }, { "formation", "0,1,2" } }).reply;
    };
    EXPECT_TRUE(fight(86'400).contains("addWards")) << "the orders of yesterday are paid";
    EXPECT_EQ(tries(), fresh);
    EXPECT_EQ(known.Record("user_rewardorder")["statusData"].as_string().find('2'), json::string::npos)
        << "and those of today are all there";
    EXPECT_TRUE(fight(0).contains("addWards"));
    EXPECT_EQ(tries(), fresh - 1);
    EXPECT_TRUE(known.Record("user_rewardorder")["statusData"].as_string().starts_with("2,2,2,1"));

    const std::string fuel(1, known.Record("user_rewardorder")["awardData"].as_string().at(8)); // of the second order
    known.Record("user_rewardorder")["statusData"] = "2,1,1,1,1|1,1,1,1,1|1,1,1,1,1";
    client.game.Ask("known", "RewardOrder.startFight", {});
    json::array& begun = known.Notes("open fights")["bounties"].at("what").as_array();
    begun.insert(begun.begin(), known.DayZero()); // as versions before 2027-01-03 stored it
    client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
    const json::object reply = client.game.Ask("known", "RewardOrder.endFight", { { "isWin", "1,1,1" }, { "formation", "0,1,1" } }).reply;
    EXPECT_TRUE(reply.at("addWards").as_string().ends_with(":" + fuel)) << "each order is paid once";
}

/// A saved world can be older than a chapter. Players who had won the last fight before it can continue there.
TEST_F(PortsTest, NewChaptersOpenForThoseWhoHadFinished)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    known.Row("user_copy", 508, "copyID")["isPass"] = 1;
    while (known.HasRow("user_copy", 6, "chapter"))
        known.Remove("user_copy", 6, "chapter");
    client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
    client.game.Ask("known", "Tower.Open", {});
    EXPECT_TRUE(known.HasRow("user_copy", 601, "copyID"));
}

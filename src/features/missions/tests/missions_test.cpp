#include "data/base/rows.h"
#include "data/dungeons/rows.h"
#include "data/missions/dailyport.h"
#include "data/missions/npcmissionvo.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/openfunc.h"
#include "features/missions/screens/missioncells.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "testing/ports.h"
#include "ui/common/missions/missionjumps.h"

#include <set>

class MissionsTest : public PortsTest {
protected:
    static std::string Mission(int32_t mid, int32_t status = 0)
    {
        return fmt::format(R"({{ "id": {0}, "uid": 7, "mid": {0}, "progress": {1}, "status": {1}, "isReceive": true }})", mid, status);
    }
    /// Returns the side story that is offered to the player, or null.
    static const json::value* Told(server::Player& player)
    {
        const json::array& stories = player.Rows("user_mission_drama");
        const auto told = std::ranges::find_if(stories, [](const json::value& story) { return story.at("isShow") == true; });
        return told == stories.end() ? nullptr : &*told;
    }
    static std::vector<int32_t> Story()
    {
        std::vector<int32_t> ids;
        for (const auto& mission : DataPort::mission->GetAllMissionBuyType(1))
            ids.push_back(mission->mid);
        return ids;
    }
};

TEST_F(MissionsTest, ANewMissionTakesThePlaceOfTheLastOneThatIsOver)
{
    Enter("anna");
    Load(fmt::format(R"({{ "delectMissions": 1010, "user_mission": [{}, {}, {}] }})", Mission(1010), Mission(1030), Mission(1050)));
    EXPECT_EQ(Story(), (std::vector { 1030, 1050 })) << "missions that are both updated and over are over";
    Load(fmt::format(R"({{ "updateMission": {} }})", Mission(1070)));
    EXPECT_EQ(Story(), (std::vector { 1070, 1030, 1050 }));
}

TEST_F(MissionsTest, ATalkKnowsItsSpeakers)
{
    Enter("anna");
    DataPort::user->data->name = "Anna";
    Load(fmt::format(R"({{ "user_mission": {} }})", Mission(1030)));
    const auto mission = DataPort::mission->GetUserMission(1030);
    mission->BaseMission()->talk = "{npc}Hello {user}!|a2#{me}At last.|{me1}And me.|Nobody's word.";
    const NpcMissionVO talk(mission);
    ASSERT_EQ(talk.talks.size(), 4u);
    EXPECT_EQ(talk.nameNpc, "Baker Oona");
    EXPECT_EQ(talk.talks[0].text, "Hello Anna!");
    EXPECT_TRUE(talk.talks[0].isNpc && talk.talks[3].isNpc);
    EXPECT_EQ(talk.talks[1].text + talk.talks[1].face + talk.talks[1].name, "At last._2Anna");
    EXPECT_EQ(talk.talks[2].name, "Lantern Keeper");
}

/// The player Anna is new and does one mission of the story after the other.
class StoryTest : public MissionsTest {
protected:
    StoryTest()
    {
        Enter("anna");
        anna.Record("user")["teachID"] = 0;
    }

    bool Ask(const char* request, const json::object& params)
    {
        const json::object reply = client.game.Ask("anna", request, params).reply;
        const bool isDone = !reply.contains("err") && !reply.contains("err1");
        EXPECT_TRUE(isDone) << request << json::serialize(params) << json::serialize(reply);
        return isDone;
    }
    bool Clear(const json::value& stage)
    {
        return Ask("Copy.goFight", { { "cid", stage }, { "frenzy", 0 } })
            && Ask("Copy.endFight", { { "cid", stage }, { "win", 1 }, { "star", "1,1,1" } });
    }
    bool Combat(int32_t cid, int32_t type)
    {
        return Ask("CopyActivityCombat.init", {}) && Ask("CopyActivityCombat.start", { { "cid", cid }, { "type", type } })
            && Ask("CopyActivityCombat.end", { { "cid", cid }, { "type", type }, { "win", 1 }, { "star", "1,1,1" }, { "awards", 0 } });
    }
    /// Buys the first item of a shop that the player can pay for.
    bool Shop(const char* name, int32_t type)
    {
        if (!Ask("Exchange.GetInitData", { { "type", name }, { "refresh", "0" } }))
            return false;
        for (int32_t index = 0; index < 6; ++index) {
            const json::object reply = client.game.Ask("anna", "Exchange.Buy", { { "type", type }, { "index", index } }).reply;
            if (std::ranges::none_of(std::array { "noMoney", "noGroup", "noLadder" }, [&](auto* why) { return reply.contains(why); }))
                return true;
        }
        return false;
    }
    bool DoNextMission()
    {
        const auto mission = std::ranges::find_if(anna.Rows("user_mission"),
            [](const json::value& each) { return Rows<Base_mission>().Find(each.at("mid").to_number<int32_t>())->isMain == 1; });
        if (mission == anna.Rows("user_mission").end())
            return false;
        const auto row = Rows<Base_mission>().Find(mission->at("mid").to_number<int32_t>());
        while (anna.Has("lv") < row->lv)
            anna.Give("exp:1000"); // The player gains this experience by repeating earlier stages.
        bool isDone = mission->at("isReceive").as_bool() || Ask("Mission.ReceiveMission", { { "mid", row->id } });
        if (const json::value* stage = row->idictProperty().if_contains("cid")) {
            EXPECT_GE(anna.Has("lv"), Rows<Base_copy>().Find(stage->to_number<int32_t>())->openLv) << row->name;
            if (*stage == 103) {
                anna.Did("Box.pump");
                isDone &= Ask("Pet.UpPetLv", { { "id", anna.Row("user_pet", 1002, "pid")["id"] }, { "iid", "1000" }, { "num", "1" } });
            }
            isDone &= Clear(*stage);
        } else if (row->idictProperty().contains("deed")) {
            isDone &= Ask("Rune.EquipRune", { { "pid", 1002 }, { "index", -1 } }) && Ask("Rune.RiseRune", { { "pid", 1002 } });
        }
        return Ask("Mission.GetMissionAward", { { "mid", row->id } }) && isDone;
    }

    server::Player& anna = client.game.Find("anna");
};

/// Until the last function is unlocked, the player must need nothing but higher levels.
TEST_F(StoryTest, LeadsToTheLastUnlock)
{
    while (DoNextMission()) { }
    EXPECT_EQ(anna.Has("teachID"), 17) << "the tutorial is over";
    for (const auto& row : Rows<Base_openFunc>().All())
        EXPECT_GE(anna.Has("lv"), row->lv) << row->name;
    EXPECT_EQ(client.game.Ask("anna", "Mission.GetMissionAward", { { "mid", 1010 } }).reply.count("err1"), 1u) << "pays once";
}

TEST_F(StoryTest, LessonsPassOverAFightThatIsWonAlready)
{
    while (anna.Has("teachID") < 9 && DoNextMission()) { }
    Ask("Box.pump", { { "num", 10 }, { "type", 11 } });
    Clear(103);
    EXPECT_EQ(anna.Has("teachID"), 10);
    Ask("Pet.UpPetLv", { { "id", anna.Row("user_pet", 1002, "pid")["id"] }, { "iid", "1000" }, { "num", "1" } });
    EXPECT_EQ(anna.Has("teachID"), 13) << "its award";
    Ask("Mission.GetMissionAward", { { "mid", 1050 } });
    EXPECT_EQ(anna.Has("teachID"), 14) << "runes";
}

/// The tutorial must not wait for the player to accept a mission that is accepted already.
TEST_F(StoryTest, LessonsPassOverAMissionThatIsTakenAlready)
{
    while (anna.Has("teachID") < 9 && DoNextMission()) { }
    Ask("Box.pump", { { "num", 10 }, { "type", 11 } });
    while (anna.Has("teachID") < 14 && DoNextMission()) { }
    Ask("Rune.EquipRune", { { "pid", 1029 }, { "index", -1 } });
    EXPECT_EQ(anna.Has("teachID"), 15);
    Ask("Mission.GetMissionAward", { { "mid", 1060 } });
    Ask("Mission.ReceiveMission", { { "mid", 1070 } });
    Ask("Rune.RiseRune", { { "pid", 1029 } });
    EXPECT_EQ(anna.Has("teachID"), 17);
}

/// A new function must be usable at once, with what the player gets for its mission.
TEST_F(StoryTest, PaysForTheFirstUseOfWhatOpens)
{
    const int64_t role = anna.Has("roleId");
    const auto find = [&](std::string_view table, std::string_view column, int64_t id, std::string_view wanted = "id") {
        return anna.Row(table, id, column)[wanted];
    };
    const auto equipment = [&](int32_t eid) { return find("user_equip", "eid", eid); };
    const auto feed = [&](const char* potions) {
        return Ask("Pet.UpPetLv", { { "id", find("user_pet", "pid", 1002) }, { "iid", "1000" }, { "num", potions } });
    };
    constexpr int32_t boots = 31602, corvo = 200'001;
    const std::map<std::string_view, std::function<bool()>> uses {
        { "What Do They Call You?", [&] { return Ask("Main.ResetName", { { "rename", "Nell" }, { "isInit", 1 } }); } },
        { "A Weapon of Your Own", [&] { return Ask("Copy.getaward", { { "id", 2 } }); } },
        { "Well Dressed", [&] { return Ask("Equip.equip", { { "eids", json::serialize(equipment(boots)) }, { "pid", role } }); } },
        { "A Sip of Insight", [&] { return feed("1"); } },
        { "New Tricks", [&] { return Ask("Skill.UpdateSkillLv", { { "pid", 1002 }, { "skillid", 100200 } }); } },
        { "Who's Inside?", [&] { return Ask("Box.pump", { { "type", 11 }, { "num", 10 } }); } },
        { "Armed by Chance", [&] { return Ask("Box.pump", { { "type", 1 }, { "num", 1 } }); } },
        { "By Moonlight", [&] { return Ask("Box.pump", { { "type", 2 }, { "num", 1 } }); } },
        { "Hello, Harbour", [&] { return Ask("Chat.worldChat", { { "name", "" }, { "msg", "Hello" }, { "isWorldTalk", 0 } }); } },
        { "A Letter for You", [&] { return Ask("Mail.ReadingMail", { { "id", anna.Mails().at(0).at("id") } }); } },
        { "A Friend in Need", [&] { return Ask("Social.makeFriendAskFor", { { "fid", corvo } }); } },
        { "Who Is Who", [&] { return Ask("Ranking.getRanking", { { "type", "Lv" } }); } },
        { "Fair and Square",
            [&] {
                const json::object arena = client.game.Ask("anna", "Ladder.InitLadder", {}).reply.at("user_ladder").as_object();
                const json::value& opponent = arena.at("players").at(0).at("uid");
                return Ask("Ladder.ReadyFight", { { "puid", opponent } })
                    && Ask("Ladder.fightEnd", { { "puid", opponent }, { "isWin", 1 } });
            } },
        { "First Floor",
            [&] {
                return Ask("Tower.Open", {}) && Ask("Tower.StartFight", {})
                    && Ask("Tower.EndFight", { { "isWin", true }, { "fightpro", "" } });
            } },
        { "Wanted",
            [&] { return Ask("RewardOrder.startFight", {}) && Ask("RewardOrder.endFight", { { "isWin", "1" }, { "formation", "0" } }); } },
        { "Too Big for One",
            [&] { return Ask("WorldBoss.accept_self", {}) && Ask("WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1000 } }); } },
        { "The Siege, Part 1", [&] { return Combat(101, 2); } },
        { "Another Tale, Part 1", [&] { return Combat(111, 0); } },
        { "Famous Names", [&] { return Combat(4, 1); } }, // against the hero of the day
        { "Three in a Row", [&] { return Ask("LadderHigh.battleBegin", {}) && Ask("LadderHigh.endBattle", { { "win", 0 } }); } },
        { "Masks and Swords", [&] { return Ask("Flourish.init", {}) && Ask("Flourish.startFight", { { "fid", 1 } }); } },
        { "The Hall of Glory", [&] { return Ask("Matching.open", {}) && Ask("Matching.endFight", { { "win", 1 } }); } },
        { "Golden Touch", [&] { return Ask("GoldPointing.SparExchangeGold", { { "num", 1 } }); } },
        { "Market Day", [&] { return Shop("silver", 1); } },
        { "Badges for Goods", [&] { return Shop("ladder", 2); } },
        { "Ranked Goods", [&] { return Ask("Matching.BuyFromShop", { { "id", 1 }, { "num", 1 } }); } },
        { "Stars in a Chest", [&] { return Ask("Copy.GetBoxPrize", { { "chapter", 1 }, { "copyType", 1 }, { "index", 1 } }); } },
        { "Proud of It", [&] { return Clear(101) && Ask("Mission.GetMissionAward", { { "mid", 3011 } }); } },
        { "Sparks", [&] { return Ask("Equip.UpdateLv", { { "id", equipment(boots) }, { "useid", "i_1401:5" } }); } },
        { "In One Go", [&] { return Ask("Raids.StartRaids", { { "cid", 101 }, { "modifiedNum", 2 } }); } },
        { "Every Day", [&] { return feed("1") && Ask("Mission.GetMissionDailyAward", { { "mid", 2 } }); } },
        { "Somebody at Your Back",
            [&] {
                return Ask("Formation.SetFormation", { { "keystr", "adventureFormation" }, { "posstr", fmt::format("{},1002", role) } });
            } },
        { "New Clothes", [&] { return Ask("Dress.equip", { { "did", 101 } }); } },
        { "A Plan of One's Own", [&] { return Ask("Skill.selectTactics", { { "pid", role }, { "id", 1 }, { "index", 1 } }); } },
        { "Always Hungry", [&] { return Ask("Ride.LvUp", { { "rid", 31 } }); } },
        { "In the Saddle", [&] { return Ask("Ride.EquipRide", { { "rid", 31 } }); } },
        { "The Same at Night", [&] { return Clear(10101); } },
        { "Star Parts", [&] { return Ask("PetSatr.equip", { { "id", find("user_pet_star_item", "sid", 10041) }, { "type", 1 } }); } },
        { "Something Old", [&] { return Ask("Artifact.init", {}) && Ask("Artifact.add_artifact_spec", { { "aid", 1 }, { "num", 0 } }); } },
        { "Into the Fire",
            [&] { return Ask("FurnaceNew.ordinaryFuse", { { "num", 1 }, { "assignation", 0 }, { "cardlist", "1003:1,1005:1" } }); } },
        { "It Sparkles", [&] { return Ask("Gem.Mosaic", { { "gid", 40101 }, { "equipid", equipment(boots) }, { "index", 0 } }); } },
        { "Better Than New",
            [&] {
                return Ask("Equip.UpdateLv", { { "id", equipment(boots) }, { "useid", "i_1401:25" } })
                    && Ask("Equip.RiseLv", { { "id", equipment(boots) } });
            } },
        { "Stones for Heroes", [&] { return Ask("Gem.Composite", { { "type", 0 }, { "gid", 40101 }, { "num", 5 } }); } },
        { "Wide Awake",
            [&] { return Ask("Skill.UpdateSkillLv", { { "career", 1 }, { "pid", 1002 }, { "skillid", 100291 }, { "type", 2 } }); } },
        { "A Spring of Spirits", [&] { return Ask("Reiki.upReiki", { { "type", 1 } }); } },
    };
    // Requests that don't do what the mission's text asks for.
    const std::map<std::string_view, std::function<bool()>> failures {
        { "First Floor",
            [&] {
                return Ask("Tower.Open", {}) && Ask("Tower.StartFight", {})
                    && Ask("Tower.EndFight", { { "isWin", false }, { "fightpro", "" } });
            } },
        { "Wanted",
            [&] { return Ask("RewardOrder.startFight", {}) && Ask("RewardOrder.endFight", { { "isWin", "0" }, { "formation", "0" } }); } },
        { "Three in a Row", [&] { return Ask("LadderHigh.open", {}) && Ask("LadderHigh.randStart", {}); } },
    };
    std::set<int32_t> used;
    while (DoNextMission())
        for (const auto& row : Rows<Base_mission>().All()) {
            const auto use = uses.find(row->name);
            if (use == uses.end() || !anna.HasRow("user_mission", row->id, "mid") || !used.insert(row->id).second)
                continue;
            if (const auto failure = failures.find(row->name); failure != failures.end()) {
                EXPECT_TRUE(failure->second()) << row->name;
                EXPECT_EQ(find("user_mission", "mid", row->id, "status"), 0) << row->name << " is done by a failure";
            }
            EXPECT_TRUE(use->second()) << row->name;
            EXPECT_EQ(find("user_mission", "mid", row->id, "status"), 1) << row->name;
        }
    EXPECT_EQ(used.size(), uses.size());
}

TEST_F(StoryTest, TheMissionForAGuildAdvancesThePriceOfFoundingOne)
{
    const auto mission = Rows<Base_mission>().Find(2241); // "Hand in Hand"
    EXPECT_EQ(values::TextIn(mission->idictProperty(), "advance"), values::TextIn(anna.Record("baseInit"), "guildCreate"));
}

TEST_F(MissionsTest, EveryWayToDoWhatADailyMissionSaysCounts)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    constexpr int32_t sweep = 4, potion = 5, summon = 7;
    for (const auto& [mid, deeds] : { std::pair(sweep, std::vector { "Raids.StartRaids", "CopyActivityCombat.outCcastSwept" }),
             std::pair(potion, std::vector { "Item.UseOne", "Item.oneClick", "Pet.UpPetLv" }),
             std::pair(summon, std::vector { "Box.pump", "BoxFree.open", "Box.pokedexCard" }) })
        for (const char* deed : deeds) {
            json::object& mission = known.Row("user_mission_daily", mid, "mid");
            mission["progress"] = mission["status"] = 0;
            known.Did(deed);
            EXPECT_EQ(known.Row("user_mission_daily", mid, "mid")["status"], 1) << deed;
        }
}

/// No two missions may have the same goal at the same time, or one victory would bring the awards of both.
TEST_F(MissionsTest, NothingIsAskedForTwiceAtATime)
{
    Enter("known");
    std::set<std::string> asked;
    for (const json::value& mission : client.game.Find("known").Rows("user_mission")) {
        const auto row = Rows<Base_mission>().Find(mission.at("mid").to_number<int32_t>());
        EXPECT_TRUE(asked.insert(row->info).second) << row->name;
    }
}

TEST_F(MissionsTest, WhatWasNotClaimedComesByLetterTheNextDay)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:20000");
    anna.Record("user")["lively"] = 45;
    anna.Did("Raids.StartRaids");
    anna.Did("Skill.UpdateSkillLv");
    const auto ask = [&](const char* request, json::object params) { return client.game.Ask("anna", request, params).reply; };
    ask("Mission.GetLivelyAward", { { "sort", 1 } });
    const size_t letters = anna.Mails().size();
    for (int32_t day = 1; day <= 2; ++day) {
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
        ask("Main.socket_hold_link", {});
        ASSERT_EQ(anna.Mails().size(), letters + 1) << "once";
        EXPECT_EQ(anna.Mails().back().at("prizes"), "gold:7000,exp:1200,i_1045:5,action:30,i_1402:5,i_1218:1,i_1000:40");
    }
}

TEST_F(MissionsTest, NobodyIsAskedToFeedFullGrownMounts)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    constexpr int32_t feeding = 8;
    for (const bool isGrown : { false, true }) {
        for (json::value& mount : known.Rows("user_ride"))
            if (isGrown) {
                const auto row = Rows<Base_ride>().Find(mount.at("rid").to_number<int32_t>());
                mount.as_object()["rid"] = std::max(row->id, row->nextId);
                mount.as_object()["lv"] = 60;
            }
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
        client.game.Ask("known", "Main.socket_hold_link", {});
        EXPECT_EQ(known.Row("user_mission_daily", feeding, "mid")["status"], isGrown ? 2 : 0);
    }
}

/// What a mission asks for can be done in several places, also in those that its own button opens.
TEST_F(MissionsTest, EachWayToAGoalCounts)
{
    constexpr int32_t riding = 2222, newcomers = 2401;
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:200000");
    anna.Give("r_31:1");
    for (const auto& [mission, request, params] : { std::tuple(riding, "Dress.EquipDressAndRide", json::object { { "rid", "31" } }),
             std::tuple(newcomers, "Sign.signWeek", json::object()) }) {
        client.game.Ask("anna", "Fight.UpdateFight", { { "fight", 1 } });
        EXPECT_EQ(anna.Row("user_mission", mission, "mid")["status"], 0);
        client.game.Ask("anna", request, params);
        EXPECT_EQ(anna.Row("user_mission", mission, "mid")["status"], 1) << request;
    }
}

/// On the second day, a chest of the seven days opens without any finished task.
TEST_F(MissionsTest, AChestOfTheSevenDaysIsAReward)
{
    constexpr int32_t sevenDays = 2010, typeOfEvent = 16;
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:20000");
    const json::object events = client.game.Ask("anna", "Plan.getData", {}).reply;
    client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
    for (const json::value& event : events.at("list").as_array())
        if (event.at("type") == typeOfEvent)
            client.game.Ask("anna", "PlanSevenAct.getFlockAward", { { "id", event.at("id") }, { "index", 0 } });
    EXPECT_EQ(anna.Row("user_mission", sevenDays, "mid")["status"], 1);
}

/// New missions bring things that they need. If the level wasn't reached by handing in a mission, the player reads of them with the new
/// level.
TEST_F(MissionsTest, WhatNewMissionsBringIsToldOnce)
{
    Enter("anna");
    client.game.Find("anna").Give("exp:200000");
    client.game.Ask("anna", "Fight.UpdateFight", { { "fight", 1 } });
    const auto told = [&](json::object params) {
        params["weakID"] = -1;
        return values::TextIn(client.game.Ask("anna", "Main.UpOldLv", params).reply, "addWards");
    };
    EXPECT_EQ(told({ { "followed", 221 } }), "") << "the end of a guide doesn't show a level";
    EXPECT_NE(told({}).find("r_31:1"), std::string::npos);
    EXPECT_EQ(told({}), "");
}

/// There are only a few eggs, so the mission must accept a mount that has hatched before.
TEST_F(MissionsTest, AnEggThatHasHatchedBeforeWillDo)
{
    constexpr int32_t riding = 2222, egg = 2223;
    for (const int32_t lv : { 0, 1 }) {
        const std::string name = lv == 0 ? "anna" : "bob";
        Enter(name);
        server::Player& player = client.game.Find(name);
        player.Give("exp:200000");
        player.Give("r_11:1");
        player.Row("user_ride", 11, "rid")["lv"] = lv;
        player.Notes("missions")["done"].as_array().emplace_back(riding);
        client.game.Ask(name, "Fight.UpdateFight", { { "fight", 1 } });
        EXPECT_EQ(player.Row("user_mission", egg, "mid")["status"], lv);
    }
}

/// Refusing a side story brings the next one, and on the next day the first one is offered again. In this test, all refusals are free on
/// the first day, and none later.
TEST_F(MissionsTest, AStoryThatIsToldOnceDoesNotComeBackAfterARefusal)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:2000000");
    std::multiset<int64_t> told;
    for (int32_t day = 0; day < 3; ++day) {
        while (const json::value* story = Told(anna)) {
            const auto mid = story->at("mid").to_number<int64_t>();
            told.insert(mid);
            anna.Record("user")["dramaNum"] = day == 0 ? 0 : 99;
            client.game.Ask("anna", "Mission.refuseDramaMission", { { "mid", mid }, { "mtype", 1 } });
        }
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
        client.game.Ask("anna", "Main.socket_hold_link", {});
    }
    constexpr int32_t ghost = 1, anvil = 4;
    EXPECT_EQ(told.count(ghost), 3u);
    EXPECT_EQ(told.count(anvil), 2u) << "a free refusal costs nothing";
}

/// Each side story's award is worth more than the fight that it requires, so players may get it only once a day.
TEST_F(MissionsTest, StoriesOfTheTownPayOnceADay)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:2000000");
    const auto ask = [&](const char* request, json::object params) { return client.game.Ask("anna", request, params).reply; };
    const size_t all = Rows<Base_mission_drama>().All().size();
    size_t paid = 0;
    while (const json::value* story = Told(anna)) {
        const json::value mid = story->at("mid");
        ask("Mission.ReceiveMissionDrama", { { "mid", mid } });
        anna.Row("user_mission_drama", mid.to_number<int64_t>(), "mid")["status"] = 2;
        ASSERT_TRUE(ask("Mission.getMissionDramaAward", { { "mid", mid }, { "index", 0 } }).contains("addWards")) << mid;
        if (++paid == all - 1) { // the last story is still open at midnight, and becomes the first one of the new day
            client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
            ask("Main.socket_hold_link", {});
        }
        ASSERT_LE(paid, 2 * all);
    }
    EXPECT_EQ(paid, 2 * all - 1);
    constexpr size_t threeMissions = 7; // the place in the picture
    EXPECT_EQ(values::Entry(anna.Record("user_puzzle")["cur"].as_string(), threeMissions), "3");
    for (const json::value& story : json::array(anna.Rows("user_mission_drama")))
        ask("Mission.refuseDramaMission", { { "mid", story.at("mid") } });
    EXPECT_FALSE(Told(anna)) << "whoever refuses an earlier one hears those after it again";
    EXPECT_FALSE(anna.Rows("user_npc").empty());
    for (const json::value& grateful : anna.Rows("user_npc"))
        EXPECT_EQ(grateful.at("isshow"), 1) << "they stay in the town";
}

TEST_F(MissionsTest, HeroesCountForTheirMissionsWheneverTheyJoined)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    const auto company = [&anna] { return anna.Row("user_mission", 3021, "mid"); };
    EXPECT_EQ(company().at("progress"), 2) << "her role and the first friend";
    anna.Give("p_1013:1");
    EXPECT_EQ(company().at("status"), 1);
}

/// Only a talk at a mission's end presents a new hero. Without one, the hero's name just passes among the awards.
TEST_F(MissionsTest, EveryHeroOfTheStoryIsPresented)
{
    for (const auto& row : Rows<Base_mission>().All())
        if (row->isMain == Base_mission::Story && row->award.find("p_") != std::string::npos)
            EXPECT_TRUE(row->npcEnd != 0 && !row->talkEnd.empty()) << row->id << " " << row->name;
}

TEST_F(MissionsTest, LargeAwardsAreWrittenShort)
{
    for (const auto& [count, text] : { std::pair(9999, "x9999"), { 10'000, "x10K" }, { 25'999, "x25K" } })
        EXPECT_EQ(MissionAwardCellViewPresenter::Short(count), text);
}

/// A mission can be offered as soon as the server supports its request. The client's screen must exist then, too.
TEST_F(MissionsTest, EveryOfferedMissionLeadsToAScreenThatExists)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:2000000");
    client.game.Ask("anna", "Fight.UpdateFight", { { "fight", 1 } });
    const auto check = [](const auto& row) {
        const std::string view = MissionJumps::ViewOf(row.jump);
        const bool isPage = view == "DressUp"; // "DressUp" opens a page in the main hero's window
        EXPECT_TRUE(view.empty() || isPage || templates.Has(view)) << row.id << " " << row.name << " leads to " << view;
    };
    for (const json::value& mission : anna.Rows("user_mission"))
        check(*Rows<Base_mission>().Find(mission.at("mid").to_number<int32_t>()));
    for (const json::value& mission : anna.Rows("user_mission_daily"))
        check(*Rows<Base_mission_daily>().Find(mission.at("mid").to_number<int32_t>()));
}

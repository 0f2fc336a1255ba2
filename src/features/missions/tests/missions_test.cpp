#include "data/base/rows.h"
#include "data/ports/user.h"
#include "data/records/mission.h"
#include "data/records/user.h"
#include "data/tables/dungeons.h"
#include "data/tables/levels.h"
#include "features/missions/model/missiondailyport.h"
#include "features/missions/model/missionjumps.h"
#include "features/missions/model/missionport.h"
#include "features/missions/model/npcmissionvo.h"
#include "features/missions/screens/missioncells.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"

class MissionsTest : public PortsTest {
protected:
    static std::string Mission(int32_t mid, int32_t status = 0)
    {
        return fmt::format(R"({{ "id": {0}, "uid": 7, "mid": {0}, "progress": {1}, "status": {1}, "isReceive": true }})", mid, status);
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

/// A new player who only follows the story never waits for stamina, a level or anything else, and comes to the last unlock.
TEST_F(MissionsTest, TheStoryLeadsToTheLastUnlockInOneSitting)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    const auto ask = [&](const char* request, const json::object& wish) {
        const json::object reply = client.game.Ask("anna", request, wish).reply;
        EXPECT_FALSE(reply.contains("err") || reply.contains("err1")) << request << json::serialize(wish) << json::serialize(reply);
        return !HasFailure();
    };
    const auto story = [&]() -> const json::object* {
        for (const json::value& mission : anna.All().at("user_mission").as_array())
            if (Rows<Base_mission>().Find(mission.at("mid").to_number<int32_t>())->isMain == 1)
                return &mission.as_object();
        return nullptr;
    };
    anna.Record("user")["teachID"] = 0;
    while (const json::object* mission = story()) {
        const auto row = Rows<Base_mission>().Find(mission->at("mid").to_number<int32_t>());
        ASSERT_GE(anna.Has("lv"), row->lv) << row->name;
        if (!mission->at("isReceive").as_bool())
            ASSERT_TRUE(ask("Mission.ReceiveMission", { { "mid", row->id } }));
        if (const json::value* stage = row->idictProperty().if_contains("cid")) {
            ASSERT_GE(anna.Has("lv"), Rows<Base_copy>().Find(stage->to_number<int32_t>())->openLv) << row->name;
            if (*stage == 103) {
                anna.Did("Box.pump");
                ASSERT_TRUE(ask("Pet.UpPetLv", { { "id", anna.Row("user_pet", 1002, "pid")["id"] }, { "iid", "1000" }, { "num", "1" } }));
            }
            ASSERT_TRUE(ask("Copy.goFight", { { "cid", *stage }, { "frenzy", 0 } }));
            ASSERT_TRUE(ask("Copy.endFight", { { "cid", *stage }, { "win", 1 }, { "star", "1,1,1" } }));
        } else if (row->idictProperty().contains("deed")) {
            ASSERT_TRUE(ask("Rune.EquipRune", { { "pid", 1002 }, { "index", -1 } })) << row->name;
            ASSERT_TRUE(ask("Rune.RiseRune", { { "pid", 1002 } }));
        }
        ASSERT_TRUE(ask("Mission.GetMissionAward", { { "mid", row->id } })) << row->name;
    }
    EXPECT_EQ(anna.Has("teachID"), 17) << "the tutorial is over";
    for (const auto& row : Rows<Base_openFunc>().All())
        EXPECT_GE(anna.Has("lv"), row->lv) << row->name;
    EXPECT_EQ(client.game.Ask("anna", "Mission.GetMissionAward", { { "mid", 1010 } }).reply.count("err1"), 1u) << "pays once";
}

TEST_F(MissionsTest, LargeAwardsAreWrittenShort)
{
    for (const auto& [count, text] : { std::pair(9999, "x9999"), { 10'000, "x10K" }, { 25'999, "x25K" } })
        EXPECT_EQ(MissionAwardCellViewPresenter::Short(count), text);
}

/// A mission is offered as soon as its request is answered. Then its screen must be there, too.
TEST_F(MissionsTest, EveryOfferedMissionLeadsToAScreenThatExists)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:2000000");
    client.game.Ask("anna", "Fight.UpdateFight", { { "fight", 1 } });
    for (const json::value& mission : anna.Rows("user_mission")) {
        const auto row = Rows<Base_mission>().Find(mission.at("mid").to_number<int32_t>());
        const std::string view = MissionJumps::ViewOf(row->jump);
        const bool isPage = view == "DressUp"; // opens a page of the main role's window
        EXPECT_TRUE(view.empty() || isPage || templates.Has(view)) << row->id << " " << row->name << " leads to " << view;
    }
}

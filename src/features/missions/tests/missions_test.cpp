#include "core/awards.h"
#include "data/base/rows.h"
#include "data/ports/user.h"
#include "data/records/mission.h"
#include "data/records/user.h"
#include "data/tables/heroes.h"
#include "data/tables/levels.h"
#include "features/missions/model/missiondailyport.h"
#include "features/missions/model/missionjumps.h"
#include "features/missions/model/missionport.h"
#include "features/missions/model/npcmissionvo.h"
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

/// A new player who only follows the story, and never fights for anything else, comes to every level in time.
TEST_F(MissionsTest, TheStoryLeadsToTheLastUnlock)
{
    int64_t exp = 0;
    const auto levelOf = [](int64_t gained) {
        int32_t lv = 1;
        for (const auto& row : Rows<Base_exp, "lv">().All())
            lv = row->exp2 <= gained ? row->lv : lv;
        return lv;
    };
    for (const auto& row : Rows<Base_mission, "id">().All()) {
        if (row->isMain != 1)
            continue;
        EXPECT_GE(levelOf(exp), row->lv) << row->name;
        for (const Award& award : ReadAwards(row->award))
            exp += award.code == "exp" ? award.count : 0;
    }
    for (const auto& row : Rows<Base_openFunc>().All())
        EXPECT_GE(levelOf(exp), row->lv) << row->name;
}

/// Each step of the game server's story is played by its requests alone.
TEST_F(MissionsTest, EveryOfferedMissionLeadsToAScreenThatExists)
{
    Enter("anna");
    server::Player& anna = client.game.Find("anna");
    anna.Give("exp:2000000");
    client.game.Ask("anna", "Fight.UpdateFight", { { "fight", 1 } });
    for (const json::value& mission : anna.Rows("user_mission")) {
        const auto row = Rows<Base_mission>().Find(mission.at("mid").to_number<int32_t>());
        const std::string view = MissionJumps::ViewOf(row->jump);
        EXPECT_TRUE(view.empty() || templates.Has(view)) << row->id << " " << row->name << " leads to " << view;
    }
}

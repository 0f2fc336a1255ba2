#include "data/activities/eggport.h"
#include "data/activities/gamerecords.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/dungeons/sweepport.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"
#include "data/guild/port.h"
#include "data/guild/warport.h"
#include "data/guild/warrecords.h"
#include "data/maids/port.h"
#include "data/maids/records.h"
#include "features/activities/model/activitysnatchlog.h"
#include "features/activities/model/activitytreasure.h"
#include "features/activities/model/dig.h"
#include "features/activities/model/luckygamelog.h"
#include "features/activities/model/plantreasure.h"
#include "features/dungeons/model/worldboss.h"
#include "net/socketcontroller.h"
#include "testing/ports.h"

namespace {

class PlanListener : public Component {
public:
    void OnAdd(const Ptr<Base_plan>& plan) { heard += fmt::format("+{} ", plan->id); }
    void OnRemove(const Ptr<Base_plan>& plan) { heard += fmt::format("-{} ", plan->id); }

    std::string heard;
};

}
DESCRIBE(PlanListener)

TEST_F(PortsTest, PlansThatAreNoLongerListedAreOver)
{
    const auto listener = world.Create("Plans")->Add<PlanListener>();
    DataPort::activity->OnAddNewPlan.Add(*listener, &PlanListener::OnAdd);
    DataPort::activity->OnRemoveOldPlan.Add(*listener, &PlanListener::OnRemove);
    DataPort::activity->LoadBasePlan(json::parse(R"([{"id":1},{"id":2,"status":1}])"));
    DataPort::activity->LoadBasePlan(json::parse(R"([{"id":2},{"id":3}])"));
    EXPECT_EQ(listener->heard, "+1 +2 +2 +3 -1 ");
    EXPECT_TRUE(DataPort::activity->IsPlanCanGetPrize(2));
}

TEST_F(PortsTest, TheStaminaGiftWaitsInItsHours)
{
    // A day begins at midnight in the server's time zone (UTC+8), wherever the player is.
    const int32_t midnight = 1'800'000'000 / 86'400 * 86'400 - 8 * 3600;
    const auto activity = DBH().SelectFirstDB<Base_activity>("base_activity", "id = 8");
    const json::value& slot = activity->propertyDataSeven().at("0");
    const int32_t from = values::ParsedInt(slot.at("timeS"));
    Load(R"({ "user_activity_action": { "id": 1, "uid": 7, "status": "0", "lastTime": 0 } })");
    Now(midnight + from);
    EXPECT_FALSE(DataPort::activity->GetActionStatus());
    Now(midnight + from + 1);
    EXPECT_TRUE(DataPort::activity->GetActionStatus());
}

TEST_F(PortsTest, TheTreasureCountsDownAfreshWhenItsTimeGrows)
{
    const auto load = [](int32_t seconds) {
        Load(fmt::format(R"({{ "user_activity_treasure": {{ "id": 1, "uid": 7, "num": 0, "ET": {} }} }})", 1'800'000'000 + seconds));
    };
    load(10);
    client.Pass(3);
    const auto treasure = DataPort::activityTreasure->GetUserOne();
    EXPECT_NEAR(treasure->ETNow, 7, 1);
    Now(1'800'000'000);
    load(100);
    client.Pass(3);
    EXPECT_NEAR(treasure->ETNow, 97, 1);
}

TEST_F(PortsTest, ThePlayersOwnTreasureCountsDownBesideOthers)
{
    const auto treasure = [](int32_t id, int32_t uid, int32_t seconds) {
        return fmt::format(R"({{ "id": {}, "uid": {}, "num": 0, "pid": 4, "ET": {} }})", id, uid, 1'800'000'000 + seconds);
    };
    const std::string both = treasure(1, 9, 50) + "," + treasure(2, 7, 100);
    Load(fmt::format(R"({{ "user_activity_treasure": [{0}], "user_plan_treasure": [{0}] }})", both));
    const auto hall = DataPort::activityTreasure->GetUserOne();
    const auto plan = DataPort::activityYY->planTreasure->GetUserOne(4);
    client.Pass(3);
    EXPECT_NEAR(hall->ETNow, 97, 1);
    EXPECT_NEAR(plan->ETNow, 97, 1);
}

TEST_F(PortsTest, SweepsAreAskedForWhenTheirTimeHasRunOut)
{
    int32_t requests = 0;
    SocketController::answersOffline = [&](std::string_view name, const json::object&, const SocketController::Answered&) {
        requests += name == "Raids.RecoveryRaids";
        return true;
    };
    Load(R"({ "user_raids": { "id": 1, "uid": 7, "raidsNum": 0, "recoveryET": 1800000005, "addRaidsNum": 0, "todayLogin": 0 } })");
    client.Pass(3);
    DataPort::raids->RecoveryFinish();
    EXPECT_EQ(requests, 0);
    client.Pass(4);
    EXPECT_EQ(requests, 1);
    DataPort::raids->RecoveryFinish();
    EXPECT_EQ(requests, 1) << "once a minute is enough";
}

TEST_F(PortsTest, TheSnatchLogKeepsTheNewestTen)
{
    for (int id = 1; id <= 11; ++id)
        Load(fmt::format(
            R"({{ "user_activity_snatch_log": {{ "id": {}, "uid": 9, "name": "", "period": 1, "snid": 1, "isOpen": true, "content": "", "isGet": false, "num": 1 }} }})",
            id));
    const auto& log = DataPort::activitySnatchLog->GetDataAll();
    EXPECT_EQ(log.size(), 10u);
    EXPECT_EQ(log.front()->id, 11);
    EXPECT_EQ(log.back()->id, 2);
}

TEST_F(PortsTest, GemBoardsGoByTheirOwnIdOrTheirLevel)
{
    const auto board = [](int32_t id, int32_t level) {
        return fmt::format(R"({{"id":{},"uid":7,"edid":{},"shovel":1,"status":"","content":"","content2":"","isopen":1}})", id, level);
    };
    Load(fmt::format(R"({{ "user_experience_dig": [{},{},{},{}] }})", board(51, 1), board(52, 2), board(53, 3), board(3, 4)));
    Load(R"({ "delete_user_experience_dig": { "edid": 1 } })");
    EXPECT_FALSE(DataPort::dig->GetUserByBaseID(1));
    Load(R"({ "delete_user_experience_dig": ["52", { "edid": 3 }] })");
    EXPECT_EQ(DataPort::dig->queue.size(), 1u);
    Load(fmt::format(R"({{ "user_experience_dig": {} }})", board(3, 5)));
    EXPECT_EQ(DataPort::dig->queue[0]->edid, 5);
}

TEST_F(PortsTest, MaidsBringTheHeroesNewsOnlyWithALevel)
{
    const auto maid = [](int32_t id, int32_t mid, int32_t lv, bool train) {
        return fmt::format(
            R"({{"id":{},"uid":7,"mid":{},"lv":{},"exp":0,"goldlv":0,"giftlv":0,"boxlv":0,"train":{},"ET":{},"status":0,"fightST":0,"ouid":0,"opponent":""}})",
            id, mid, lv, train, train ? 1'800'003'600 : 0);
    };
    Load(fmt::format(R"({{ "user_maid": [{},{}] }})", maid(1, 1, 3, true), maid(2, 2, 0, false)));
    Port_Maid& port = *DataPort::maid;
    const float before = port.GetMaidProperty(port.getAllUserMaids(), true)[0].FightPower();
    EXPECT_EQ(port.getNumTravel(*port.GetCurrMaid()), 5);
    EXPECT_EQ(port.GetBestNew()->mid, 2) << "what the current one becomes";
    Load(fmt::format(R"({{ "user_maid": {} }})", maid(1, 1, 9, true)));
    EXPECT_GT(port.GetMaidProperty(port.getAllUserMaids(), true)[0].FightPower(), before);
    EXPECT_EQ(port.getAward("gold:100,gift:5,i_1001:1"), (std::array<std::string, 4> { "100", "5", "1", "i_1001:1" }));
    EXPECT_EQ(port.getAward("gold:100,a|b|c,x"), (std::array<std::string, 4> { "100", "0", "4", "x" }));
}

TEST_F(PortsTest, ArtifactsGainWithTheirSlotsAndWishesEnd)
{
    Port_Artifact& port = *DataPort::artifact;
    const auto load = [](const char* slots, int32_t lv = 1) {
        Load(fmt::format(
            R"({{ "user_artifact": {{ "id": 1, "uid": 7, "aid": 1, "lv": {}, "spec": "{}", "soul": 0, "slv": 0, "luck": 0 }} }})", lv,
            slots));
    };
    for (const int32_t slot : { 11, 12, 13 }) // the slots in the sample tables add no attributes
        port.SelectFirstBase(slot)->spec_role = R"({"hp":100})";
    load("2,2,0,0,0,0");
    const float two = port.GetArtifactPropertyAll(port.queue.All(), true)[0].FightPower();
    load("2,2,2,0,0,0");
    const float three = port.GetArtifactPropertyAll(port.queue.All(), true)[0].FightPower();
    EXPECT_GT(three, two * 1.5f) << "three slots give 10 % on top";
    EXPECT_FALSE(port.IsArtifactDiskRed(1));
    EXPECT_EQ(port.GetActivityNum(1), 3);

    Load(fmt::format(R"({{ "user_artifact_wish_log": [{{ "id": 1, "uid": 7, "aid": 1, "endTime": {}, "isGet": 0 }}] }})", 1'800'000'010));
    EXPECT_TRUE(port.GetUserArtifactWishOnWishing(-1));
    EXPECT_FALSE(port.GetUserArtifactWishOnWished(-1));
    Now(1'800'000'011);
    EXPECT_TRUE(port.GetUserArtifactWishOnWished(-1));
    Load(R"({ "user_artifact_wish_log": { "aid": 1, "isGet": 1 } })");
    EXPECT_TRUE(port.listUserArtifactWishLog.empty());
}

TEST_F(PortsTest, TheWorldBossRankingNamesAlliesAndShares)
{
    const json::object row
        = json::parse(R"({"uid":7,"fid":"201,305","total":1000,"hurt":"200,300","friend":[{"uid":"305","name":"Cy","lv":1,"roleId":1},
        {"uid":"7","name":"Anna","lv":30,"roleId":1001},{"uid":"999","name":"Di","lv":1,"roleId":1}]})")
              .as_object();
    const WorldBossRank rank(row, 3);
    EXPECT_EQ(rank.name, (std::vector<std::string> { "Anna", "", "Cy" }));
    EXPECT_EQ(rank.hurt, (std::vector<int32_t> { 500, 200, 300 }));
    EXPECT_EQ(rank.rankNum, 3);
    Load(R"({ "user_worldboss_ranking": null })");
    EXPECT_EQ(DataPort::worldBoss->userWorldBossRank->rankNum, 666);
}

TEST_F(PortsTest, OnlyTheNewestNotableDrawsAreTold)
{
    std::string draws;
    for (int i = 0; i < 35; ++i)
        draws += fmt::format(
            R"({}{{"id":{},"pid":4,"uid":7,"name":"Anna","type":{},"time":{},"content":"gold"}})", i ? "," : "", i, i % 4, i);
    Port_LuckyGameLog& port = *DataPort::activityYY->planLuckGameLog;
    port.Load(json::parse("[" + draws + "]"), LuckGameLogType::ALL);
    EXPECT_EQ(port.GetListUserLog(4, LuckGameLogType::MY).size(), 30u);
    EXPECT_EQ(port.GetListUserLog(4, LuckGameLogType::MY)[0]->time, 34);
    EXPECT_EQ(port.GetListUserLog(4, LuckGameLogType::ALL).size(), 17u);
}

TEST_F(PortsTest, CityResultsBelongToTheBoutInWhichTheyCame)
{
    const auto period = [](int32_t bout) { return fmt::format(R"("user_guild_fight_period": {{ "id": 3, "bout": {} }})", bout); };
    const char* city = R"("user_guild_fight_city": [{ "id": 1, "gid": 5, "city": 2, "point": 4 }])";
    Load(fmt::format("{{ {} }}", city));
    Load(fmt::format("{{ {} }}", period(1)));
    EXPECT_EQ(DataPort::guildFight->getUserCity(2).size(), 1u);
    Load(fmt::format("{{ {} }}", period(2)));
    EXPECT_TRUE(DataPort::guildFight->getUserCity(2).empty());
    Load(fmt::format("{{ {} }}", city));
    EXPECT_EQ(DataPort::guildFight->getUserCity(2).size(), 1u);
}

TEST_F(PortsTest, TheHighestFloorWinsAndTheNextOneIsFought)
{
    const auto floor = [](int32_t id, int32_t layer) {
        return fmt::format(R"({{"id":{},"uid":7,"towerid":1,"layer":{},"isPass":true,"fightPro":""}})", id, layer);
    };
    Load(fmt::format(
        R"({{ "user_copyActivity_tower": [{},{},{}], "user_tower": [{{ "id": 1, "uid": 9, "layer": 8 }}, {{ "id": 2, "uid": 7, "layer": 2 }}] }})",
        floor(1, 3), floor(2, 7), floor(3, 7)));
    EXPECT_EQ(DataPort::tower->getCurrLayer()->id, 3);
    EXPECT_EQ(DataPort::tower->GetMainTower()->id, 2);
    EXPECT_TRUE(DataPort::tower->HasNextLayer());
    EXPECT_FALSE(Port_Tower::CanFight(2, false));
    EXPECT_TRUE(Port_Tower::CanFight(3, false));
}

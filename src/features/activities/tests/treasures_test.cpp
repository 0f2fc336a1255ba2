#include "data/activities/gamerecords.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/records.h"
#include "features/activities/model/activitysnatchlog.h"
#include "features/activities/model/activitytreasure.h"
#include "features/activities/model/dig.h"
#include "features/activities/model/luckygamelog.h"
#include "features/activities/model/plantreasure.h"
#include "testing/ports.h"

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

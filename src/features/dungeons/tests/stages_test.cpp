#include "battle/flow/gameinfo.h"
#include "data/dungeons/campaignport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/records.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/dungeons/sweepport.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/dungeons/model/copyact.h"
#include "net/socketcontroller.h"
#include "testing/ports.h"

using M::Battle::GameInfo;

namespace {

std::string Copy(int32_t cid, int32_t chapter, int32_t type, int32_t isPass, int32_t num = 3)
{
    return fmt::format(
        R"({{"id":{0},"uid":7,"copyID":{0},"chapter":{1},"copyType":{2},"share":"","isPass":{3},"isFirst":0,"num":{4},"resetNum":0,"starMissionStatus":"1,1,0"}})",
        cid, chapter, type, isPass, num);
}

}

TEST_F(PortsTest, OnlyOpenStagesWithTriesAndStaminaCanBeFought)
{
    const auto load = [](int32_t lv, int32_t action, int32_t num) {
        Load(fmt::format(R"({{ "updateUser": {{ "lv": {}, "action": {} }}, "user_copy": [{}] }})", lv, action, Copy(103, 1, 1, 0, num)));
        return Port_copy::isCanFight(103, false, false, true);
    };
    EXPECT_TRUE(load(30, 60, 3));
    EXPECT_FALSE(load(1, 60, 3)) << "the level opens it";
    EXPECT_FALSE(load(30, 5, 3)) << "it costs 6 points";
    EXPECT_FALSE(load(30, 60, 0));
    EXPECT_FALSE(Port_copy::isCanFight(104, false, false, false)) << "not reached yet";
    EXPECT_FALSE(Port_copy::isCanFight(99'999, false, false, false));
}

TEST_F(PortsTest, TheDungeonKnowsHowFarThePlayerIs)
{
    Load(
        fmt::format(R"({{ "user_copy": [{},{},{},{}] }})", Copy(101, 1, 1, 1), Copy(102, 1, 1, 1), Copy(201, 2, 1, 1), Copy(202, 2, 1, 0)));
    Port_copy& port = *DataPort::copy;
    EXPECT_EQ(port.getLastCopy(1, 0)->copyID, 202);
    EXPECT_EQ(port.getLastCopy(1, 1)->copyID, 201);
    EXPECT_EQ(port.getLastCopyBuyChapter(1, 1, 0)->copyID, 102);
    EXPECT_EQ(port.GetAllStar(1, 1), 4);
    EXPECT_FALSE(port.isPassChapterID(1, 1));
    EXPECT_FALSE(port.isPassAll(1, 1));
    const int32_t last = port.GetLastByChapter(1, 1)->id;
    EXPECT_TRUE(port.IsLastInPart(last));
    Load(fmt::format(R"({{ "user_copy": {} }})", Copy(last, 1, 1, 1)));
    EXPECT_TRUE(port.isPassAll(1, 1));
    EXPECT_EQ(port.GetCopyAll().size(), 5u);
}

TEST_F(PortsTest, AFightBeginsWithWhatTheServerAllows)
{
    Load(fmt::format(R"({{ "user_copy": {} }})", Copy(101, 1, 1, 0)));
    DataPort::copy->ToFightCB({ { "ok", 0 } }, 101);
    EXPECT_FALSE(GameInfo::isLoadFight());
    DataPort::copy->ToFightCB({ { "ok", 1 }, { "FT", "4" }, { "halfAward", "gold:5&i_1000:1" } }, 101);
    const auto begun = GameInfo::fightSType->fightStartCommon();
    EXPECT_EQ(begun->id, 101);
    EXPECT_EQ(begun->ft, 4);
    EXPECT_EQ(GameInfo::listAwards, (std::vector<std::string> { "gold:5", "i_1000:1" }));
}

TEST_F(PortsTest, StarPrizesOfASideStoryWaitUntilTheyAreOpened)
{
    const auto story = [](int32_t pass) {
        return fmt::format(
            R"({{"id":{0},"uid":7,"cid":{1},"chapter":1,"stage":1,"pass":{0},"ispass":true,"num":0,"resetNum":0,"starMissionStatus":"1,1,1"}})",
            pass, 110 + pass);
    };
    Load(fmt::format(R"({{ "updateUser": {{ "lv": 40 }}, "user_copyactivity_outcast": [{},{}] }})", story(1), story(2)));
    Port_copySwordsman& port = *DataPort::copySwordsman;
    const int32_t reached = port.GetStagePrizeCanGetNum(1, 1);
    EXPECT_GT(reached, 0);
    Load(R"({ "user_copyactivity_outcast_box": { "id": 1, "uid": 7, "chapter": 1, "stage": 1, "isopen": "1" } })");
    EXPECT_EQ(port.GetStagePrizeCanGetNum(1, 1), reached - 1);
    EXPECT_EQ(port.getLastCopy(1, 0)->cid, 112);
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

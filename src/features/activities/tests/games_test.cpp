#include "data/activities/gamerecords.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/dungeons/challengerows.h"
#include "features/activities/model/digcell.h"
#include "features/activities/model/eggbreak.h"
#include "features/activities/model/exchangeactivity.h"
#include "features/activities/screens/games/turntable.h"
#include "platform/gameobject.h"
#include "platform/world.h"
#include "testing/ports.h"

TEST(TurnTable, EveryTurnEndsOnItsSlot)
{
    World world;
    const auto table = world.Create("table")->Add<TurnTable>();
    struct {
        float sub, end, rounds;
    } const settings[] { { 0.1f, 0.2f, 5 }, { 0.35f, 0.7f, 2 } }; // the default values, and those of the turn disc
    for (const auto& [sub, end, rounds] : settings) {
        table->speedSub = sub;
        table->speedEnd = end;
        table->runMax = rounds;
        for (int32_t from = 0; from < 8; ++from)
            for (int32_t to = 0; to < 8; ++to) {
                float last = -1;
                int32_t steps = 0, ends = 0;
                table->setData(float(from * 45), 8, 0, to, [&last](float angle) { last = angle; }, [&ends] { ++ends; });
                for (; table->IsTurning() && steps < 1000; ++steps)
                    table->Step();
                EXPECT_EQ(last, float(to * 45)) << from << " to " << to;
                EXPECT_EQ(ends, 1);
            }
    }
    int32_t ends = 0;
    table->setData(0, 8, 0, 8, {}, [&ends] { ++ends; });
    EXPECT_EQ(ends, 1) << "a slot that doesn't exist ends the turn at once";
}

TEST_F(PortsTest, AnEggIsFreeAfterATimeOrSoManyTimesOrForHammers)
{
    constexpr int32_t now = 1000;
    Load(R"({ "user_plan_egg_item": [{ "id": 1, "zoneid": 0, "pid": 5, "uid": 7, "eid": 4, "num": 2 }] })");
    User_plan_egg user;
    struct {
        const char* way;
        int32_t ET, num;
        bool isOpen;
        int32_t left;
    } const cases[] { { "time:600", 0, 0, true, 0 }, { "time:600", now + 90, 0, false, 90 }, { "time:600", now, 0, true, 0 },
        { "times:3", 0, 1, true, 2 }, { "times:3", 0, 3, false, 0 }, { "ei_4:2", 0, 0, true, 2 }, { "ei_4:3", 0, 0, false, 2 },
        { "ei_9:1", 0, 0, false, 0 } };
    for (const auto& [way, ET, num, isOpen, left] : cases) {
        Base_plan_egg egg;
        egg.pid = 5;
        egg.cost1 = way;
        egg.cost2 = "spar:20";
        user.ET = ET;
        user.num = num;
        const EggBreak found(egg, &user, now);
        EXPECT_EQ(found.isOpen, isOpen) << way;
        EXPECT_EQ(found.left, left) << way;
        EXPECT_EQ(found.price, 20);
        EXPECT_EQ(EggBreak(egg, nullptr, now).isKnown, found.way == EggBreak::Way::Item);
    }
    EXPECT_EQ(EggPrizes("i_12:1,i_1:2:9,i_12:5"), "i_12:1,i_1:2") << "i_1 isn't a part of i_12";
    EXPECT_EQ(EggItemNeed("ei_1:6,ei_12:4", 2), 0);
}

TEST_F(PortsTest, AnActionOnTheDigMapCostsByWhatLiesThere)
{
    Base_experience_dig level;
    level.dig_cost = 2;
    level.monster_cost = 5;
    level.boss_cost = 9;
    User_experience_dig user;
    user.status = "0,1,1,1,2,3";
    user.content = "0,2_2001,3_2101,i_5:1,i_5:1";
    const int32_t costs[] { 2, 5, 9, 2, 2, 2, 2 };
    for (int32_t i = 0; i < std::ssize(costs); ++i)
        EXPECT_EQ(DigCell(&user, i).Cost(level), costs[i]) << i;
    EXPECT_EQ(DigCell(&user, 5).state, DigCell::State::Cleared);
    EXPECT_EQ(DigCell(&user, 12).state, DigCell::State::Covered) << "a short record";
}

TEST_F(PortsTest, AnOfferWithoutAMarkCountsAsMarked)
{
    const auto plan = New<Base_plan>();
    plan->id = 4;
    plan->property = "fair#info\ngold:1#i_1:1#1\ngold:2#i_1:1#1\ngold:3#i_1:1#-1\n";
    Port_ExchangeActivity& port = *DataPort::activityYY->exchangeActivity;
    port.LoadBaseData(plan);
    Load(R"({ "user_plan_exchange": { "pid": 4, "uid": 7, "getnum": "0", "status": "0" } })");
    EXPECT_EQ(port.SetRedStatus(4, 2), "0,1,0");
    EXPECT_EQ(port.SetRedStatus(4, 0), "1,1,1");
}

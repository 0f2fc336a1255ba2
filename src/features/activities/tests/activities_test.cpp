#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/activities/sevenport.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "features/activities/model/eventshop.h"
#include "features/activities/model/plansnatch.h"
#include "features/activities/model/seventask.h"
#include "testing/ports.h"

namespace {

class SignTest : public PortsTest {
protected:
    static constexpr int32_t now = 1'799'035'200; // noon on 2027-01-04, server time

    static void Sign(std::string_view week, int32_t weekTime, std::string_view month, int32_t daysTime, std::string_view boxes)
    {
        const json::object row { { "id", 1 }, { "uid", 7 }, { "statusWeek", week }, { "weekTime", weekTime },
            { "statusDays", "0,0,0,0,0,0,0" }, { "statusMonth", month }, { "signNum", 0 }, { "addUpStatus", boxes },
            { "daysTime", daysTime }, { "todaytime", daysTime } };
        Load(json::object { { "user_sign", json::array { row } } });
    }
};

}

TEST_F(SignTest, TheWeeksNextDayCanBeSignedOnceADay)
{
    Now(now);
    Load(
        R"({ "openfunc": { "401": 1, "571": 1 }, "base_activity": [{ "id": 4, "openType": false, "days": 2000000000 }], "user": { "teachID": 99 } })");
    struct {
        const char* week;
        int32_t last;
        bool canSign;
    } const cases[] { { "1,1,0,0,0,0,0", 20270103, true }, { "1,1,0,0,0,0,0", 20270104, false },
        { "1,0,1,0,0,0,0", 20270103, false }, // the third day is next, but it is signed already
        { "1,3,0,0,0,0,0", 20270104, true }, { "1,1,1,1,1,1,1", 20270103, false } }; // the second day's prize waits; all days are signed
    for (const auto& [week, last, canSign] : cases) {
        Sign(week, last, "0,0,0,0", 20270104, "0,0,0,0");
        EXPECT_EQ(DataPort::sign->HasSignBuyServerOrDay(Port_sign::Week), canSign) << week << " " << last;
    }
    Load(R"({ "user": { "teachID": 3 } })");
    Sign("0,0,0,0,0,0,0", 20270103, "0,0,0,0", 20270103, "0,0,0,0");
    EXPECT_FALSE(DataPort::sign->HasSignBuyServerOrDay(Port_sign::Week)) << "the tutorial runs";
    EXPECT_FALSE(DataPort::sign->HasSignBuyMth());
}

TEST_F(SignTest, TheMonthsSignInShowsWhatWaits)
{
    Now(now);
    EXPECT_FALSE(DataPort::sign->RedPoint());
    struct {
        const char *month, *boxes;
        int32_t last;
        bool isRed;
    } const cases[] { { "1,1,1,1", "0,0,0,0", 20270104, false }, { "1,1,1,1", "0,0,0,0", 20270103, true },
        { "1,3,1,1", "0,0,0,0", 20270104, true }, { "1,1,1,1,1", "0,0,0,0", 20270104, true },
        { "1,1,1,1,1", "1,0,0,0", 20270104, false } }; // the box for five days is open already
    for (const auto& [month, boxes, last, isRed] : cases) {
        Sign("1,1,1,1,0,0,0", last, month, last, boxes);
        EXPECT_EQ(DataPort::sign->RedPoint(), isRed) << month << " " << boxes << " " << last;
    }
}

TEST_F(PortsTest, DrawsForPrizesBelongToTheirPlans)
{
    const auto& snatch = DataPort::activityYY->planSnatch;
    const auto load = [](int32_t pid, int32_t num) {
        Load(json::object { { "user_plan_snatch",
            { { "zoneid", 1 }, { "pid", pid }, { "snid", 5 }, { "period", 1 }, { "num", num }, { "buyUids", "" } } } });
    };
    load(1, 3);
    load(2, 8);
    const auto held = snatch->GetDataBuyID(1, 5);
    load(1, 4);
    EXPECT_EQ(held->num, 4) << "a screen sees the new number in the record it holds";
    EXPECT_EQ(snatch->GetDataBuyID(2, 5)->num, 8);
    EXPECT_FALSE(snatch->GetDataBuyID(3, 5));
}

namespace {

Ptr<User_seven> Progress(std::vector<std::string> gets, std::vector<std::string> sum)
{
    const auto record = New<User_seven>();
    record->gets = std::move(gets);
    record->sum = std::move(sum);
    return record;
}

/// Returns the places of the tasks on their page, in the order in which players see them.
std::string Order(const std::vector<Ptr<ActivityCrazyPanelData>>& tasks)
{
    std::string order;
    for (const auto& task : tasks)
        order += std::to_string(task->index);
    return order;
}

}

TEST(SevenTask, WhatCanBeClaimedComesFirstAndWhatIsMissedLast)
{
    using enum ActivityCrazyPanelData::Button;
    Base_seven page;
    page.days = 2;
    page.type = int32_t(SevenPage::Recharge);
    page.property = "60#gold:1#Today#Charge\r\n300#gold:2#In all#Charge#RMB\n90#gold:3#Done#Charge\n\n95#gold:4#Ready#Charge";
    const auto tasks = ReadSevenTasks(page, Progress({ "0", "0", "2", "1" }, { "20" }), { .openDay = 3 });
    EXPECT_EQ(Order(tasks), "3120");
    EXPECT_EQ(tasks[0]->sum, 20) << "one number stands for all tasks";
    EXPECT_EQ(tasks[1]->Progress(250), (std::pair<int64_t, int64_t>(250, 300)));
    const auto buttons = [&](const SevenTime& time) {
        std::vector<ActivityCrazyPanelData::Button> shown;
        for (const auto& task : tasks)
            shown.push_back(task->ButtonNow(time));
        return shown;
    };
    EXPECT_EQ(buttons({ .openDay = 3 }), (std::vector { Claim, Recharge, Claimed, Expired }));
    EXPECT_EQ(buttons({ .openDay = 2 }), (std::vector { Claim, Recharge, Claimed, Recharge }));
    EXPECT_EQ(buttons({ .openDay = 2, .isOver = true }), (std::vector { Claim, Expired, Claimed, Expired }));
}

TEST(SevenTask, EachKindHasItsAwardInAnotherField)
{
    struct {
        int32_t type;
        const char* line;
        int64_t goal;
    } const cases[] { { 3, "5#gold:1#Title#Bag\r", 5 }, { 13, "5#x#gold:1#Title#Bag", 5 }, { 48, "5#x#y#gold:1#Title#Bag", 5 },
        { 30, "5#gold:1#Title#Bag", 1 } };
    for (const auto& [type, line, goal] : cases) {
        Base_seven page;
        page.type = type;
        page.property = line;
        const auto task = ReadSevenTasks(page, {}, {}).at(0);
        EXPECT_EQ(task->awards + task->title + task->jumpKey, "gold:1TitleBag") << type;
        EXPECT_EQ(task->sumMax, goal) << type;
    }
}

TEST_F(PortsTest, SevenDaysOfTwoPlansAreKeptApart)
{
    const auto load = [](int32_t pid, int32_t days, const char* gets) {
        json::array rows, progress;
        for (int32_t day = days; day >= 1; --day) {
            rows.push_back({ { "id", pid * 10 + day }, { "days", day }, { "paging", 1 }, { "pid", pid } });
            progress.push_back({ { "id", pid * 10 + day }, { "uid", 7 }, { "sid", pid * 10 + day }, { "type", 3 }, { "gets", gets },
                { "sum", "0" }, { "status", 0 } });
        }
        Load(json::object { { "base_plan_seven", rows }, { "user_plan_seven", progress } });
    };
    load(1, 7, "0");
    load(2, 3, "0,1");
    load(2, 2, "0,1");
    const Port_Seven& port = *DataPort::seven;
    EXPECT_EQ(port.RowsOf(0, 1).size(), 7u);
    EXPECT_EQ(port.RowsOf(0, 2).size(), 2u) << "new rows replace the old ones of their plan";
    EXPECT_FALSE(port.IsCanGetDay(1, 1));
    EXPECT_TRUE(port.IsCanGetDay(1, 2));
}

TEST_F(PortsTest, AnEventShopCountsDownToItsNextGoods)
{
    const auto plan = New<Base_plan>();
    plan->id = 5;
    plan->time_s = std::to_string(1'800'000'000 - 100);
    plan->time_e = std::to_string(1'800'000'000 + 50);
    for (const auto& [property, left] : { std::pair(R"({ "reTime": 60 })", 20), std::pair(R"({ "reTime": 0 })", 0), std::pair("", 0) }) {
        plan->property = property;
        EXPECT_EQ(EventShop(plan).UntilRefresh(), left) << property;
    }
    EXPECT_EQ(EventShop(plan).TimeLeft(), 50);
    for (const auto& [price, before, told] :
        { std::tuple(80, 100, "8"), std::tuple(85, 100, "8.5"), std::tuple(199, 250, "8.0"), std::tuple(5, 0, "10") }) {
        EventGoods goods;
        goods.curPrice = price;
        goods.originalPrice = before;
        EXPECT_EQ(goods.Discount(), told);
    }
}

#include "data/ports/activityyy.h"
#include "data/records/plan.h"
#include "data/records/sign.h"
#include "features/activities/model/plansnatch.h"
#include "features/activities/model/signport.h"
#include "testing/ports.h"

namespace {

class SignTest : public PortsTest {
protected:
    static constexpr int32_t now = 1'799'035'200; // 2027-01-04, noon on the server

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
        { "1,0,1,0,0,0,0", 20270103, false }, // the third is next, and signed
        { "1,3,0,0,0,0,0", 20270104, true }, { "1,1,1,1,1,1,1", 20270103, false } }; // one to fetch later, none left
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
        { "1,1,1,1,1", "1,0,0,0", 20270104, false } }; // a box for five days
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

#include "features/pvp/model/ladderrecord.h"

#include <gtest/gtest.h>

using Change = LadderFightRecordVo::Change;

TEST(ArenaRecords, NamesMayHoldCommasAndOldRecordsLackARank)
{
    struct Case {
        std::string content, name;
        int32_t lv, rank;
        Change change;
    };
    for (const Case& each : { Case { "1,1001,Rival,30,5000,2,15,0,18", "Rival", 30, 15, Change::Up },
             Case { "0,1001,Rival,30,5000,2,15,0,12", "Rival", 30, 15, Change::Down },
             Case { "1,1001,Rival,30,5000,2,15,0", "Rival", 30, 15, Change::Unknown },
             Case { "1,1001,Rival,30,2147483647,2,15,0,18", "Rival", 30, 15, Change::Up },
             Case { "1,1001,One, two,30,5000,2,15,0,15", "One, two", 30, 15, Change::Level },
             Case { "1,1001,One, two,30,5000,2,15,0", "One, two", 30, 15, Change::Unknown } }) {
        const auto record = LadderFightRecordVo::Read({ { "uid", 7 }, { "time", 5 }, { "content", each.content } });
        ASSERT_TRUE(record) << each.content;
        EXPECT_EQ(std::tuple(record->name, record->lv, record->rank), std::tuple(each.name, each.lv, each.rank)) << each.content;
        EXPECT_EQ(record->RankChange(), each.change) << each.content;
        EXPECT_EQ(record->isWon, each.content.starts_with('1')) << each.content;
    }
    EXPECT_FALSE(LadderFightRecordVo::Read({ { "content", "1,1001,Rival" } }));
    EXPECT_FALSE(LadderFightRecordVo::Read({ { "content", "" } }));
}

TEST(ArenaRecords, DaysAreThoseOfTheServer)
{
    constexpr int64_t day = 86400, zero = 100 * day;
    for (const auto& [time, days] :
        std::map<int64_t, int32_t> { { zero, 0 }, { zero + 5, 0 }, { zero - 1, 1 }, { zero - day, 1 }, { zero - day - 1, 2 } })
        EXPECT_EQ(LadderFightRecordVo::DaysAgo(time, zero), days) << time;
}

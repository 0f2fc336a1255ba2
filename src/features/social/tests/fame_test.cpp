#include "platform/values/members.h"
#include "servers/tests/gametest.h"

using server::Player;
using FameTest = GameServerTest;

TEST_F(FameTest, ATitleIsWornWhenItIsEarned)
{
    Player& anna = Enter("anna");
    EXPECT_TRUE(IsRefused("anna", "Title.EquipTitle", { { "tid", 201 }, { "equip", 1 } }));
    anna.Record("user")["vip"] = 3;
    EXPECT_FALSE(IsRefused("anna", "Title.EquipTitle", { { "tid", 201 }, { "equip", 1 } }));
}

/// Each week pays its places and crowns the first three, who lose their titles with the next one.
TEST_F(FameTest, FlowersPayEachWeek)
{
    constexpr int64_t week = 7 * 86'400;
    Player& anna = Enter("anna");
    anna.Record("user")["flower"] = 9999;
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(IsRefused("anna", "Social.GetAward")) << "the week isn't over";
        now += week;
        EXPECT_EQ(Ask("anna", "Social.GetAward")["boxaward"], "spar:200");
        EXPECT_FALSE(IsRefused("anna", "Title.EquipTitle", { { "tid", 62 }, { "equip", 1 } }));
        EXPECT_LE(values::LongIn(Ask("anna", "Social.Open"), "awardTime"), now + week);
    }
    anna.Record("user")["flower"] = 0;
    now += week;
    EXPECT_EQ(Ask("anna", "Ranking.getRanking", { { "type", "Flower" } })["myRank"], 0);
    EXPECT_EQ(anna.Has("tid"), 0) << "it was taken off";
    EXPECT_TRUE(IsRefused("anna", "Title.EquipTitle", { { "tid", 62 }, { "equip", 1 } }));
}

TEST_F(FameTest, TheProfileAndTheArenasRankingFollowTheFights)
{
    Player& anna = Enter("anna");
    const auto place = [&] { return Ask("anna", "Ranking.getRanking", { { "type", "Pk" } })["myRank"]; };
    const json::object opponents = Ask("anna", "Ladder.InitLadder").at("user_ladder").as_object();
    const json::value first = opponents.at("players").at(0).at("uid"), rank = opponents.at("players").at(0).at("rank");
    EXPECT_NE(place(), rank);
    Ask("anna", "Ladder.fightEnd", { { "puid", first }, { "isWin", 0 } });
    Ask("anna", "Ladder.fightEnd", { { "puid", first }, { "isWin", 1 } });
    EXPECT_EQ(place(), rank);
    EXPECT_EQ(anna.Has("stagenum"), 2);
    EXPECT_EQ(anna.Has("winNum"), 1);
    EXPECT_EQ(anna.Has("comNum"), 1);
}

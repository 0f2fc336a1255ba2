#include "core/gameconfig.h"
#include "core/scene/easetween.h"
#include "core/scene/extensions.h"
#include "core/stringextensions.h"
#include "core/theworld.h"
#include "core/util.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/text/terms.h"

#include <gtest/gtest.h>

namespace {

struct FuncTest : testing::Test {
    FuncTest()
    {
        auto& terms = world.Get<text::Terms>();
        for (const auto& [id, text] :
            std::map<int, std::string> { { 12, "W" }, { 13, "Y" }, { 136, "天 " }, { 137, "d" }, { 138, " ago" }, { 139, "h" },
                { 140, "m" }, { 142, "soon" }, { 143, "H" }, { 144, "M" }, { 145, "S" }, { 414, "here" }, { 13039, "left " } })
            terms.Add(terms.language, std::to_string(id), text);
    }

    World world;
    RunningWorld running { world };
};

}

TEST_F(FuncTest, Durations)
{
    struct Case {
        const char* format;
        int64_t time;
        std::string text;
        bool onlyDays = false, ago = false;
    };
    for (const Case& each : std::vector<Case> { { "xx:xx:xx", 3725, "01:02:05" }, { "xx:xx", 3725, "62:05" }, { "h:m", 3725, "01:02" },
             { "xx", 125, "125" }, { "h:m", 59, "00:00" }, { "d/h/m/s", 90061, "1天 01:01:01" }, { "xx:xx:xx", 90061, "25:01:01" },
             { "d/h/m/s", 3600, "01:00:00" }, { "xx:xx:xx", 200000, "2天", true }, { "xx:xx:xx", 3600, "01:00:00", true },
             { "about", 30, "soon", false, true }, { "about", 7200, "2h ago", false, true }, { "about", 180000, "2d" },
             { "xx:xx:xx", 360000, "100:00:00" } })
        EXPECT_EQ(Func::dateFormat(each.format, each.time, each.onlyDays, each.ago), each.text) << each.format << " " << each.time;
    EXPECT_EQ(Func::dateFormatDay(59), "59S");
    EXPECT_EQ(Func::dateFormatDay(3600), "1H0M");
    EXPECT_EQ(Func::dateFormatDay(93600), "1d2H");
}

TEST_F(FuncTest, Numbers)
{
    for (const auto& [number, round, careful] :
        std::vector<std::tuple<double, std::string, std::string>> { { 9999, "9999", "9999" }, { 19999, "19999", "1.9W" },
            { 20000, "20000", "2W" }, { 99999, "99999", "9.9W" }, { 100000, "10.0W", "10W" }, { 3'090'000'000, "30.9Y", "30.9Y" } }) {
        EXPECT_EQ(Func::NumAddUint(number), round);
        EXPECT_EQ(Func::NumAddUintComm(number), careful);
    }
    EXPECT_EQ(Func::MoneyItemToIcon("spar:120000", 30), "<size=30><sprite name=spar></size>12W");
    world.Get<text::Terms>().Read("id\ten\n12\tK\n13\tM\n12/step\t1000\n"); // a language that counts by thousands
    EXPECT_EQ(Func::NumAddUint(386'420), "386.4K");
    EXPECT_EQ(Func::NumAddUint(3'864'200), "3.9M");
    EXPECT_EQ(Func::NumAddUintComm(19'999), "19.9K");
    for (const auto& [text, shown] :
        std::map<std::string, std::string> { { "1,000", "1,000" }, { "1.50", "1.50" }, { "7", "7" }, { "abc", "NaN:abc" } })
        EXPECT_EQ(Func::NumbStr2String(text), shown);
    EXPECT_EQ(Func::NumbStr2String("9007199254740993", 2), "9007199254740993.00");
    EXPECT_EQ(Func::Obj2StringNumber(2.5f, 2), "2.50");
    EXPECT_EQ(Func::Obj2StringNumber(1e20), "100000000000000000000");
    EXPECT_EQ(Func::GetLength("ab中"), 4);
    EXPECT_EQ(Func::StringReplace("a#b#c", { "1" }), "a1bc");
    EXPECT_EQ(StringExtensions::CleanRichText("<color=red><size=20>Hi</size></color> <b>you</b><color=open"), "Hi you<color=open");
    EXPECT_EQ(StringExtensions::ToArray("a, b,,c d", ',', false, true), (std::vector<std::string> { "a", "b", "", "cd" }));
    EXPECT_TRUE(Func::isMobile("13800138000"));
    EXPECT_FALSE(Func::isMobile("12800138000"));
    EXPECT_FALSE(Func::isMobile("13800138000\n"));
}

TEST_F(FuncTest, DatesGoByTheServersWall)
{
    EXPECT_EQ(Func::GetTime(0).hour, 8);
    Singleton::Instance()->curServerTime(100'000);
    EXPECT_EQ(Func::GetServerUnixTimestamp(), 57'600);
    GameConfig::TIMEZONE = -5;
    EXPECT_EQ(Func::GetTime("0"), (DateTime { 1969, 12, 31, 19 }));
    EXPECT_EQ(Func::GetTime(0).DayOfWeek(), 3);
    EXPECT_EQ(Func::GetTime(86400 * 365).Seconds(), 86400 * 365 - 5 * 3600);
    EXPECT_EQ(Func::LeaveTip(100'000 - 119), "here");
    EXPECT_EQ(Func::LeaveTip(100'000 - 120), "left 2m");
}

TEST(Awards, AreReadAndWritten)
{
    const std::string text = "gold:500,i_1001:5,d_101_102:1,e_30101:1-2";
    const auto awards = ReadAwards(text);
    ASSERT_EQ(awards.size(), 4u);
    EXPECT_EQ(WriteAwards(awards), text);
    EXPECT_TRUE(awards[0].isCurrency);
    EXPECT_EQ(awards[1].id, 1001);
    EXPECT_EQ(awards[2].ex, "102");
    EXPECT_EQ(awards[3].career, 2);
    EXPECT_EQ(ReadAwards("e_30101").at(0).count, 1);
    try {
        ReadAwards("gold:1,i_x:5", "base_mission.award of 12");
        ADD_FAILURE();
    } catch (const std::exception& error) {
        EXPECT_NE(std::string(error.what()).find("'i_x:5' in base_mission.award of 12"), std::string::npos) << error.what();
    }
}

TEST(Util, DecodesOnlyWhatStandsForACharacter)
{
    for (const auto& [text, shown] : std::map<std::string, std::string> { { "a\\U0001F600b", "a😀b" }, { "\\U000000e9", "é" },
             { "\\U00004E2D", "中" }, { "\\UZZZZZZZZ", "\\UZZZZZZZZ" }, { "\\U00110000", "\\U00110000" }, { "\\U0000", "\\U0000" } })
        EXPECT_EQ(M::Common::Util::DecodeUTF32(text), shown);
}

TEST(Vectors, MeetAndPoint)
{
    EXPECT_EQ(Vector2Extensions::IntersectionRange({ 2, 10 }, { 5, 20 }), glm::ivec2(5, 5));
    for (const auto& [way, angle] : std::vector<std::pair<glm::vec2, float>> {
             { { 1, 0 }, 0 }, { { 0, 1 }, 90 }, { { -1, 0 }, 180 }, { { 0, -1 }, 270 }, { { -1, -1 }, 225 }, { { 1, -1 }, 315 } })
        EXPECT_FLOAT_EQ(Vector2Extensions::ToAngle(way), angle);
    using M::Common::CustomEasetween;
    EXPECT_EQ(CustomEasetween::clerp(350, 10, 0.5f), 360);
    for (int type = 0; type < 32; ++type)
        EXPECT_NEAR(CustomEasetween::Eased(CustomEasetween::EaseType(type), 2, 4, 1), 4, 0.001f) << type;
}

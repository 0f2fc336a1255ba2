#include "features/activities/model/activitytypes.h"
#include "servers/tests/gametest.h"

#include <random>

using server::Player;

namespace {

/// Tests of the prizes that players haven't claimed in the events of the local server.
class PrizesTest : public GameServerTest {
protected:
    static constexpr int64_t day = 86'400;

    /// Returns all letters of a player with this title, as "content: prizes".
    std::string Letters(const std::string& account, std::string_view title)
    {
        std::string letters;
        for (const json::value& letter : game->Find(account).Mails())
            if (letter.at("title").as_string() == title)
                letters += fmt::format("{}: {}\n", letter.at("content").as_string().c_str(), letter.at("prizes").as_string().c_str());
        return letters;
    }
    /// Like Enter, for a player whose purse pays for all purchases of a test.
    Player& EnterRich(const std::string& account)
    {
        Player& player = Enter(account);
        player.Record("user_purse")["cents"] = 100'000;
        return player;
    }
    json::value PlanOf(PlanType type)
    {
        const json::object reply = Ask("anna", "Plan.getData");
        for (const json::value& plan : reply.at("list").as_array())
            if (plan.at("type") == int32_t(type))
                return plan.at("id");
        return {};
    }
};

}

TEST_F(PrizesTest, WhatWasNotClaimedComesByLetter)
{
    const auto buy = [this] { Ask("anna", "Recharge.RechargeRMB", { { "id", 2 } }); };
    const auto makeUp = [this] {
        Ask("anna", "Sign.signMonthDays");
        Ask("anna", "Sign.signMonthDays", { { "addSign", true } });
    };
    struct {
        std::function<void()> earn;
        int64_t days;
        const char* source;
    } const cases[] { { buy, 1, "Catch of the Day" }, { buy, 7, "Patrons of the Lantern" }, { buy, 7, "Seven Days of Lanterns" },
        { buy, 28, "Pearl Gifts" }, { makeUp, 17, "Monthly check-in" } };
    for (const auto& [earn, days, source] : cases) {
        Player& anna = EnterRich("anna");
        anna.Record("user")["spar"] = 100;
        anna.Mails().clear();
        Ask("anna", "Plan.getData");
        earn();
        now += days * day;
        Ask("anna", "Plan.getData");
        const std::string letters = Letters("anna", "What you left behind");
        EXPECT_NE(letters.find(source), letters.npos) << letters;
        if (days == 1) {
            EXPECT_TRUE(letters.ends_with(": i_1001:5,gold:10000,i_1218:2,i_1012:5\n")) << letters;
        }
    }
}

TEST_F(PrizesTest, TheBoxesOfAnEventComeToWhoeverHasDoneATask)
{
    Enter("anna");
    Ask("anna", "Plan.getData");
    const auto lettersAfterAWeek = [this] {
        now += 7 * day;
        game->Pass();
        return Letters("anna", "What you left behind");
    };
    const std::string letters = lettersAfterAWeek();
    EXPECT_NE(letters.find("i_1219:3"), letters.npos) << letters; // from the third boxes of two events
    EXPECT_EQ(lettersAfterAWeek(), letters) << "she was away all week";
}

TEST_F(PrizesTest, ADrawWithAPlayersShareTakesPlaceBeforeItsEventEnds)
{
    Enter("anna").Record("user")["spar"] = 100;
    const json::value pid = PlanOf(PlanType::P4_GetPrize);
    Ask("anna", "Plan.Buy", { { "pid", pid }, { "snid", 3 } });
    now += 7 * day;
    EXPECT_NE(PlanOf(PlanType::P4_GetPrize), pid);
    const json::array& mine = game->Find("anna").Notes("snatch")[std::to_string(pid.to_number<int64_t>())].as_array();
    ASSERT_EQ(mine.size(), 1u);
    EXPECT_EQ(mine[0].at("isOpen"), true);
}

TEST_F(PrizesTest, HammersAreKeptForTheNextEggGameAndFullSetsOfShellsAreExchanged)
{
    Player& anna = Enter("anna");
    Ask("anna", "Plan.getData");
    anna.Give("ei_4:6,ei_1:7,ei_2:4,ei_3:1");
    now += 7 * day;
    Ask("anna", "Plan.getData");
    EXPECT_EQ(anna.Has("ei_4"), 9);
    EXPECT_EQ(anna.Has("ei_1"), 0);
    const std::string letters = Letters("anna", "Your shells");
    EXPECT_TRUE(letters.ends_with(": i_1219:2,spar:80,i_1303:3,gold:2000\n")) << letters;
}

TEST_F(PrizesTest, EachMidnightPaysThePlacesOfTheRisingStars)
{
    for (const auto& [account, fight] : { std::pair("anna", 9'000'000), std::pair("bob", 8'000'000) })
        Enter(account).Record("user")["fight"] = fight;
    now += day;
    Ask("bob", "Plan.getData");
    EXPECT_EQ(Letters("anna", "First Rankings"), "Your power has earned you rank 1 in the First Rankings.: spar:100,gold:50000\n");
    EXPECT_EQ(Letters("bob", "First Rankings"), "Your power has earned you rank 2 in the First Rankings.: spar:80,gold:40000\n");
    const size_t letters = game->Find("anna").Mails().size();
    Ask("anna", "Plan.getData");
    EXPECT_EQ(game->Find("anna").Mails().size(), letters) << "once a day";
}

/// At midnight, the new day begins for each player separately, but the first of them causes the prizes of all players to be sent.
TEST_F(PrizesTest, MidnightPaysThePlacesThatTheEveningHasShown)
{
    constexpr std::array names { "anna", "bob", "clara" };
    std::mt19937 dice(1);
    for (const char* name : names)
        Enter(name, 42);
    for (int evening = 1; evening <= 4; ++evening) {
        for (const char* name : names) {
            game->Find(name).Mails().clear();
            Ask(name, "Fight.UpdateFight", { { "fight", 500'000 + dice() % 500'000 } });
            Ask(name, "WorldBoss.accept_self");
            Ask(name, "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 100'000 + dice() % 100'000 } });
            Ask(name, "GuildBoss.fightBegin", { { "id", Ask(name, "GuildBoss.config").at("config").at("id") } });
            Ask(name, "GuildBoss.fightEnd", { { "num", 1'000 + dice() % 10'000 } });
        }
        const json::value stars = Ask("anna", "NewRank.init").at("rankList").at(0);
        std::vector<std::array<std::string, 3>> shown; // the reader of the letter, its title, and the place in it
        for (const char* name : names) {
            const auto star
                = std::ranges::find(stars.as_array(), json::value(name), [](const json::value& each) { return each.at("name"); });
            const json::value boss = Ask(name, "WorldBoss.init").at("user_worldboss_ranking").at("rank");
            const json::value inGuild = Ask(name, "GuildBoss.GetRank", { { "type", 0 } }).at("rank1");
            shown.push_back({ name, "First Rankings", fmt::format("power has earned you rank {} ", star - stars.as_array().begin() + 1) });
            shown.push_back({ name, "The world boss", fmt::format("rank {}.", boss.to_number<int64_t>()) });
            shown.push_back({ name, "The guild bosses", fmt::format("rank {} in the guild", inGuild.as_string().c_str()) });
        }
        now += day;
        Ask("bob", "Mail.MyMails");
        for (const auto& [name, title, place] : shown)
            EXPECT_NE(Letters(name, title).find(place), std::string::npos)
                << "evening " << evening << ", " << name << ": " << place << " isn't in " << Letters(name, title);
    }
}

TEST_F(PrizesTest, AWeeksRankingComparesAllPlayers)
{
    for (const auto& [account, offer] : { std::pair("anna", 6), std::pair("bob", 5) }) {
        EnterRich(account);
        Ask(account, "Recharge.RechargeRMB", { { "id", offer } });
    }
    now += 7 * day;
    Ask("bob", "Plan.getData");
    EXPECT_TRUE(Letters("anna", "The week's ranking").starts_with("You finished at rank 1."));
    EXPECT_TRUE(Letters("bob", "The week's ranking").starts_with("You finished at rank 2."));
}

TEST_F(PrizesTest, OnlyOwnVisitsCountAndLettersSpeakTheReadersLanguage)
{
    static constexpr int32_t chinese = 0, english = 2;
    EnterRich("anna");
    Enter("ben");
    const auto come = [this] {
        Ask("anna", "Plan.getData", { { "lang", chinese } });
        json::array sums;
        for (const PlanType type : { PlanType::P3_LoginIn, PlanType::P9_Logining })
            sums.push_back(game->Find("anna").Row("user_plan", PlanOf(type).to_number<int64_t>(), "pid").at("sum"));
        return sums;
    };
    EXPECT_EQ(come(), json::array({ 1, 1 }));
    Ask("anna", "Recharge.RechargeRMB", { { "id", 2 }, { "lang", chinese } });
    now += day;
    EXPECT_EQ(come(), json::array({ 2, 2 }));
    Ask("anna", "Recharge.RechargeRMB", { { "id", 2 }, { "lang", chinese } });
    game->Find("anna").Mails().clear();
    now += day;
    Ask("ben", "NewRank.init", { { "lang", english } }); // reads the records of all players
    EXPECT_NE(Letters("anna", "未领取的奖励").find("今日渔获"), std::string::npos);
    now += day;
    EXPECT_EQ(come(), json::array({ 3, 1 })) << "a day was missed";
}

/// Requests of other players don't change the language of the texts on a player's screen.
TEST_F(PrizesTest, EventsSpeakTheirReadersLanguageWhoeverAsks)
{
    static constexpr int32_t chinese = 0, english = 2;
    Player& anna = Enter("anna");
    Enter("ben");
    Ask("anna", "Plan.getData", { { "lang", chinese } });
    Ask("ben", "Chat.privateChat", { { "fid", anna.Uid() }, { "msg", "Hello!" }, { "lang", english } });
    const json::object reply = Ask("anna", "Main.socket_hold_link");
    EXPECT_FALSE(reply.contains("user_plan")) << reply;
}

TEST_F(PrizesTest, GamesBringWhatTheirButtonsPromise)
{
    Player& anna = Enter("anna", 42);
    const json::value disc = PlanOf(PlanType::P13_SpinGame), wheel = PlanOf(PlanType::P8_LuckySpin), eggs = PlanOf(PlanType::P12_Egg);
    Ask("anna", "Plan.initBetting", { { "id", disc } });
    json::object& bets = anna.Rows("user_plan_betting").front().as_object();
    bets["free"] = 0;
    bets["area"] = "0,1,2,3,4,5,6"; // With the last slot, she wins wherever the disc stops.
    anna.Give("i_1302:1");
    Ask("anna", "ExperienceDig.openTreasure", { { "edid", 1 } });
    anna.Notes("dig")["1"] = "2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1,2_1";
    Ask("anna", "ExperienceDig.dig", { { "edid", 1 }, { "index", 0 } }); // finds a crab
    Ask("anna", "Sign.signMonthDays", { { "addSign", true } }); // pays for a missed day
    AnnaBuys({
        { "Plan.lottery", { { "id", disc }, { "index", 7 } }, "spar", "user_item.num" },
        { "Plan.refreshBetting", { { "id", disc } }, "spar:20", "user_plan_betting.award" },
        { "Plan.refreshBetting", { { "id", disc } }, "spar:40", "user_plan_betting.num:1" }, // costs more each time
        { "Plan.getWheelPrize", { { "pid", wheel }, { "type", 1 } }, "spar:180", "user_item.num" },
        { "Plan.breakEgg", { { "pid", eggs }, { "id", 3 } }, "ei_4:2", "ei_2:1" },
        { "ExperienceDig.dig", { { "edid", 1 }, { "index", 0 } }, "user_experience_dig.shovel", "gold" },
        { "Sign.suppleSignMonth", {}, "user_sign.statusMonth", "gold" },
    });
}

#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsofaday.h"
#include "data/team-boss/teambossport.h"
#include "platform/values/members.h"
#include "servers/tests/gametest.h"

using server::Player;

namespace {

class TeamBossFights : public GameServerTest {
protected:
    static constexpr int32_t kraken = 11;

    TeamBossFights() { Enter("anna", 42); }

    void Begin(const char* room) { Ask("anna", "PK.startPVE", { { "cid", kraken }, { "unique_code", room } }); }
    json::object Claim(bool isWon = true)
    {
        return Ask(
            "anna", "PK.endPVE", { { "cid", kraken }, { "win", isWon ? 1 : 0 }, { "mvp", 1 }, { "UidList", "200001,200002,200003" } });
    }
    /// Sends the result of Anna's fight, as the battle server does. She has one team mate.
    void Tell(const char* room, bool isWon, int32_t boss = kraken)
    {
        Ask("anna", "PK.fightOver",
            { { "skipV", "" }, { "unique_code", room }, { "kind", "PvE" }, { "win", isWon ? 1 : 0 }, { "best", 0 }, { "others", 1 },
                { "boss", boss } });
    }
    std::vector<std::string> Letters()
    {
        std::vector<std::string> prizes;
        for (const json::value& letter : game->Find("anna").Mails())
            if (letter.at("title") == "Your team has won")
                prizes.push_back(values::TextIn(letter.as_object(), "prizes"));
        return prizes;
    }
    int64_t Fought() { return game->Find("anna").Row("user_teamboss", kraken, "cid").at("num").to_number<int64_t>(); }
};

constexpr auto ofTwo = "gold:5000,i_1051:1";

}

TEST_F(TeamBossFights, EndAsTheirBattleServerSays)
{
    Begin("r1");
    Tell("r1", true);
    const json::object won = Claim();
    EXPECT_EQ(won.at("nol_award"), ofTwo) << "whatever team the client names";
    EXPECT_FALSE(won.contains("mvp_award"));
    EXPECT_TRUE(Claim().contains("err1")) << "once";

    Begin("r2");
    Tell("r2", false);
    EXPECT_FALSE(Claim().contains("nol_award"));

    Begin("r3");
    EXPECT_FALSE(Claim().contains("nol_award")) << "nobody has won yet";
    EXPECT_TRUE(Letters().empty());
    Tell("r3", true);
    EXPECT_EQ(Letters(), std::vector<std::string> { ofTwo });
    EXPECT_EQ(Fought(), 3);
}

/// A changed client could beat a weak boss, and name one whose prize is greater.
TEST_F(TeamBossFights, PayOnlyForTheBossOfTheRoom)
{
    Begin("r1");
    Tell("r1", true, kraken + 10);
    EXPECT_FALSE(Claim().contains("nol_award"));
}

TEST_F(TeamBossFights, PayWhoeverClosedTheProgram)
{
    Begin("r1");
    Tell("r1", true);
    EXPECT_TRUE(Letters().empty()) << "the result is about to be shown";
    Ask("anna", "Main.test");
    EXPECT_EQ(Letters().size(), 1u);

    Begin("r2");
    Ask("anna", "Main.test");
    EXPECT_EQ(Letters().size(), 1u) << "the others are still fighting";
    Tell("r2", true);
    EXPECT_EQ(Letters().size(), 2u);

    Begin("r3");
    Ask("anna", "Main.test");
    EXPECT_EQ(Fought(), 3);
    Ask("anna", "PK.fightGone", { { "skipV", "" }, { "unique_code", "r3" } });
    EXPECT_EQ(Fought(), 2) << "a battle that the servers have lost costs nothing";
    EXPECT_EQ(Letters().size(), 2u);
}

/// The client sends no request after such a fight. If it was the last one of the day, nobody could begin another.
TEST_F(TeamBossFights, CostNothingIfTheirBattleServerFails)
{
    Begin("r1");
    Tell("r1", false);
    Claim();
    Begin("r2");
    EXPECT_EQ(Fought(), 2);
    for (int times = 0; times < 2; ++times) {
        Ask("anna", "PK.fightGone", { { "skipV", "" }, { "unique_code", "r2" } });
        EXPECT_EQ(Fought(), 1);
    }
    Begin("r3");
    now += 86'400;
    Ask("anna", "PK.fightGone", { { "skipV", "" }, { "unique_code", "r3" } });
    EXPECT_EQ(Fought(), 0) << "the new day has no more fights than others";
}

/// The room server keeps an absent player's place for only a minute. A player who comes back later must still get the prize.
TEST_F(TeamBossFights, PayWhoeverCameBackTooLate)
{
    Begin("r1");
    EXPECT_EQ(Ask("anna", "PK.howEnded", { { "kind", "PvE" } }).at("end"), 0);
    EXPECT_TRUE(Letters().empty());
    Tell("r1", true);
    EXPECT_EQ(Letters().size(), 1u);
}

TEST_F(TeamBossFights, BelieveThePlayerOnlyAgainstRobots)
{
    Ask("anna", "PK.startPVE", { { "cid", kraken } });
    const json::object won = Claim();
    EXPECT_EQ(won.at("nol_award"), "gold:8000,i_1051:2");
    EXPECT_EQ(won.at("mvp_award"), "spar:10");
    EXPECT_TRUE(Claim().contains("err1")) << "once";
    Ask("anna", "PK.startPVE", { { "cid", kraken } });
    Ask("anna", "PK.startPVE", { { "cid", kraken } });
    EXPECT_TRUE(IsRefused("anna", "PK.startPVE", { { "cid", kraken } })) << "fights that were left are used up";
}

/// The list of difficulties shows the table's number.
TEST_F(TeamBossFights, AreAsManyAsTheListSays)
{
    for (const auto& boss : Rows<Base_teamboss>().All())
        EXPECT_EQ(boss->num, FightsOfADay::TeamBoss) << boss->name;
}

/// A changed client could fight all bosses each day, whatever its player's level.
TEST_F(TeamBossFights, AreAgainstBossesWhoAreThere)
{
    constexpr int64_t stay = 3 * 86'400, crow = 21, ofRobots = 91, strongCrow = 22;
    const auto isThere
        = [this](int64_t boss, const char* player = "anna") { return !IsRefused(player, "PK.startPVE", { { "cid", boss } }); };
    EXPECT_TRUE(isThere(kraken) && isThere(ofRobots));
    EXPECT_FALSE(isThere(crow));
    now += stay - now % stay + 600;
    EXPECT_TRUE(isThere(crow));
    EXPECT_TRUE(isThere(kraken)) << "the team has gathered before";
    now += 3600;
    EXPECT_FALSE(isThere(kraken));
    Enter("ben", 37);
    EXPECT_TRUE(isThere(crow, "ben"));
    EXPECT_FALSE(isThere(strongCrow, "ben")) << "it opens at level 38";
}

TEST_F(TeamBossFights, PayNobodyWhoGaveUp)
{
    Begin("r1");
    Claim(false);
    Tell("r1", true);
    Ask("anna", "Main.test");
    EXPECT_TRUE(Letters().empty());
}

TEST_F(TeamBossFights, PayWhoeverFellBeforeTheOthersWon)
{
    for (const char* room : { "r1", "r2" }) {
        Begin(room);
        EXPECT_FALSE(Ask("anna", "PK.endPVE", { { "cid", kraken }, { "win", 0 }, { "fell", 1 } }).contains("nol_award"));
        EXPECT_TRUE(Letters().empty());
        Tell(room, room == std::string_view("r2")); // the first team loses
    }
    EXPECT_EQ(Letters(), std::vector<std::string> { ofTwo });
}

TEST_F(TeamBossFights, AreCalledForInEachReadersLanguage)
{
    constexpr int32_t chinese = 0;
    Enter("ben", 42);
    Ask("ben", "Main.socket_hold_link", { { "lang", chinese } });
    const struct {
        const char* request;
        json::object params;
        const char* line;
    } calls[] { { "PK.inviteOther", { { "id", kraken }, { "prote", "room1" }, { "show", true } }, "谁和我一起挑战巨海妖？" },
        { "GuildFight.inviteOther", { { "prote", "room" } }, "公会战需要你的支援！" },
        { "WorldBoss.invite_once", { { "type", 0 } }, "谁来帮我打世界首领？" } };
    for (const auto& [request, params, line] : calls) {
        std::vector<std::string> heard;
        for (const auto& [account, name, content] : game->Ask("anna", request, params).messages)
            if (account == "ben" && content.contains("msg"))
                heard.push_back(values::TextIn(content, "msg"));
        EXPECT_EQ(heard, std::vector<std::string> { line }) << request;
    }
}

/// Residents don't read the chat, so an invitation of everybody sends some of them into the room.
TEST_F(TeamBossFights, CallResidentsIntoTheRoom)
{
    for (const std::string_view bossType : { "5", "12" }) {
        const std::string invitation = TeamBossPort::GenRoomMessage("den", bossType);
        std::vector<std::string> rooms;
        for (const auto& message :
            game->Ask("anna", "PK.inviteOther", { { "id", kraken }, { "prote", invitation }, { "show", true } }).messages)
            if (message.name == "rooms")
                rooms.push_back(values::TextForm(message.content.at("stops").at(0).at("room")));
        EXPECT_EQ(rooms, std::vector<std::string>(2, "den")) << invitation;
    }
}

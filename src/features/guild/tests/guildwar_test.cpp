#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/tests/gametest.h"

using server::Player;

namespace {

class GuildWar : public GameServerTest {
protected:
    GuildWar()
        : anna(Enter("anna", 42))
    {
        now = values::LongIn(anna.Record("user_guild_fight_period"), "fight_stime");
        Ask("anna", "GuildFight.init");
    }

    void Begin(const char* room)
    {
        Ask("anna", "GuildFight.startFight",
            { { "gid1", anna.Has("gid") }, { "city", anna.Record("user_guild_fight_period")["city"] }, { "unique_code", room } });
    }
    json::object End(bool isWon) { return Ask("anna", "GuildFight.endFight", { { "win", isWon ? 1 : 2 } }); }
    /// Sends the result of the battle in this room, as the battle server does.
    void Tell(const char* room, bool isWon)
    {
        Ask("anna", "PK.fightOver",
            { { "skipV", "" }, { "unique_code", room }, { "kind", "3v3" }, { "win", isWon ? 1 : 0 }, { "best", 0 } });
    }
    int64_t Points()
    {
        const json::object& points = anna.Shared("guildwar");
        return points.empty() ? 0 : points.begin()->value().to_number<int64_t>();
    }

    Player& anna;
};

constexpr int64_t win = 100, loss = 30;

}

TEST_F(GuildWar, CountsBattlesAsTheirServersSay)
{
    Begin("r1");
    Tell("r1", true);
    Tell("r1", false); // The losers could start another battle server for the same room. Its result must be ignored.
    EXPECT_EQ(End(true).at("score"), win);
    EXPECT_TRUE(End(true).contains("err1")) << "once";
    Begin("r2");
    Tell("r2", false);
    EXPECT_EQ(End(true).at("score"), loss);
    EXPECT_EQ(Points(), win + loss);

    Begin("r3");
    EXPECT_FALSE(End(true).contains("score")) << "nobody has won yet";
    EXPECT_EQ(Points(), win + loss);
    Tell("r3", true);
    EXPECT_EQ(Points(), 2 * win + loss);

    Begin("r4");
    End(false);
    Tell("r4", true);
    EXPECT_EQ(Points(), 2 * win + 2 * loss) << "whoever gives up has lost";
}

TEST_F(GuildWar, CountsForTheGuildWhenAMemberHasLeft)
{
    Begin("r1");
    Ask("anna", "Main.test"); // as after restarting the program
    EXPECT_EQ(Points(), 0) << "the others are still fighting";
    Tell("r1", true);
    EXPECT_EQ(Points(), win);
    Begin("r2");
    Tell("r2", true); // the battle was won, but the player had lost the connection to the room
    Begin("r3");
    EXPECT_EQ(Points(), 2 * win);
    Ask("anna", "GuildFight.init");
    EXPECT_EQ(Points(), 2 * win) << "the others are still fighting";
    Tell("r3", true);
    Ask("anna", "GuildFight.init"); // the map of the war opens again
    EXPECT_EQ(Points(), 3 * win);
    Begin("r4");
    game->Leave(anna);
    game->AskFor(anna, "PK.fightOver", { { "skipV", "" }, { "unique_code", "r4" }, { "kind", "3v3" }, { "win", 1 }, { "best", 0 } });
    EXPECT_EQ(Points(), 4 * win) << "the guild needs them this evening";
    EXPECT_EQ(std::ranges::count_if(anna.Mails(), [](const json::value& letter) { return letter.at("title") == "The guild war"; }), 4);
}

TEST_F(GuildWar, CountsForTheGuildThatAPlayerSetOutFor)
{
    const int64_t guild = anna.Has("gid");
    Begin("r1");
    Ask("anna", "Guild.exitGuild"); // the same happens if the guild's leader removes her
    Tell("r1", true);
    EXPECT_EQ(End(true).at("score"), win);
    EXPECT_TRUE(anna.Shared("guildwar").begin()->key().ends_with(fmt::format("/{}", guild)));
}

TEST_F(GuildWar, CountsNoBattleThatNobodyHasFought)
{
    for (int32_t i = 0; i < 20; ++i) {
        Begin("r1");
        End(i % 2 == 0);
    }
    Begin("r1");
    Ask("anna", "PK.fightGone", { { "skipV", "" }, { "unique_code", "r1" } });
    EXPECT_EQ(End(true).at("ok"), 1);
    EXPECT_EQ(Points(), 0);
}

TEST_F(GuildWar, OffersPlayersBeforeResidents)
{
    const std::vector friends { "bob", "cleo", "dora" };
    for (const char* name : friends)
        Enter(name, 42);
    const json::object war = Ask("anna", "GuildFight.readyFight"), boss = Ask("anna", "TeamBoss.readyFight");
    for (const json::value& list : { war.at("user_guild_fight_guild_list"), boss.at("user_guild_teamBoss_friends_list") }) {
        const json::array& members = list.as_array();
        ASSERT_GT(members.size(), friends.size());
        for (size_t i = 0; i < members.size(); ++i)
            EXPECT_EQ(anna.Other(members[i].at("uid")).IsResident(), i >= friends.size()) << i;
    }
}

/// Residents don't read the chat, so an invitation of the whole guild sends some of them into the room.
TEST_F(GuildWar, CallsResidentsOfTheGuildToo)
{
    const std::string invitation = fmt::format("{},2,anna,harbour_7", anna.Uid()); // as the client writes it
    std::vector<std::string> rooms;
    for (const auto& message : game->Ask(anna, "GuildFight.inviteOther", { { "prote", invitation } }).messages)
        if (message.name == "rooms") {
            rooms.push_back(values::TextForm(message.content.at("stops").at(0).at("room")));
            EXPECT_EQ(anna.Other(message.content.at("user")).Has("gid"), anna.Has("gid"));
        }
    EXPECT_EQ(rooms, std::vector<std::string>(2, "harbour_7"));
}

TEST_F(GuildWar, ListsOneRoomOfEachLeader)
{
    const auto idOf = [&](const char* name) { return Enter(name, 42).Uid(); };
    const int32_t bob = idOf("bob"), cleo = idOf("cleo");
    const json::value gid = anna.Has("gid"), city = anna.Record("user_guild_fight_period")["city"];
    ASSERT_EQ(game->Find("bob").Has("gid"), gid);
    const auto tell = [&](const char* by, const std::string& room, std::initializer_list<int32_t> uids) {
        Ask(by, "GuildFight.setRoom",
            { { "room_id", room }, { "gid", gid }, { "city", city }, { "uids", values::Join(uids) }, { "roleids", "" }, { "icons", "" },
                { "lvs", "" }, { "names", "" }, { "fights", "" }, { "status", 0 } });
    };
    const auto listed = [&](const char* field = "room_id") {
        std::string names;
        const json::object reply = Ask("cleo", "GuildFight.getRoom", { { "gid", gid }, { "city", city } });
        for (const json::value& room : reply.at("user_guild_fight_room_list").as_array())
            names += values::TextForm(room.at(field)) + " ";
        return names;
    };
    tell("anna", "first", { anna.Uid(), bob });
    tell("anna", "second", { anna.Uid() });
    tell("bob", "first", { bob });
    EXPECT_EQ(listed(), "second first ") << "who still sits there leads it now";
    tell("cleo", "first", { cleo });
    Ask("cleo", "GuildFight.delRoom", { { "room_id", "second" } });
    EXPECT_EQ(listed(), "second first ") << "others don't take it off";
    tell("bob", "first", { bob, cleo });
    tell("cleo", "first", { cleo });
    tell("bob", "first", { bob });
    tell("cleo", "first", { cleo });
    EXPECT_EQ(listed(), "second first ");
    Ask("bob", "GuildFight.delRoom", { { "room_id", "first" } });
    EXPECT_EQ(listed(), "second ") << "a guest can't leave out who opened it";
    Ask("cleo", "GuildFight.delRoom", { { "room_id", "second" } });
    tell("anna", "second", { anna.Uid(), bob });
    Ask("bob", "GuildFight.delRoom", { { "room_id", "second" } });
    tell("bob", "second", { bob });
    Ask("bob", "GuildFight.delRoom", { { "room_id", "second" } });
    tell("bob", "second", { bob });
    tell("anna", "second", { anna.Uid() });
    tell("bob", "second", { bob });
    EXPECT_EQ(listed("by"), fmt::format("{} ", anna.Uid())) << "a guest doesn't make it the own one";
    Ask("anna", "Main.test");
    EXPECT_EQ(listed(), "") << "she has started the game anew";

    for (int32_t i = 0; i < 12; ++i) // both leaders claim each other's room in turn
        for (const char* by : { "bob", "cleo" })
            tell(by, fmt::format("room {}", i), { bob, cleo });
    EXPECT_EQ(listed(), "room 11 ") << "nobody else could open one";
    game->Leave(game->Find("cleo"));
    EXPECT_EQ(Ask("anna", "GuildFight.getRoom", { { "gid", gid }, { "city", city } }).at("user_guild_fight_room_list"), json::array());
}

#include "features/dungeons/model/worldboss.h"
#include "servers/tests/gametest.h"
#include "testing/ports.h"

/// Only two others can help. Residents come quickly, but don't take the place of a player who has accepted.
TEST_F(GameServerTest, AFriendOnTheWayKeepsThePlaceAtTheWorldBoss)
{
    const std::vector<std::string> names { "anna", "bob", "carl", "dora" };
    std::map<std::string, int32_t> uids;
    for (const std::string& name : names) {
        uids[name] = Enter(name, 42).Uid();
        Ask(name, "WorldBoss.init");
    }
    const auto help
        = [&](const std::string& name) { return Ask(name, "WorldBoss.endfight", { { "fid", uids["anna"] }, { "hurt", 1000 } }); };
    const auto damage = [&] { return Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("total").to_number<int64_t>(); };
    const auto accepts = [&](const std::string& name) { return !IsRefused(name, "WorldBoss.accept", { { "fid", uids["anna"] } }); };
    EXPECT_FALSE(accepts("bob")) << "nobody has called";
    for (const char* name : { "bob", "carl", "dora" })
        Ask("anna", "WorldBoss.invite", { { "fid", uids[name] } });
    EXPECT_TRUE(accepts("bob"));
    help("carl");
    EXPECT_EQ(damage(), 0) << "who hasn't accepted takes no place";
    EXPECT_TRUE(accepts("carl"));
    EXPECT_FALSE(accepts("dora"));
    for (const char* name : { "carl", "carl", "dora" })
        help(name);
    EXPECT_EQ(damage(), 1000) << "once for each call";
    help("bob");
    EXPECT_EQ(damage(), 2000);

    now += 86'400;
    Ask("anna", "WorldBoss.invite", { { "fid", uids["dora"] } });
    EXPECT_TRUE(accepts("dora"));
    now += 86'400;
    EXPECT_EQ(damage(), 0);
    help("dora");
    EXPECT_EQ(damage(), 1000) << "her fight went on over midnight";
}

TEST_F(GameServerTest, NobodyKeepsHelpAwayFromTheWorldBoss)
{
    server::Player& anna = Enter("anna", 42);
    for (const char* friendly : { "ben", "clara" }) {
        Ask("anna", "WorldBoss.invite", { { "fid", Enter(friendly, 42).Uid() } });
        EXPECT_FALSE(IsRefused(friendly, "WorldBoss.accept", { { "fid", anna.Uid() } }));
    }
    for (const int32_t resident : { 200'001, 200'002 })
        Ask("anna", "WorldBoss.invite", { { "fid", resident } });
    Ask("ben", "WorldBoss.endfight", { { "fid", anna.Uid() }, { "hurt", 5 } }); // clara never fights
    for (int32_t minute = 0; minute < 10; ++minute) {
        now += 60;
        game->Pass();
    }
    const json::value helpers = Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("fid");
    EXPECT_TRUE(helpers == "200001,200002" || helpers == "200002,200001") << json::serialize(helpers);
}

/// The server keeps only 20 requests for help, and a stranger could send hundreds of them from many accounts.
TEST_F(GameServerTest, FriendsAreHeardAmongManyWhoCallToTheWorldBoss)
{
    server::Player& anna = Enter("anna", 42);
    const json::value bob = Enter("bob", 42).Uid(), carl = Enter("carl", 42).Uid(), dora = Enter("dora", 42).Uid();
    anna.Record("user")["gid"] = game->Find("carl").Record("user")["gid"] = 0;
    anna.Record("user_social")["fids"] = std::to_string(bob.as_int64());
    json::array& calls = anna.Notes("worldboss")["invitations"].emplace_array();
    for (int64_t uid = 300'000; uid < 300'020; ++uid)
        calls.push_back({ { "uid", uid == 300'000 ? dora : json::value(uid) } });
    const auto last = [&](const char* caller) {
        Ask(caller, "WorldBoss.invite", { { "fid", anna.Uid() } });
        const json::array& all = anna.Notes("worldboss")["invitations"].as_array();
        EXPECT_EQ(all.size(), 20u);
        return all.back().at("uid");
    };
    EXPECT_EQ(last("carl"), carl);
    EXPECT_EQ(last("dora"), carl) << "whoever made room isn't heard again";
    EXPECT_EQ(last("bob"), bob);
    for (json::value& call : anna.Notes("worldboss")["invitations"].as_array())
        call.as_object()["near"] = 1;
    anna.Notes("worldboss")["invitations"].as_array()[18].as_object()["uid"] = 300'020; // carl's request
    EXPECT_EQ(last("carl"), bob) << "no stranger takes a friend's place";
}

TEST_F(GameServerTest, WhoIsBlockedNoLongerCallsToTheWorldBoss)
{
    const int32_t ben = Enter("ben", 42).Uid();
    Ask("ben", "WorldBoss.invite", { { "fid", Enter("anna", 42).Uid() } });
    const auto calls = [&] {
        return std::ranges::count_if(Ask("anna", "WorldBoss.init").at("user_worldboss_invite").as_array(),
            [&](const json::value& call) { return call.at("uid") == ben; });
    };
    EXPECT_EQ(calls(), 1);
    Ask("anna", "Social.addBlack", { { "fid", ben } });
    EXPECT_EQ(calls(), 0);
}

/// Residents ask all players of a level for help, so more than two can help each of them.
TEST_F(GameServerTest, ResidentsHavePlacesForAllWhoHelpAgainstTheWorldBoss)
{
    for (const char* name : { "ben", "carl", "dora", "anna" }) {
        Enter(name, 42);
        const json::array calls = Ask(name, "WorldBoss.init").at("user_worldboss_invite").as_array();
        EXPECT_EQ(calls.size(), 2u) << name;
        for (const json::value& call : calls) {
            EXPECT_FALSE(IsRefused(name, "WorldBoss.accept", { { "fid", call.at("uid") } }));
            EXPECT_TRUE(Ask(name, "WorldBoss.endfight", { { "fid", call.at("uid") }, { "hurt", 5000 } }).contains("addWards"));
        }
    }
}

TEST_F(GameServerTest, AFightAgainstTheWorldBossIsUsedUpWhenItBegins)
{
    Enter("anna", 42);
    const auto begins = [this] { return !IsRefused("anna", "WorldBoss.accept_self"); };
    const auto ends = [this] { return !IsRefused("anna", "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1000 } }); };
    EXPECT_FALSE(ends()) << "nothing was begun";
    EXPECT_TRUE(begins()); // the program is closed during this fight
    EXPECT_TRUE(begins());
    EXPECT_TRUE(ends());
    EXPECT_FALSE(ends()) << "once";
    EXPECT_TRUE(begins());
    EXPECT_FALSE(begins()) << "three a day";
    now += 86'400;
    EXPECT_TRUE(ends()) << "it went on over midnight";
    EXPECT_EQ(Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("times"), 0);
}

/// A changed client could report any damage, which brings gold and a place in the ranking.
TEST_F(GameServerTest, NobodyHurtsTheWorldBossMoreThanItCanBear)
{
    server::Player& anna = Enter("anna", 42);
    const int64_t gold = anna.Has("gold");
    Ask("anna", "WorldBoss.accept_self");
    Ask("anna", "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1'000'000'000 } });
    EXPECT_LT(anna.Has("gold") - gold, 100'000);
    EXPECT_LT(Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("total").to_number<int64_t>(), 1'000'000);
}

/// An attempt comes back if the fight never began on the client, but only on its own day. Otherwise the next one would have one more.
TEST_F(GameServerTest, AFightThatNeverBeganYesterdayBringsNothingToday)
{
    server::Player& anna = Enter("anna", 42);
    const struct {
        const char *opens, *begins, *record, *count;
    } kinds[] { { "WorldBoss.init", "WorldBoss.accept_self", "user_worldboss_ranking", "times" },
        { "GuildBoss.config", "GuildBoss.fightBegin", "uboss", "num" },
        { "Ladder.InitLadder", "Ladder.ReadyFight", "user_ladder", "count" },
        { "LadderHigh.open", "LadderHigh.battleBegin", "highladder", "challengesNumber" },
        { "Matching.open", "Matching.beginFight", "Match", "numL" } };
    now += 86'400; // on the first day, she has fought on the ladder already
    for (const auto& [opens, begins, record, count] : kinds) {
        const auto fights = [&] { return Ask("anna", opens).at(record).at(count).to_number<int64_t>(); };
        const int64_t fresh = fights();
        game->Tell(anna, "W.B", { { "d", "1|0|0|0||||0|0|0|2" } }); // she is in the town, which clients leave for each fight
        const json::value boss = Ask("anna", "GuildBoss.config").at("config").at("id"),
                          opponent = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("players").at(0).at("uid");
        EXPECT_FALSE(IsRefused("anna", begins, { { "id", boss }, { "puid", opponent } }));
        game->Leave(anna);
        now += 86'400;
        Enter("anna", 42);
        EXPECT_EQ(fights(), fresh) << begins;
    }
}

TEST_F(PortsTest, TheWorldBossRankingNamesAlliesAndShares)
{
    const json::object row
        = json::parse(R"({"uid":7,"fid":"201,305","total":1000,"hurt":"200,300","friend":[{"uid":"305","name":"Cy","lv":1,"roleId":1},
        {"uid":"7","name":"Anna","lv":30,"roleId":1001},{"uid":"999","name":"Di","lv":1,"roleId":1}]})")
              .as_object();
    const WorldBossRank rank(row, 3);
    EXPECT_EQ(rank.name, (std::vector<std::string> { "Anna", "", "Cy" }));
    EXPECT_EQ(rank.hurt, (std::vector<int32_t> { 500, 200, 300 }));
    EXPECT_EQ(rank.rankNum, 3);
    Load(R"({ "user_worldboss_ranking": null })");
    EXPECT_EQ(DataPort::worldBoss->userWorldBossRank->rankNum, 666);
}

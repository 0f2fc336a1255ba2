#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/team-boss/teambossport.h"
#include "platform/values/members.h"
#include "servers/fights.h"
#include "servers/residents.h"
#include "servers/tests/gametest.h"
#include "testing/ports.h"

TEST_F(PortsTest, MoreFightsAgainstATeamBossCanBeBought)
{
    using enum TeamBossPort::Buy;
    const auto status = [](int32_t fought, int32_t bought) {
        Load(json::object { { "user_teamboss", { { "id", 1 }, { "cid", 11 }, { "num", fought }, { "buynum", bought } } } });
        return DataPort::teamboss->GetBuyStatus(false, 11);
    };
    EXPECT_EQ(status(9, 0), NotNeeded) << "the server hasn't said how many there are";
    Load(R"({ "base_copyactivity_num": { "id": 1, "type": "TeamBoss", "num": 3 } })");
    EXPECT_EQ(status(2, 0), NotNeeded);
    EXPECT_EQ(status(3, 0), Possible); // this VIP level allows one purchase
    EXPECT_EQ(status(3, 1), UsedUp);

    Enter("known");
    server::Player& known = client.game.Find("known");
    known.Record("user")["vip"] = 2;
    const auto buys = [&](int32_t boss, int32_t left) {
        client.game.Ask("known", "CopyActivityCombat.buy", { { "type", "TeamBoss" }, { "cid", boss } });
        EXPECT_EQ(known.All().at("user").at("spar"), left) << boss;
    };
    buys(11, 500); // refused, since no fight has been used up, as after midnight
    for (const auto& [boss, left] :
        { std::pair(11, 470), { 11, 410 }, { 12, 380 }, { 11, 380 } }) { // the third purchase for the first boss is refused
        client.game.Ask("known", "PK.startPVE", { { "cid", boss } });
        buys(boss, left);
    }
}

TEST(TeamBoss, RoomsTravelAsOneWord)
{
    for (const char* type : { "7", "12" }) {
        const auto [room, boss] = TeamBossPort::GetRoomMessage(TeamBossPort::GenRoomMessage("Anna1", type));
        EXPECT_EQ(room, "Anna1");
        EXPECT_EQ(boss, type);
    }
}

TEST_F(PortsTest, WhoeverLeavesAMatchHasLostIt)
{
    client.game.battleIn = nullptr; // the server must not check these rooms, which don't exist
    client.game.goesOn = nullptr;
    Enter("known");
    const auto ask
        = [this](const char* request, const json::object& params = {}) { return client.game.Ask("known", request, params).reply; };
    const auto ranked = [&] { return ask("Matching.open").at("Match").as_object(); };
    const auto ladder = [&] { return ask("LadderHigh.open").at("highladder").as_object(); };

    ask("Matching.beginFight");
    for (int32_t i = 0; i < 2; ++i) // the second request has no match to end
        ask("Matching.endFight", { { "win", 1 }, { "pid", 1001 } });
    EXPECT_EQ(ranked().at("showScore"), 1);
    ask("Matching.beginFight");
    EXPECT_EQ(ranked().at("numL"), 8);
    EXPECT_EQ(ranked().at("showScore"), 0);
    EXPECT_EQ(ranked().at("numL"), 8) << "it counts once";

    const int64_t points = ladder().at("highCount").to_number<int64_t>();
    ask("LadderHigh.battleBegin");
    EXPECT_EQ(ladder().at("challengesNumber"), 6);
    EXPECT_LT(ladder().at("highCount").to_number<int64_t>(), points);

    // The result that the battle server reports counts. A match whose battle server was lost costs the player nothing.
    const int64_t now = ladder().at("highCount").to_number<int64_t>();
    const json::object room { { "unique_code", "r1" } }, gone { { "skipV", "" }, { "unique_code", "r1" } };
    const auto won = [](const char* room) {
        return json::object { { "skipV", "" }, { "kind", "1v1_3P" }, { "win", 1 }, { "best", 1 }, { "unique_code", room } };
    };
    ask("LadderHigh.battleBegin", room);
    json::object forged = won("r1");
    forged.erase("skipV");
    ask("PK.fightOver", forged);
    ask("PK.fightOver", won("r0"));
    EXPECT_EQ(ask("PK.howEnded", { { "kind", "1v1_3P" } }).at("end"), 0) << "neither players nor servers of other rooms can tell it";
    ask("PK.fightGone", gone);
    EXPECT_EQ(ladder().at("highCount"), now);
    EXPECT_EQ(ladder().at("challengesNumber"), 6);
    ask("LadderHigh.battleBegin", room);
    ask("PK.fightOver", won("r1"));
    ask("PK.fightGone", gone);
    EXPECT_GT(ask("LadderHigh.endBattle", { { "win", 0 } }).at("changeCount").to_number<int64_t>(), 0);
    ask("LadderHigh.battleBegin", room);
    json::object equal = won("r1");
    equal["power"] = equal["enemyPower"] = 9'000;
    ask("PK.fightOver", equal);
    const json::object end { { "win", 1 }, { "OwnFight", 9'000 }, { "EnemyName", "Marisol" }, { "EnemyFight", 100 } };
    EXPECT_EQ(ask("LadderHigh.endBattle", end).at("changeCount"), 25) << "the opponent only looked weak";
    EXPECT_NE(ladder().at("battlelog").as_string().find("Marisol,9000,"), std::string::npos) << "also in the records";

    const auto arena = [&] { return ask("Ladder.InitLadder").at("user_ladder").as_object(); };
    ask("Ladder.ReadyFight", { { "puid", arena().at("players").at(0).at("uid") } });
    EXPECT_EQ(arena().at("count"), 4);
    EXPECT_EQ(arena().at("count"), 4) << "it counts once";
}

/// A fight must not count as lost if it never began on the client, for example because the reply came so late that the player closed the
/// program. Clients leave the town for each fight.
TEST_F(GameServerTest, NobodyLosesAFightThatNeverBegan)
{
    server::Player& anna = Enter("anna", 42);
    struct Kind {
        const char *begins, *opens, *record, *count;
    };
    for (const auto& [begins, opens, record, count] : { Kind { "Ladder.ReadyFight", "Ladder.InitLadder", "user_ladder", "count" },
             { "LadderHigh.battleBegin", "LadderHigh.open", "highladder", "challengesNumber" },
             { "Matching.beginFight", "Matching.open", "Match", "numL" },
             { "WorldBoss.accept_self", "WorldBoss.init", "user_worldboss_ranking", "times" },
             { "GuildBoss.fightBegin", "GuildBoss.config", "uboss", "num" } }) {
        const auto fights = [&] { return Ask("anna", opens).at(record).at(count).to_number<int64_t>(); };
        const auto closeGame = [&](bool isInTown, int64_t seconds = 0) {
            const json::object arena = Ask("anna", "Ladder.InitLadder").at("user_ladder").as_object();
            game->Tell(anna, "W.B", { { "d", "1|0|0|0||||0|0|0|2" } });
            const json::value boss = Ask("anna", "GuildBoss.config").at("config").at("id");
            Ask("anna", begins, { { "puid", arena.at("players").at(0).at("uid") }, { "id", boss } });
            if (!isInTown)
                game->Tell(anna, "W.L", {});
            now += seconds;
            game->Leave(anna);
            Enter("anna", 42);
        };
        const int64_t before = fights();
        closeGame(true);
        EXPECT_EQ(fights(), before) << begins;
        closeGame(false);
        const int64_t lost = fights();
        EXPECT_NE(lost, before) << begins;
        closeGame(true, 90);
        EXPECT_NE(fights(), lost) << begins << ": a cheat may seem to stay in the town";
    }
    // The fight uses up the player's last ticket, which must be given back.
    constexpr int64_t teamBoss = 11;
    anna.Record("user")["ticket"] = 1;
    game->Tell(anna, "W.B", { { "d", "1|0|0|0||||0|0|0|2" } });
    Ask("anna", "CopyActivityCombat.start", { { "cid", anna.Rows("user_copyactivity_campaign").front().at("cid") }, { "type", 2 } });
    Ask("anna", "PK.startPVE", { { "cid", teamBoss } }); // this fight is beside robots
    EXPECT_EQ(anna.Has("ticket"), 0);
    EXPECT_EQ(anna.Row("user_teamboss", teamBoss, "cid")["num"], 1);
    game->Leave(anna);
    Enter("anna", 42);
    EXPECT_EQ(anna.Has("ticket"), 1);
    EXPECT_EQ(anna.Row("user_teamboss", teamBoss, "cid")["num"], 0);
}

TEST_F(PortsTest, TheLadderHasSoManyMatchesADay)
{
    Enter("anna");
    int32_t wins = 0;
    for (int32_t i = 0; i < 15; ++i) {
        client.game.Ask("anna", "LadderHigh.battleBegin", {});
        wins += client.game.Ask("anna", "LadderHigh.endBattle", { { "win", 1 } }).reply.at("changeCount") != 0;
    }
    EXPECT_EQ(wins, 10);
    // A match that was found, but left before it began, counts even so. If the number rose, a bought match couldn't be fought.
    client.game.Ask(
        "anna", "PK.fightOver", { { "skipV", "" }, { "unique_code", "r1" }, { "kind", "1v1_3P" }, { "win", 0 }, { "best", 0 } });
    EXPECT_EQ(client.game.Find("anna").Record("highladder")["challengesNumber"], 10);
}

/// The residents (simulated players) nearest to the player's level may be members of another team's room already, so more of them are
/// called than needed.
TEST_F(GameServerTest, SpareResidentsAreCalledToATeamThatLacksFour)
{
    server::Player& anna = Enter("anna", 42);
    std::set<std::string> called;
    for (const auto& message : game->Ask(anna, "Matching.callResidents", { { "room_id", "room" }, { "num", 4 } }).messages)
        called.insert(json::value_to<std::string>(message.content.at("user")));
    EXPECT_GE(called.size(), 8u);
}

TEST_F(GameServerTest, WhoeverClosedTheProgramReadsHowTheMatchCounted)
{
    Enter("anna", 42);
    const struct {
        const char *kind, *open, *begin, *title;
        bool hasPrize;
        const char *end, *change;
    } arenas[] { { "1v1", "Matching.open", "Matching.beginFight", "Hall of Glory", true, "Matching.endFight", "score1" },
        { "1v1_3P", "LadderHigh.open", "LadderHigh.battleBegin", "Ladder", false, "LadderHigh.endBattle", "changeCount" } };
    for (const auto& arena : arenas) {
        const auto letters = [&] {
            std::vector<json::object> found;
            for (const json::value& letter : game->Find("anna").Mails())
                if (letter.at("title") == arena.title)
                    found.push_back(letter.as_object());
            return found;
        };
        const auto tell = [&](const char* room, bool isWon, int64_t opponent = 0) {
            Ask("anna", "PK.fightOver",
                { { "skipV", "" }, { "unique_code", room }, { "kind", arena.kind }, { "win", isWon ? 1 : 0 }, { "best", 0 },
                    { "opponent", opponent } });
        };
        const size_t before = letters().size();
        Ask("anna", arena.begin, { { "unique_code", "r1" } });
        Ask("anna", "Main.test");
        Ask("anna", arena.open);
        EXPECT_EQ(letters().size(), before) << "it still goes on";
        tell("r1", false);
        ASSERT_EQ(letters().size(), before + 1) << arena.title;
        EXPECT_TRUE(values::TextIn(letters().back(), "content").find("lost") != std::string::npos);

        Ask("anna", arena.begin, { { "unique_code", "r2" } });
        tell("r2", true);
        EXPECT_EQ(letters().size(), before + 1) << "the result is about to be shown";
        Ask("anna", "Main.test");
        ASSERT_EQ(letters().size(), before + 2);
        EXPECT_TRUE(values::TextIn(letters().back(), "content").find("won") != std::string::npos);
        EXPECT_EQ(!values::TextIn(letters().back(), "prizes").empty(), arena.hasPrize);

        Ask("anna", arena.begin, { { "unique_code", "r3" } });
        Ask("anna", "PK.fightGone", { { "skipV", "" }, { "unique_code", "r3" } });
        Ask("anna", "Main.test");
        EXPECT_EQ(letters().size(), before + 2) << "the servers have lost it";

        Ask("anna", arena.begin); // a match against robots
        Ask("anna", "Main.test");
        EXPECT_EQ(letters().size(), before + 3);

        Ask("anna", arena.begin, { { "unique_code", "r4" } });
        Ask("anna", arena.end, { { "win", 1 } }); // only a cheat can know the result this early
        tell("r4", false);
        ASSERT_EQ(letters().size(), before + 4);
        EXPECT_TRUE(values::TextIn(letters().back(), "content").find("lost") != std::string::npos);

        // A match that was found, but left before it began on this client.
        Ask("anna", arena.begin); // a match against robots
        constexpr int64_t nobody = 999'999; // the id of a player whose records no longer exist
        for (int32_t i = 0; i < 2; ++i)
            tell("r5", false, nobody);
        EXPECT_EQ(letters().size(), before + 5);
        EXPECT_FALSE(fights::Open(game->Find("anna"), arena.kind).is_null()) << "the other one goes on";
        EXPECT_GT(Ask("anna", arena.end, { { "win", 1 } }).at(arena.change).to_number<int64_t>(), 0) << "and is won";
        Ask("anna", arena.begin, { { "unique_code", "r5" } });
        Ask("anna", "Main.test");
        EXPECT_EQ(letters().size(), before + 5) << "it has counted";

        // The position of a cheat's client that never seems to leave the town.
        game->Tell(game->Find("anna"), "W.B", { { "d", "1|0|0|0||||0|0|0|2" } });
        Ask("anna", arena.begin, { { "unique_code", "r6" } });
        tell("r6", false);
        game->Leave(game->Find("anna"));
        Enter("anna", 42);
        EXPECT_EQ(letters().size(), before + 6);

        Ask("anna", arena.begin, { { "unique_code", "r7" } });
        Ask("anna", arena.begin, { { "unique_code", "r8" } });
        tell("r7", false);
        EXPECT_EQ(letters().size(), before + 7) << "whoever gives up loses once, however late the battle server tells it";

        game->goesOn = [](std::string_view) { return false; }; // the servers were started anew
        Ask("anna", arena.begin);
        EXPECT_EQ(letters().size(), before + 7) << "nobody has lost what ended with them";
        game->goesOn = nullptr;
    }
}

TEST_F(PortsTest, LadderRecordsTellWhatWasLost)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    const auto fight = [&](json::object params) {
        client.game.Ask("known", "LadderHigh.battleBegin", {});
        return client.game.Ask("known", "LadderHigh.endBattle", params).reply.at("changeCount");
    };
    client.game.Ask("known", "LadderHigh.open", {});
    known.Record("highladder")["highCount"] = 1000;
    EXPECT_EQ(fight({ { "win", 0 }, { "EnemyName", "x|y,1" } }), 0) << "nobody falls below it";
    const std::string record(known.Record("highladder")["battlelog"].as_string());
    EXPECT_TRUE(std::ranges::count(record, '|') == 0 && record.find("x｜y,1") != record.npos) << record;
    known.Record("user")["fight"] = 30'000; // this power doesn't belong to the team that has fought, so it must have no effect
    EXPECT_EQ(fight({ { "win", 1 }, { "changeCount", 1'000 }, { "OwnFight", 9'000 }, { "EnemyFight", 9'000 } }), 25);
    // An opponent who left while the battle was being loaded is unknown to the client.
    EXPECT_EQ(fight({ { "win", 0 }, { "EnemyUID", "" }, { "OwnFight", 9'000 }, { "EnemyFight", 9'000 } }), -10);

    // A match that was left before it began.
    known.Record("highladder")["highCount"] = 2000;
    client.game.Ask("anna", "Main.test", { { "roleId", 1001 }, { "name", "Marisol" } });
    client.game.Ask("known", "PK.fightOver",
        { { "skipV", "" }, { "unique_code", "r1" }, { "kind", "1v1_3P" }, { "win", 0 }, { "best", 0 },
            { "opponent", client.game.Find("anna").Uid() }, { "power", 9'000 }, { "enemyPower", 90'000 } });
    EXPECT_NE(known.Record("highladder")["battlelog"].as_string().find("Marisol,90000,"), std::string::npos);
    EXPECT_EQ(known.Record("highladder")["highCount"], 1999) << "nobody loses much to somebody so strong";
}

TEST_F(PortsTest, PrizesThatNobodyClaimedComeByLetter)
{
    Enter("known");
    server::Player& known = client.game.Find("known");
    const auto ask = [this](const char* request) { return client.game.Ask("known", request, {}).reply; };
    ask("Tower.Open");
    ask("Matching.open");
    known.Record("highladder")["gameReward"] = "i_1061:7";
    known.Notes("ranked")["seasonReward"] = "i_1062:8";
    known.Rows("user_tower").front().as_object()["box"] = 6; // this box contains pearls
    client.world.clock.WallNow(client.world.clock.WallNow() + 31 * 86'400);
    ask("Tower.Open");
    std::string prizes;
    for (const json::value& letter : known.Mails())
        if (letter.at("title") == json::value("What you left behind"))
            prizes += letter.at("prizes").as_string();
    for (const char* prize : { "i_1061:7", "i_1062:8", "spar:" })
        EXPECT_NE(prizes.find(prize), prizes.npos) << prize << " in " << prizes;
}

TEST_F(PortsTest, WhoeverIsAwayStaysNeitherOnTopNorOnThePayroll)
{
    Enter("known");
    Enter("bert");
    server::Player& known = client.game.Find("known");
    client.game.Ask("known", "LadderHigh.open", {});
    known.Record("highladder")["highCount"] = 3000;
    for (int32_t i = 0; i < 60; ++i) { // another player keeps playing
        client.world.clock.WallNow(client.world.clock.WallNow() + 86'400);
        client.game.Ask("bert", "LadderHigh.openRank", {});
    }
    EXPECT_LE(known.Record("highladder")["highCount"].to_number<int64_t>(), 2000) << "each season begins halfway down";
    for (const json::object& mine : { known.Record("highladder"), known.Notes("ranked") })
        EXPECT_TRUE(mine.at("seasonReward").as_string().starts_with("spar:")) << "it waits for the player, however many seasons have ended";
    for (const auto& [request, list] : { std::pair("LadderHigh.openRank", "oldlist"), std::pair("Matching.getRank", "oldranklist") }) {
        const json::object reply = client.game.Ask("bert", request, {}).reply;
        for (const json::value& line : reply.at(list).as_array())
            EXPECT_TRUE(server::IsResident(line.at("uid").to_number<int32_t>())) << request << ": nobody else fought in the last season";
    }
    std::vector<Award> prizes;
    for (const json::value& mail : known.Mails())
        if (mail.at("title") == json::value("The arena")) {
            std::ranges::copy(ReadAwards(mail.at("prizes").as_string()), std::back_inserter(prizes));
            EXPECT_TRUE(mail.at("content").as_string().ends_with("(×7)")) << mail.at("content");
        }
    ASSERT_EQ(prizes.size(), 2u) << "one letter for all nights";
    EXPECT_EQ(prizes[0].count, 7 * 30);
}

TEST_F(GameServerTest, WhoeverStandsSecondInTheArenaCanChallengeTheFirst)
{
    server::Player& anna = Enter("anna", 42);
    Ask("anna", "Ladder.InitLadder");
    json::array& places = anna.Shared("arena")["places"].as_array();
    places.erase(std::ranges::find_if(places, [&](const json::value& uid) { return uid.to_number<int64_t>() == anna.Uid(); }));
    places.insert(places.begin() + 1, anna.Uid());
    anna.Record("user")["vip"] = 3; // with this VIP level, she may win against weaker players without a fight
    anna.Record("user")["fight"] = game->Other(places[6].to_number<int64_t>()).Has("fight") + 1;
    for (int32_t i = 0; i < 5; ++i) {
        const json::object reply = Ask("anna", "Ladder.RefreshPlayer");
        std::set<int64_t> offered;
        for (const json::value& opponent : reply.at("players").as_array())
            offered.insert(opponent.at("rank").to_number<int64_t>());
        EXPECT_TRUE(offered.contains(1));
        EXPECT_EQ(offered.size(), 4);
    }
}

TEST_F(GameServerTest, AFightThatGoesOnOverMidnightIsOneOfYesterday)
{
    Enter("anna", 42);
    now += 86'400; // on the first day, she has fought already
    const struct {
        const char *opens, *begins, *ends, *record, *count;
    } arenas[] { { "Ladder.InitLadder", "Ladder.ReadyFight", "Ladder.fightEnd", "user_ladder", "count" },
        { "LadderHigh.open", "LadderHigh.battleBegin", "LadderHigh.endBattle", "highladder", "challengesNumber" },
        { "Matching.open", "Matching.beginFight", "Matching.endFight", "Match", "numL" } };
    for (const auto& [opens, begins, ends, record, count] : arenas) {
        const auto fights = [&] { return Ask("anna", opens).at(record).at(count).to_number<int64_t>(); };
        const auto fight = [&](int64_t pause) {
            const json::value opponent = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("players").at(0).at("uid");
            Ask("anna", begins, { { "puid", opponent } });
            now += pause;
            Ask("anna", ends, { { "puid", opponent }, { "isWin", 0 }, { "win", 0 } });
        };
        const int64_t fresh = fights();
        fight(86'400);
        EXPECT_EQ(fights(), fresh) << begins;
        fight(0);
        EXPECT_EQ(std::abs(fights() - fresh), 1) << begins;
    }
}

TEST_F(GameServerTest, AnArenaFightBeginsThoughItsOpponentHasJustLostThePlace)
{
    server::Player& anna = Enter("anna", 42);
    const json::value opponent = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("players").at(0).at("uid");
    const auto isReady = [&] { return !IsRefused("anna", "Ladder.ReadyFight", { { "puid", opponent } }); };
    EXPECT_TRUE(isReady());
    json::array& places = anna.Shared("arena")["places"].as_array();
    std::swap(*std::ranges::find(places, json::value(anna.Other(opponent).Uid())), places.back());
    EXPECT_TRUE(isReady()) << "clients ask twice";
    now += 61;
    EXPECT_TRUE(isReady()) << "however late";
    Ask("anna", "Ladder.fightEnd", { { "puid", opponent }, { "isWin", 0 } });
    EXPECT_FALSE(isReady()) << "the old offer holds for a minute";
}

/// A changed client could challenge the first player at once, or win without a fight against stronger ones.
TEST_F(GameServerTest, TheArenaIsClimbedStepByStep)
{
    server::Player& anna = Enter("anna", 42);
    anna.Record("user")["vip"] = 3; // with this VIP level, she may win against weaker players without a fight
    const json::array offered = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("players").as_array();
    const json::value first = anna.Shared("arena")["places"].at(0);
    const auto wins = [&](const json::value& uid) {
        return !IsRefused("anna", "Ladder.fightEnd", { { "puid", uid }, { "isWin", 1 }, { "isRaids", 1 } });
    };
    EXPECT_TRUE(IsRefused("anna", "Ladder.ReadyFight", { { "puid", first } }));
    EXPECT_FALSE(wins(first));
    int32_t weak = 0;
    for (const json::value& opponent : offered) {
        anna.Record("user_ladder")["count"] = 0;
        EXPECT_FALSE(wins(opponent.at("uid"))) << "no fights are left";
        anna.Record("user_ladder")["count"] = 5;
        const bool isWeak = opponent.at("isLowChallenge").as_bool();
        EXPECT_EQ(wins(opponent.at("uid")), isWeak);
        weak += isWeak;
    }
    EXPECT_EQ(weak, 1);
}

/// If a fight can't be loaded after it was begun, the player is still in the arena.
TEST_F(GameServerTest, ASweepTakesThePlaceOfAFightThatNeverCame)
{
    Enter("anna", 42).Record("user")["vip"] = 3; // with this VIP level, she may win against weaker players without a fight
    const json::object arena = Ask("anna", "Ladder.InitLadder").at("user_ladder").as_object();
    const json::array& offered = arena.at("players").as_array();
    const auto weak = std::ranges::find_if(offered, [](const json::value& each) { return each.at("isLowChallenge").as_bool(); });
    ASSERT_NE(weak, offered.end());
    EXPECT_FALSE(IsRefused("anna", "Ladder.ReadyFight", { { "puid", offered.at(0).at("uid") } }));
    EXPECT_FALSE(IsRefused("anna", "Ladder.fightEnd", { { "puid", weak->at("uid") }, { "isWin", 1 }, { "isRaids", 1 } }));
    const json::value left = Ask("anna", "Ladder.InitLadder").at("user_ladder").at("count");
    EXPECT_EQ(left, arena.at("count").to_number<int64_t>() - 1) << "only the sweep counts";
}

/// A cheat with many accounts could defeat each of her opponents before she does. Her own victory must still count.
TEST_F(GameServerTest, AnArenaVictoryCountsThoughOthersHaveBeatenTheLoserMeanwhile)
{
    server::Player& anna = Enter("anna", 42);
    const auto places = [&]() -> json::array& { return anna.Shared("arena")["places"].as_array(); };
    const auto placeOf = [&](int64_t uid) { return std::ranges::find(places(), json::value(uid)) - places().begin() + 1; };
    for (const bool isBefore : { true, false }) {
        const json::object arena = Ask("anna", "Ladder.InitLadder").at("user_ladder").as_object();
        const json::value opponent = arena.at("players").at(0).at("uid");
        const int64_t uid = anna.Other(opponent).Uid(), place = placeOf(uid), other = places().back().to_number<int64_t>();
        const auto overtake = [&] { std::swap(places()[size_t(place) - 1], places().back()); };
        if (isBefore)
            overtake();
        EXPECT_FALSE(IsRefused("anna", "Ladder.ReadyFight", { { "puid", opponent } }));
        if (!isBefore)
            overtake();
        Ask("anna", "Ladder.fightEnd", { { "puid", opponent }, { "isWin", 1 } });
        EXPECT_EQ(placeOf(anna.Uid()), place);
        EXPECT_EQ(placeOf(other), place + 1) << "moves down by one";
    }
}

#include "core/log.h"
#include "platform/tests/await.h"
#include "platform/tests/fulldisk.h"
#include "servers/kept.h"
#include "servers/registry.h"
#include "servers/archive.h"
#include "servers/tests/gametest.h"

#include <fstream>
#include <thread>

#include <sys/wait.h>

namespace {

using server::Player;

/// Moves money from one player to another. The shared object counts the total of all payments.
json::object Pay(Player& player, const json::object& params)
{
    const int64_t coin = params.at("coin").as_int64();
    Player& friendly = player.Other(params.at("fid").as_int64());
    json::object& bank = player.Shared("test");
    bank["paid"] = (bank.contains("paid") ? bank["paid"].as_int64() : 0) + coin;
    friendly.Give(fmt::format("coin:{}", coin));
    friendly.Push("sig_test", { { "got", coin } });
    player.Take(fmt::format("coin:{}", coin)); // comes last, to test that a refusal undoes everything above
    return {};
}

const server::Answers shop {
    { "Test.buy", "id number",
        [](Player& player, const json::object& params) -> json::object {
            player.Push("sig_test", { { "sold", params.at("id") } });
            const std::string bought = player.Give(fmt::format("i_{}:2", params.at("id").as_int64()));
            player.Take("coin:60");
            return { { "addWards", bought } };
        } },
    { "Test.pay", "fid player, coin 1-1000", Pay },
    { "Test.count", "",
        [](Player& player, const json::object&) -> json::object {
            for (const int64_t id : { 1, 2 }) {
                if (!player.HasRow("test_counts", id))
                    player.Add("test_counts", { { "id", id }, { "num", 0 } });
                json::value& num = player.Row("test_counts", id)["num"];
                num = num.as_int64() + 1;
            }
            return { { "test_counts", player.Row("test_counts", 1) } };
        } },
    { "Test.payLater", "fid player, coin 1-1000",
        [](Player& player, const json::object& params) -> json::object {
            player.Other(params.at("fid").as_int64()).Later(30, "Test.pay", { { "fid", player.Uid() }, { "coin", params.at("coin") } });
            return {};
        } },
};
const server::Watch counted("Test.count", [](Player& player, const server::Deed&) {
    if (!player.HasRow("test_counts", 3))
        player.Add("test_counts", { { "id", 3 }, { "num", 0 } });
});
const server::Share purse("test", [](Player& player) { player.Record("user")["coin"] = 100; });
const server::Daily allowance("test", [](Player& player) { player.Record("user")["coin"] = player.Has("coin") + 1; });
const server::Watch spent("spend coin", [](Player& player, const server::Deed& deed) {
    json::value& sum = player.Notes("test")["spent"];
    sum = (sum.is_int64() ? sum.as_int64() : 0) + deed.count;
});

class GameServer : public GameServerTest {
protected:
    Player& Enter(const std::string& account)
    {
        game->Ask(account, "Main.test", { { "name", account }, { "roleId", 1001 } });
        return game->Find(account);
    }
};

}

TEST_F(GameServer, SendsWhatAnAnswerChangedAndKeepsNothingOfARefusedOne)
{
    Enter("anna");
    const auto bought = game->Ask("anna", "Test.buy", { { "id", 1001 } });
    EXPECT_EQ(bought.reply.at("user"), json::parse(R"({"coin":40})"));
    EXPECT_EQ(bought.reply.at("user_item").at(0).at("num"), 2);
    EXPECT_EQ(bought.reply.at("addWards"), "i_1001:2");
    EXPECT_EQ(bought.messages.size(), 1u);

    Restart();
    const auto refused = game->Ask("anna", "Test.buy", { { "id", 1001 } });
    EXPECT_TRUE(refused.reply.contains("err1"));
    EXPECT_TRUE(refused.messages.empty());
    EXPECT_EQ(game->Find("anna").Has("coin"), 40);
    EXPECT_EQ(game->Find("anna").Has("i_1001"), 2);
    EXPECT_EQ(game->Find("anna").Notes("test")["spent"], 60);
    game->StartAfresh();
    EXPECT_EQ(game->Find("anna").Has("i_1001"), 0);
}

/// An answer may contain only some rows of a list, such as the event that the player looks at. The others, if they have changed, too, must
/// come with the next reply.
TEST_F(GameServer, TellsTheRowsThatAnAnswerLeavesOutWithTheNext)
{
    Enter("anna");
    EXPECT_EQ(game->Ask("anna", "Test.count", {}).reply.at("test_counts").at("id"), 1);
    const json::object next = game->Ask("anna", "Main.socket_hold_link", {}).reply;
    ASSERT_TRUE(next.contains("test_counts"));
    EXPECT_EQ(next.at("test_counts").at(1).at("id"), 2) << "a deed has changed the list once more";
    EXPECT_FALSE(game->Ask("anna", "Main.socket_hold_link", {}).reply.contains("test_counts"));
}

TEST_F(GameServer, ChangesSeveralPlayersTogetherOrNoneOfThem)
{
    const int64_t ben = Enter("ben").Uid();
    Enter("anna");
    const auto paid = game->Ask("anna", "Test.pay", { { "fid", ben }, { "coin", 30 } });
    ASSERT_EQ(paid.messages.size(), 1u);
    EXPECT_EQ(paid.messages[0].account, "ben");
    const auto refused = game->Ask("anna", "Test.pay", { { "fid", ben }, { "coin", 71 } });
    EXPECT_TRUE(refused.reply.contains("err1"));
    EXPECT_TRUE(refused.messages.empty());
    EXPECT_TRUE(game->Ask("anna", "Test.pay", { { "fid", 5 }, { "coin", 1 } }).reply.contains("err1")) << "there is no player 5";
    EXPECT_EQ(game->Ask("ben", "Main.socket_hold_link", {}).reply.at("user"), json::parse(R"({"coin":130})"))
        << "the next reply tells what others changed";

    Restart();
    Player& anna = game->Find("anna");
    EXPECT_EQ(anna.Has("coin"), 70);
    EXPECT_EQ(anna.Other(ben).Has("coin"), 130);
    EXPECT_EQ(anna.Shared("test")["paid"], 30);
}

TEST_F(GameServer, HasResidentsWhoAnswerByTheRulesOfAll)
{
    Player& anna = Enter("anna");
    const server::Players everybody = anna.Everybody();
    EXPECT_GE(everybody.size(), 31u);
    Player& wren = game->Named("Wren");
    EXPECT_EQ(wren.Uid(), 200'002);
    EXPECT_EQ(wren.Has("coin"), 100) << "residents get the same shares";
    EXPECT_FALSE(wren.Card().at("pets").as_array().empty());

    for (const int coin : { 20, 20, 500 }) // the second one is dropped as a duplicate, and the third will be refused
        game->Ask("anna", "Test.payLater", { { "fid", wren.Uid() }, { "coin", coin } });
    now += 29;
    EXPECT_TRUE(game->Pass().empty());
    Restart();
    now += 1;
    EXPECT_EQ(game->Pass().size(), 1u);
    EXPECT_TRUE(game->Pass().empty());
    EXPECT_EQ(game->Find("anna").Has("coin"), 120);
    EXPECT_EQ(game->Named("Wren").Has("coin"), 80);
}

TEST_F(GameServer, GivesAttemptsBackOnceADay)
{
    const int64_t ben = Enter("ben").Uid();
    Enter("anna");
    const auto ask = [this] { return game->Ask("anna", "Main.socket_hold_link", {}).reply; };
    EXPECT_FALSE(ask().contains("dayZero")) << "the login told it";
    now += 3 * 86'400;
    game->Pass();
    EXPECT_EQ(game->Find("anna").Other(ben).Has("coin"), 101) << "others see this day's values";
    const json::object reply = ask();
    EXPECT_EQ(reply.at("user").at("coin"), 101);
    EXPECT_EQ(reply.at("dayZero"), game->Find("anna").DayZero());
    Restart();
    ask(); // the first reply after a restart contains everything
    for (const int64_t change : { -86'400, 86'400 }) {
        now += change;
        EXPECT_FALSE(ask().contains("user")) << "only a later day is new, whatever the clock does";
    }
}

/// Days begin at midnight in the time zone of the host who began the world, also if it continues on a machine elsewhere.
TEST_F(GameServer, BeginsDaysAtMidnightWhereItWasBegun)
{
    for (const int64_t hours : { -11, -5, 0, 8, 12 }) {
        game->StartAfresh();
        game->Settle(hours * 3600);
        const int64_t dayZero = Enter("anna").DayZero();
        EXPECT_EQ((dayZero + hours * 3600) % 86'400, 0);
        EXPECT_EQ((now - dayZero) / 86'400, 0);
        Restart();
        game->Settle(3 * 3600); // on a machine in another time zone
        EXPECT_EQ(Enter("anna").DayZero(), dayZero);
        EXPECT_EQ(Ask("anna", "Main.test", { { "name", "anna" }, { "roleId", 1001 } }).at("timezone").as_string(), std::to_string(hours));
    }
}

/// The first request after midnight must not wait until the day of hundreds of players has begun.
TEST_F(GameServer, BeginsTheDaysOfHundredsOneAfterTheOther)
{
    constexpr int passersBy = 100;
    const auto count = [this] {
        int begun = 0;
        for (int i = 0; i < passersBy; ++i)
            begun += game->Find(fmt::format("visitor{}", i)).Has("coin") == 101;
        return begun;
    };
    for (int i = 0; i < passersBy; ++i)
        Enter(fmt::format("visitor{}", i));
    now += 86'400;
    EXPECT_EQ(game->Ask("visitor7", "Main.socket_hold_link", {}).reply.at("user").at("coin"), 101);
    EXPECT_LT(count(), passersBy);
    int late = 0;
    while (game->Find(fmt::format("visitor{}", late)).Has("coin") == 101)
        ++late;
    Player& named = game->Find(fmt::format("visitor{}", late));
    Enter("anna");
    game->Ask("anna", "Test.pay", { { "fid", named.Uid() }, { "coin", 10 } });
    EXPECT_EQ(named.Has("coin"), 111) << "the day begins before somebody else changes anything";
    named.Take("coin:10");
    for (int i = 0; i < 2 * passersBy; ++i)
        game->Pass();
    EXPECT_EQ(count(), passersBy);
}

TEST_F(GameServer, RaisesTheLevelAndSendsPrizesByMail)
{
    Player& anna = Enter("anna");
    const int64_t stamina = anna.Has("action");
    anna.Give("exp:600"); // 130 and 250 lead to level 3, and 390 to the next one
    EXPECT_EQ(anna.Has("lv"), 3);
    EXPECT_EQ(anna.Has("exp"), 220);
    EXPECT_EQ(anna.Has("action"), stamina + 4);
    anna.Give("exp:999999999999");
    EXPECT_EQ(anna.Has("lv"), 90);

    anna.Mail({ "A prize", "奖品" }, { "Well done.", "干得好" }, "coin:5");
    const json::value id = game->Ask("anna", "Mail.MyMails", {}).reply.at("list").as_array().back().at("id");
    const json::object mail { { "id", std::to_string(id.as_int64()) } };
    EXPECT_TRUE(game->Ask("anna", "Mail.Delete", mail).reply.contains("err1")) << "nobody has claimed the prize";
    game->Ask("anna", "Mail.ReadingMail", mail);
    anna.Mail({ "News", "新闻" }, {});
    EXPECT_EQ(game->Ask("anna", "Mail.GetPrize", mail).reply.at("addWards"), "coin:5");
    EXPECT_TRUE(game->Ask("anna", "Mail.GetPrize", mail).reply.contains("err1"));
    EXPECT_EQ(game->Ask("anna", "Mail.Delete", mail).reply.at("deleteMails").as_array().size(), 1u);
    EXPECT_EQ(anna.Has("coin"), 105);
}

/// Several requests of a client may be unanswered when the servers crash. It sends them all again, without a new login.
TEST_F(GameServer, AnswersAgainAfterACrashWithoutDoingAnythingTwice)
{
    const int32_t ben = Enter("ben").Uid();
    Enter("anna");
    const auto pay
        = [&](const char* signature) { return Ask("anna", "Test.pay", { { "fid", ben }, { "coin", 10 }, { "sig", signature } }); };
    const auto buy = [&] { return Ask("anna", "Test.buy", { { "id", 1001 }, { "sig", "t_2" } }); };
    pay("t_1");
    buy();
    Ask("ben", "Test.pay", { { "fid", game->Find("anna").Uid() }, { "coin", 5 } });
    Restart();
    EXPECT_EQ(Ask("anna", "Main.socket_hold_link").at("user").at("coin"), 35) << "an open client hears what others have changed";
    Restart();
    EXPECT_EQ(pay("t_1").at("user").at("coin"), 35);
    const json::object bought = buy();
    EXPECT_EQ(bought.at("addWards"), "i_1001:2") << "the screen shows what it waits for";
    EXPECT_EQ(bought.at("user").at("coin"), 35);
    pay("t_3");
    EXPECT_EQ(game->Find("anna").Has("coin"), 25);
}

/// Whoever left a match and found the next one within a second was sometimes sent away from it.
TEST_F(GameServer, AnswersEachOfTwoBattleServers)
{
    const int32_t ben = Enter("ben").Uid();
    Player& anna = Enter("anna");
    for (int64_t battle = 1; battle <= 2; ++battle) {
        game->AskFor(anna, "Test.pay", { { "fid", ben }, { "coin", 10 }, { "sig", "t_1" } });
        EXPECT_EQ(anna.Has("coin"), 100 - 10 * battle);
    }
}

/// A battle may end after midnight, when its players have long gone.
TEST_F(GameServer, CountsOnlyWhatAPlayersClientSendsAsAVisit)
{
    const int32_t ben = Enter("ben").Uid();
    Player& anna = Enter("anna");
    game->Leave(anna);
    now += 86'400;
    game->AskFor(anna, "Test.pay", { { "fid", ben }, { "coin", 10 } });
    EXPECT_EQ(anna.Has("coin"), 100 + 1 - 10) << "her day has begun, which brings a coin";
    EXPECT_FALSE(anna.CameToday());
    Ask("anna", "Main.socket_hold_link");
    EXPECT_TRUE(anna.CameToday());
}

TEST_F(GameServer, IsWholeAfterAKillAtAnyMoment)
{
    const int64_t ben = Enter("ben").Uid();
    Enter("anna").Give("coin:999900");
    int64_t paid = 0;
    for (int round = 0; round < 12; ++round) {
        game.reset();
        int pipe[2];
        ASSERT_EQ(::pipe(pipe), 0);
        const pid_t child = fork();
        if (child == 0) {
            for (Restart();; (void)!write(pipe[1], "", 1))
                game->Ask("anna", "Test.pay", { { "fid", ben }, { "coin", 1 } });
        }
        char first;
        ASSERT_EQ(read(pipe[0], &first, 1), 1);
        std::this_thread::sleep_for(std::chrono::microseconds(370 * round));
        kill(child, SIGKILL);
        close(pipe[0]);
        close(pipe[1]);
        waitpid(child, nullptr, 0);
        Restart();
        Player& anna = game->Find("anna");
        const json::value* sum = anna.Shared("test").if_contains("paid");
        EXPECT_GE(sum ? sum->as_int64() : 0, std::exchange(paid, sum ? sum->as_int64() : 0));
        EXPECT_EQ(anna.Has("coin"), 1'000'000 - paid);
        EXPECT_EQ(anna.Other(ben).Has("coin"), 100 + paid);
    }
    EXPECT_GE(paid, 12);
}

TEST_F(GameServer, RefusesMalformedRequestsAndChangesNothing)
{
    Player& known = Enter("known");
    auto answers = server::Known().answers;
    std::erase_if(answers, [](const auto& answer) { return answer.first.starts_with("Test."); });
    const std::vector<std::string> keys { "id", "ids", "iid", "num", "pid", "fid", "cid", "eid", "eids", "rid", "type", "refresh", "name",
        "rename", "isInit", "fight", "modifiedNum", "awards", "cdkey", "on_off", "weakID", "roleId" };
    const json::array values { nullptr, "", "x", "-1", "i_1000:-5", "i_1000:1,i_1000:99999", "gold:-7", "i_99999999999:1", -1, 0, 1, 1001,
        INT64_MAX, INT64_MIN, 0.5, true, json::array { 1 }, json::object() };
    spdlog::set_level(spdlog::level::off);
    Random dice;
    for (int round = 0; round < 4'000; ++round) {
        json::object params;
        for (const std::string& key : keys)
            if (dice.Below(3) != 0)
                params[key] = values[dice.Below(values.size())];
        const auto& request = std::next(answers.begin(), dice.Below(answers.size()))->first;
        const json::object before = known.All();
        const json::object reply = game->Ask("known", request, params).reply;
        const bool isRefused = reply.contains("err") || reply.contains("err1");
        ASSERT_TRUE(!isRefused || known.All() == before) << request << json::serialize(params);
        for (const char* head : { "gold", "spar", "action", "i_1000" })
            ASSERT_GE(known.Has(head), 0) << request << json::serialize(params);
    }
    spdlog::set_level(spdlog::level::info);
}

/// Values that a client sends must not damage the stored data, so that players can enter after the next start and rankings still work.
TEST_F(GameServer, OutlivesWhatAClientSends)
{
    json::value deep = 1;
    for (int i = 0; i < 31; ++i)
        deep = json::array { deep };
    Enter("anna");
    Enter("clara");
    const double endless = std::numeric_limits<double>::infinity();
    spdlog::set_level(spdlog::level::off);
    for (const json::value& number : json::array { endless, "abc", INT64_MAX, -1, 0.5, nullptr, deep, "\xC3" }) {
        game->Ask("anna", "Fight.UpdateFight", { { "fight", number } });
        game->Ask("anna", "Fight.UpdateLadderFight", { { "lf", number } });
        game->Ask("anna", "GuildMercenary.Departure", { { "pid", 1001 }, { "fight", number } });
        game->Ask("anna", "W.P", { { "d", number } });
        game->Ask("ben", "Main.test", { { "name", "Ben" }, { "roleId", number } });
    }
    for (const int role : { 424242, 1013 })
        game->Ask("ben", "Main.test", { { "name", "Ben" }, { "roleId", role } });
    game->Ask("anna", "W.P", { { "d", std::string(199, '1') + "\u00E9" } });
    spdlog::set_level(spdlog::level::info);
    EXPECT_FALSE(game->Find("ben").All().contains("user"));
    for (int day = 0; day < 2; ++day, now += 86'400) {
        Restart();
        for (const char* type : { "Fight", "Lv", "Pk" }) {
            const json::object reply = game->Ask("clara", "Ranking.getRanking", { { "type", type } }).reply;
            ASSERT_TRUE(reply.contains("ranking")) << json::serialize(reply);
            for (const json::value& row : reply.at("ranking").as_array())
                EXPECT_LE(row.at("fight").to_number<int64_t>(), INT32_MAX);
        }
        EXPECT_TRUE(game->Ask("clara", "Ladder.InitLadder", {}).reply.contains("user_ladder"));
    }
}

/// Repairs data in the form in which earlier versions have left it.
TEST_F(GameServer, MendsWhatWasDamaged)
{
    const int64_t anna = Enter("anna").Uid();
    Enter("clara");
    game.reset();
    std::string user;
    {
        server::Archive archive(folder);
        archive.ReadAll([&](const server::Archive::Entry& entry) {
            if (entry.owner == anna && entry.key == "user")
                user = entry.Text();
        });
        const auto damage = [&](const std::string& member, std::string_view text) {
            const size_t start = user.find(fmt::format("\"{}\":", member)) + member.size() + 3;
            user.replace(start, user.find_first_of(",}", start) - start, text);
        };
        damage("fight", "-Infinity");
        damage("name", "\"I\xC3 NaN\"");
        damage("roleId", "424242");
        damage("exp", std::string(40, '[') + std::string(40, ']'));
        archive.Write({ { anna, server::Archive::State, "user", user } });
    }
    sql::Database(folder / "players.db", sql::Database::Open::ToWrite).Run("PRAGMA user_version = 1");
    Restart();
    now += 86'400;
    EXPECT_TRUE(game->Ask("clara", "Ranking.getRanking", { { "type", "Fight" } }).reply.contains("ranking"));
    const json::object& mended = game->Find("anna").Record("user");
    EXPECT_EQ(mended.at("fight"), 0);
    EXPECT_EQ(mended.at("name"), "I NaN");
    EXPECT_EQ(mended.at("roleId"), 1001);
}

/// Faulty data keep the new day of one player from beginning, but not those of others.
TEST_F(GameServer, AFaultInOnesDataEndsNobodyElsesDay)
{
    Enter("anna").Rows("user_copy").emplace_back("abc");
    Enter("clara");
    now += 86'400;
    spdlog::set_level(spdlog::level::off);
    EXPECT_EQ(game->Ask("clara", "Main.socket_hold_link", {}).reply.at("user").at("coin"), 101);
    EXPECT_TRUE(game->Ask("anna", "Main.socket_hold_link", {}).reply.contains("err"));
    for (const char* type : { "Fight", "Pk" })
        EXPECT_TRUE(game->Ask("clara", "Ranking.getRanking", { { "type", type } }).reply.contains("ranking")) << type;
    EXPECT_TRUE(game->Ask("clara", "Ladder.InitLadder", {}).reply.contains("user_ladder"));
    spdlog::set_level(spdlog::level::info);
}

/// An answer may hold a reference to notes while it takes money, which adds keys of other features.
TEST(Ledger, KeepsReferencesWhileAnAnswerAddsKeys)
{
    server::Ledger::Common common;
    server::Ledger ledger(common);
    const json::object* held = &ledger.Object("held");
    for (int key = 0; key < 1'000; ++key)
        ledger.Object(std::to_string(key));
    EXPECT_EQ(held, &ledger.Object("held"));
}

TEST(Registry, RunsCallbacksBehindThoseThatTheyName)
{
    using Steps = std::map<std::string, server::Registry::Step>;
    std::string names;
    for (const auto& [name, run] : server::InOrder(Steps { { "a", { {}, { "c" } } }, { "b", {} }, { "c", {} }, { "d", {} } }))
        names += name;
    EXPECT_EQ(names, "bcad");
    EXPECT_THROW(server::InOrder(Steps { { "a", { {}, { "b" } } }, { "b", { {}, { "a" } } } }), std::logic_error);
    for (const Steps& steps : { server::Known().shares, server::Known().resets })
        for (const auto& [name, step] : steps)
            for (const std::string& earlier : step.after)
                EXPECT_TRUE(steps.contains(earlier)) << name << " names " << earlier;
}

TEST_F(GameServer, AFaultInOnesDataKeepsNobodyElseFromAnAnswer)
{
    Enter("anna");
    Player& ben = Enter("ben");
    ben.Notes("worldboss")["log"] = json::array { json::object() };
    const json::object reply = Ask("anna", "Chat.privateChat", { { "fid", ben.Uid() }, { "msg", "Hello!" } });
    EXPECT_TRUE(reply.contains("time")) << json::serialize(reply);
}

/// The data of hundreds of players must not fill the memory of the host's computer.
TEST_F(GameServer, KeepsInMemoryOnlyWhatWasAskedForLately)
{
    constexpr size_t accounts = 10, most = 300'000;
    game->mostAwake = most;
    json::array bag;
    for (int piece = 0; piece < 2'000; ++piece)
        bag.push_back({ { "id", piece }, { "name", fmt::format("the piece {}", piece) } });
    const auto name = [](size_t i) { return fmt::format("visitor{}", i); };
    for (size_t i = 0; i < accounts; ++i) {
        Enter(name(i)).Rows("user_bag") = bag;
        game->Find(name(i)).Notes("bag")["all"] = bag;
    }
    const auto expectAll = [&] {
        for (size_t i = 0; i < accounts; ++i) {
            EXPECT_EQ(game->Find(name(i)).All().at("user_bag"), json::value(bag)) << i;
            EXPECT_EQ(game->Find(name(i)).Notes("bag").at("all"), json::value(bag)) << i;
            Ask(name(i), "Main.socket_hold_link");
            EXPECT_LT(game->Awake(), most + 200'000) << i;
        }
    };
    expectAll();
    Restart();
    EXPECT_EQ(game->Awake(), 0u);
    game->mostAwake = most;
    now += 86'400;
    expectAll();

    const int64_t uid = game->Find(name(3)).Uid();
    game.reset();
    sql::Database(folder / "players.db", sql::Database::Open::ToWrite)
        .Run("UPDATE kept SET value = X'1F8BFFFF0000' WHERE owner = ? AND key = 'user_bag'", { uid });
    Restart();
    spdlog::set_level(spdlog::level::off);
    EXPECT_TRUE(Ask(name(3), "Main.test").contains("err")) << "nothing is saved in place of what can't be read";
    spdlog::set_level(spdlog::level::info);
    EXPECT_TRUE(Ask(name(4), "Main.test").contains("user_bag"));
}

/// Returns how many values the world's file has of a player.
size_t ValuesOf(server::Game& game, int64_t uid)
{
    size_t values = 0;
    game.Keeper()->ReadAll(uid, [&values](const server::Archive::Entry&) { ++values; });
    return values;
}

/// The player of somebody who only tried a name is removed at the next start. Everybody else stays.
TEST_F(GameServer, LetsPassersByGo)
{
    const int64_t anna = Enter("anna").Uid();
    Ask("passer-by", "Main.test");
    const int64_t passerBy = game->UidOf("passer-by");
    Enter("ben@2");
    game->Find("ben").Notes("world")["lastzone"] = "2"; // the first server stores this, where he has no role
    const size_t all = game->Find("anna").Names().size();
    game->Find("anna").Record("user").erase("roleId"); // as after the host could rescue only a part of a damaged file
    Restart();
    EXPECT_FALSE(game->Knows("passer-by"));
    EXPECT_EQ(ValuesOf(*game, passerBy), 0u) << "of the file, too";
    EXPECT_EQ(Ask("passer-by", "Main.test").at("newuser"), 1);
    EXPECT_EQ(game->UidOf("anna"), anna);
    EXPECT_EQ(game->Find("ben").Notes("world")["lastzone"], "2");
    Enter("anna");
    EXPECT_EQ(game->Find("anna").Names().size(), all);
}

/// Many log in a few times before they choose a role, and the servers start anew in between. New players get other ids then.
TEST_F(GameServer, KeepsThePlayersOfThoseWhoChooseARoleLater)
{
    std::map<std::string, int64_t> players;
    for (uint32_t day = 1; day <= 5; ++day, now += 86'400) {
        for (uint32_t i = 0; i < 30; ++i) {
            const std::string account = fmt::format("guest{}", i), second = account + "@2";
            const bool isOnSecond = i % 3 == 0; // on the second server; the player on the first one notes that
            Ask(account, "Main.test");
            game->Find(account).Notes("world")["lastzone"] = isOnSecond && day > i % 5 ? "2" : "1";
            if (day == 1 + i % 5) // the others have logged in before
                players[account] = Enter(isOnSecond ? second : account).Uid();
        }
        Restart();
        for (const auto& [account, uid] : players) {
            const bool isOnSecond = game->UidOf(account + "@2") == uid;
            EXPECT_TRUE(isOnSecond || game->UidOf(account) == uid) << account << " on day " << day;
            EXPECT_EQ(game->Find(account).Notes("world")["lastzone"], isOnSecond ? "2" : "1") << account << " on day " << day;
        }
    }
}

/// After a full disk, an account can have a second player while the first one is still in the file.
TEST_F(GameServer, GivesAnAccountThePlayerWhoHasGotFurthest)
{
    struct Past {
        int64_t lv, visited; // level 0: without a role
    };
    const struct {
        const char* name;
        Past owner, other;
    } cases[] { { "played", { 1, 0 }, { 0, 0 } }, { "levels", { 30, 1 }, { 2, 2 } }, { "visits", { 2, 2 }, { 2, 1 } } };
    for (const auto& [name, owner, other] : cases)
        for (const bool isFirst : { true, false }) { // whose id is lower
            const std::string account = fmt::format("{} {}", name, isFirst);
            std::array<int64_t, 2> uids { game->Find(account).Uid(), game->Find(account + " again").Uid() };
            if ((uids[0] < uids[1]) != isFirst)
                std::swap(uids[0], uids[1]);
            const auto live = [&](const std::string& each) {
                Player& player = game->Find(each);
                const Past& past = player.Uid() == uids[0] ? owner : other;
                if (past.lv > 0) {
                    Enter(each).Record("user")["lv"] = past.lv;
                    player.Notes("server")["visited"] = past.visited;
                }
                player.Notes("server")["account"] = account;
            };
            live(account);
            live(account + " again");
            game.reset();
            Restart();
            EXPECT_EQ(game->UidOf(account), uids[0]) << account;
            if (other.lv > 0) // friends still see this player, who never gets the account back
                game->Other(uids[1]).Record("user")["lv"] = 90;
            Restart();
            EXPECT_EQ(game->UidOf(account), uids[0]) << account;
            EXPECT_EQ(game->Find(account).Has("lv"), owner.lv) << account;
        }
}

TEST_F(GameServer, NamesADamagedFileAndLeavesItForWhoeverMendsIt)
{
    game.reset();
    const std::filesystem::path file = folder / "players.db";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::ofstream(file) << "half a player";
    try {
        Restart();
        FAIL() << "took half a player";
    } catch (const std::runtime_error& error) {
        EXPECT_EQ(std::string(error.what()).find(file.string()), 0u) << error.what();
    }
    EXPECT_EQ(std::filesystem::file_size(file), 13u);
    std::filesystem::remove_all(folder);
}

TEST_F(GameServer, TakesThePlayersFromTheDaysCopyWhenTheirFileIsLost)
{
    const std::filesystem::path file = folder / "players.db";
    Enter("anna");
    game->KeepCopy();
    Enter("clara"); // later on the same day
    game->KeepCopy();
    game.reset();
    std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
    try {
        Restart();
        FAIL() << "took half a file";
    } catch (const std::runtime_error& error) {
        EXPECT_NE(std::string(error.what()).find("Move this file away"), std::string::npos) << error.what();
    }
    std::filesystem::remove(file);
    std::ofstream(file.string() + "-wal") << "the journal of the lost file";
    Restart();
    EXPECT_TRUE(game->Knows("anna") && game->Find("anna").All().contains("user"));
    EXPECT_FALSE(game->Knows("clara"));
    now += 86'400;
    Enter("clara");
    {
        const FullDisk full;
        game->KeepCopy();
    }
    now += 3'600;
    game->KeepCopy();
    game.reset();
    std::filesystem::remove(file);
    Restart();
    EXPECT_TRUE(game->Knows("clara")) << "as soon as there is room on the disk again";

    const std::string isIn = "SELECT key FROM kept WHERE owner = ?";
    for (const char* account : { "dora", "emma" }) {
        now += 86'400;
        const int64_t uid = Enter(account).Uid();
        const auto isCopied = [&] { return !sql::Database(folder / "copy.db").Ask(isIn, { uid }).rows.empty(); };
        EXPECT_TRUE(Await(isCopied, [this] { game->KeepCopy(); })) << "each day, however long the servers run";
    }
}

/// The host may have rescued only the readable part of a damaged file.
TEST_F(GameServer, GoesOnWithoutTheNameOfAPlayersAccount)
{
    Enter("anna");
    const int64_t ben = Enter("ben").Uid();
    game.reset();
    {
        sql::Database file(folder / "players.db", sql::Database::Open::ToWrite);
        file.Run("DELETE FROM kept WHERE key = 'server' AND owner <> 0");
        file.Run("DELETE FROM kept WHERE key = 'user' AND owner = ?", { ben });
    }
    Restart();
    EXPECT_GT(ValuesOf(*game, ben), 0u) << "the host may still find the rest";
    EXPECT_TRUE(Ask("clara", "Main.test", { { "name", "Clara" }, { "roleId", 1001 } }).contains("user"));
    now += 86'400;
    EXPECT_TRUE(Ask("clara", "Ranking.getRanking", { { "type", "Fight" } }).contains("ranking"));
}

TEST_F(GameServer, RefusesWhatAFullDiskCannotKeepAndGoesOnWhenThereIsRoom)
{
    Enter("anna");
    const json::object refusal = [this] {
        const FullDisk full;
        return Ask("anna", "Test.buy", { { "id", 1001 } });
    }();
    EXPECT_TRUE(refusal.contains("err") && refusal.at("err").as_string().find("disk") != json::string::npos) << json::serialize(refusal);
    EXPECT_EQ(game->Find("anna").Has("coin"), 100);
    EXPECT_TRUE(Ask("anna", "Test.buy", { { "id", 1001 } }).contains("addWards"));
}

TEST_F(GameServer, KeepsWhoeverCameFirstToAFullDiskAndAgainLater)
{
    try {
        const FullDisk full;
        Enter("anna");
    } catch (const std::exception&) { // there was no room for her
    }
    Enter("anna");
    Restart();
    EXPECT_TRUE(game->Knows("anna"));
}

/// Earlier versions kept all guilds in one object. An almost full disk has no room for writing them separately.
TEST_F(GameServer, TakesOverGuildsOnlyWhenTheyCanBeSaved)
{
    Enter("anna");
    game.reset();
    int64_t id = 0;
    std::string note;
    for (Random chance(1); note.size() < 100'000;) // random, so that it can't be compressed
        note += char('a' + chance.Below(26));
    {
        server::Archive archive(folder);
        json::object together;
        std::vector<server::Archive::Entry> changes;
        archive.ReadAll([&](const server::Archive::Entry& entry) {
            constexpr std::string_view head = "guild/";
            if (!entry.key.starts_with(head))
                return;
            json::value guild = json::parse(entry.Text());
            guild.at("record").as_object()["note"] = note;
            together[entry.key.substr(head.size())] = std::move(guild);
            changes.push_back({ 0, server::Archive::Shared, entry.key, "{}" });
            id = std::stoll(entry.key.substr(head.size()));
        });
        changes.push_back({ 0, server::Archive::Shared, "guild", json::serialize(together) });
        archive.Write(changes);
    }
    ASSERT_GT(id, 0);
    spdlog::set_level(spdlog::level::off);
    {
        const FullDisk full(40'000); // enough to open the file
        EXPECT_THROW(Restart(), server::Refusal);
    }
    Restart();
    spdlog::set_level(spdlog::level::info);
    Ask("anna", "Main.socket_hold_link");
    EXPECT_EQ(game->Find("anna").Shared("guild", id).at("record").at("note"), json::value(note));
}

TEST_F(GameServer, LeavesAWorldOfALaterVersionAlone)
{
    game.reset();
    sql::Database(folder / "players.db", sql::Database::Open::ToWrite)
        .Run(fmt::format("PRAGMA user_version = {}", server::Archive::format + 1));
    EXPECT_THROW(Restart(), server::OfLaterVersion);
}

/// A client knows the names and ids of its own accounts, and must not know from them what it will draw.
TEST_F(GameServer, RepeatsTheLuckOfPlayersOnlyInTests)
{
    using Luck = server::Game::Luck;
    const auto draws = [this](Luck luck, const std::string& who) {
        server::Game alike([this] { return now; }, {}, 7, luck);
        Player& player = who == "Wren" ? alike.Named(who) : alike.Find(who);
        std::string drawn;
        for (int i = 0; i < 8; ++i)
            drawn += fmt::format("{} ", player.Chance().Below(100));
        return drawn;
    };
    for (const char* who : { "anna", "Wren" }) {
        EXPECT_EQ(draws(Luck::Repeated, who), draws(Luck::Repeated, who));
        EXPECT_NE(draws(Luck::Unknown, who), draws(Luck::Unknown, who));
    }

    server::Game real([this] { return now; }, {}, 7, Luck::Unknown);
    Player& cheat = real.Find("cheat");
    real.Ask(cheat, "Main.test", { { "name", "Cheat" }, { "roleId", 1001 } });
    Random workedOut = cheat.Chance(); // which takes some hundred numbers, such as those that arena fights tell a client
    real.Ask(cheat, "RewardOrder.init", {});
    EXPECT_NE(cheat.Chance().Between(0, INT32_MAX - 1), workedOut.Between(0, INT32_MAX - 1));
}

TEST_F(GameServer, KeepsLettersForWhoeverIsAway)
{
    constexpr int64_t day = 86'400;
    server::Player& anna = Enter("Anna");
    Enter("Bert");
    const auto hasGift = [&] {
        return std::ranges::any_of(Ask("Anna", "Mail.MyMails").at("list").as_array(), [&](const json::value& mail) {
            return mail.at("title") == json::value("A gift") && mail.at("expirationTime").as_int64() > now;
        });
    };
    EXPECT_FALSE(hasGift());
    anna.Mail({ "On the last day", "最后一天" }, {}, "gold:5");
    const json::value opened = anna.Mails().front().at("id"), unopened = anna.Mails().back().at("id");
    Ask("Anna", "Mail.ReadingMail", { { "id", opened } });
    now += 2 * day;
    anna.Mail({ "A gift", "礼物" }, {}, "gold:7");
    for (int32_t i = 0; i < 60; ++i) { // others play on, and more letters come
        now += day;
        Ask("Bert", "Mail.MyMails");
        anna.Mail({ "News", "新闻" }, {});
    }
    for (int32_t i = 0; i < 3; ++i)
        anna.Mail({ "Prizes", "奖品" }, { "You have won.", "你赢了" }, "gold:7");
    EXPECT_EQ(anna.Mails().back().at("prizes"), "gold:21") << "in one letter, however long the absence was";
    EXPECT_EQ(anna.Mails().back().at("content"), "You have won. (×3)");
    EXPECT_TRUE(hasGift());
    EXPECT_FALSE(IsRefused("Anna", "Mail.GetPrize", { { "id", unopened } })) << "the player may have left before it came";
    EXPECT_TRUE(IsRefused("Anna", "Mail.GetPrize", { { "id", opened } })) << "otherwise, nothing would ever leave the mailbox";
    now += 29 * day;
    EXPECT_TRUE(hasGift());
    now += 2 * day;
    EXPECT_FALSE(hasGift()) << "it has been there to be claimed for a month";
}

TEST_F(GameServer, GivesAnAccountAnotherNumberInEachWorld)
{
    const auto uid = [this](uint32_t salt) { return server::Game([this] { return now; }, {}, salt).Find("10002").Uid(); };
    EXPECT_NE(uid(1), uid(2)) << "devices remember by it what a player has seen";
}

#include "servers/tests/rawline.h"

#include "net/codec/frames.h"
#include "platform/machinetime.h"
#include "platform/turns.h"
#include "servers/link.h"

#include <gtest/gtest.h>

#include <ctime>
#include <thread>

// Whose request is answered next while cheats with many accounts ask without end.

namespace asio = boost::asio;

/// For so long the thread works, however busy the machine is.
static void KeepBusy(int milliseconds)
{
    for (const std::clock_t begun = std::clock(); std::clock() - begun < milliseconds * CLOCKS_PER_SEC / 1000;) { }
}

/// Somebody may have made them over weeks. While all of them ask without end, whoever asks now and then doesn't wait for each.
TEST(Turns, GoToWhoeverHasCausedLittle)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    int done = 0;
    const std::function<void(const std::string&)> ask = [&](const std::string& who) {
        turns.Add(
            who,
            [&, who] {
                KeepBusy(1);
                ++done;
                ask(who);
            },
            [] { return false; });
    };
    constexpr int accounts = 60;
    for (int i = 0; i < accounts; ++i)
        ask(fmt::format("cheat{}", i));
    for (int i = 0; i < 3; ++i) {
        for (int turn = 0; turn < 3 * accounts; ++turn)
            context.run_one();
        bool isAnswered = false;
        turns.Add("anna", [&] { isAnswered = true; }, [] { return false; });
        const int before = done;
        while (!isAnswered)
            context.run_one();
        EXPECT_LT(done - before, 5);
    }
}

/// The host may have stopped the program, or its memory may have to come from the disk. Whoever had a turn just then would wait for as long
/// again.
TEST(Turns, CostNothingWhileTheMachineStandsStill)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    const auto standStill = [] { std::this_thread::sleep_for(std::chrono::milliseconds(500)); };
    turns.Add("anna", standStill, [] { return false; });
    context.run();
    constexpr double all = 4;
    EXPECT_LT(turns.budget.Wait("anna", Budget::Work, MachineTime(), all), 0.5);
}

/// Nobody can tell newcomers from somebody who asks thousands of times. So they are answered only if all are who want little.
TEST(Turns, GoToThousandsOfStrangersWhoWantLittle)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    constexpr int many = 5000;
    int done = 0;
    for (int i = 0; i < many; ++i)
        turns.Add(Budget::webStrangers, [&] { ++done; }, [] { return false; });
    context.poll();
    EXPECT_EQ(done, many);
}

/// Anna has played for a while, and the others have just come. Each of these asks for something that takes long.
TEST(Turns, GoToShortRequestsBeforeHundredsOfLongOnes)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    int done = 0;
    const auto ask = [&](const std::string& who, int milliseconds, std::string_view kind) {
        const auto work = [&done, milliseconds] {
            KeepBusy(milliseconds);
            ++done;
        };
        turns.Add(who, work, [] { return false; }, kind);
    };
    constexpr int played = 20, accounts = 100, longOnes = 10;
    const auto busy = asio::make_work_guard(context);
    for (int i = 0; i < played; ++i)
        ask("anna", 1, "short");
    while (done < played)
        context.run_one();
    for (int i = 0; i < accounts; ++i)
        ask(fmt::format("cheat{}", i), 10, "long");
    while (done < played + longOnes)
        context.run_one();
    bool isAnswered = false;
    turns.Add("anna", [&] { isAnswered = true; }, [] { return false; }, "short");
    while (!isAnswered)
        context.run_one();
    EXPECT_LT(done - played - longOnes, accounts / 2);
}

/// Nobody who waits has caused anything yet, and each needs long.
TEST(Turns, AreNotForEachOfSomebodysAccounts)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    turns.groupOf = [](std::string_view who) { return who == "anna" ? "early" : "late"; };
    int done = 0;
    const auto ask = [&](const std::string& who, bool& isAnswered) {
        turns.Add(who, [&] { KeepBusy(2), isAnswered = true, ++done; }, [] { return false; });
    };
    bool isAnna = false, isStranger = false, isCheat = false;
    for (int i = 0; i < 600; ++i)
        ask(std::to_string(i), isCheat);
    ask("anna", isAnna);
    ask(std::string(Budget::webStrangers), isStranger);
    while (!isAnna || !isStranger)
        context.run_one();
    EXPECT_LT(done, 30);
}

/// Anna finds a friend while something of hers waits.
TEST(Turns, AreNeitherLostNorDoubledByAnotherGroup)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    std::string group = "late", done;
    turns.groupOf = [&group](std::string_view) { return group; };
    const auto ask = [&](char what) { turns.Add("anna", [&done, what] { done += what; }, [] { return false; }); };
    for (const char* next : { "early", "late", "early" }) {
        ask('a');
        ask('b');
        group = next;
        ask('c');
        context.restart();
        context.run();
        std::ranges::sort(done);
        EXPECT_EQ(std::exchange(done, {}), "abc");
    }
}

/// Four accounts with full bags get more than the host's line can carry. Anna has played all the time.
TEST(Turns, LongAnswersHoldUpNobodyElse)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    const std::function<void(const std::string&, size_t)> ask = [&](const std::string& who, size_t bytes) {
        turns.Add(
            who,
            [&, who, bytes] {
                turns.Sends(bytes);
                ask(who, bytes);
            },
            [] { return false; }, "long");
    };
    const auto busy = asio::make_work_guard(context);
    const auto isAnswered = [&](const std::string& who, std::string_view kind = "short") {
        bool isDone = false;
        turns.Add(who, [&] { turns.Sends(20'000), isDone = true; }, [] { return false; }, kind);
        context.poll();
        return isDone;
    };
    EXPECT_TRUE(isAnswered("anna"));
    for (int i = 0; i < 4; ++i)
        ask(fmt::format("cheat{}", i), 600'000);
    context.poll(); // until these have to wait
    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(isAnswered(i % 2 ? "anna" : "ben")) << i;
    EXPECT_TRUE(isAnswered("anna", "long")) << "what is long for the others isn't for her";
}

/// Whoever connects anew is told again what may have been lost, also by a keep-alive. That of others stays short.
TEST(Turns, OfKeepAlivesDontWaitForWhatOthersAreToldAgain)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    const auto context = std::make_shared<asio::io_context>();
    const auto busy = asio::make_work_guard(*context);
    Turns turns(*context);
    turns.Limit();
    int answered = 0;
    const auto who = [](const WireRequest& request) { return std::string(request.parameters.at("who").as_string()); };
    server::Link link(context, turns, who, [&](server::Link::Visitor& visitor, const WireRequest& request) {
        visitor.account = who(request);
        answered += visitor.account == "anna";
        return visitor.account == "anna" ? json::object() : json::object { { "all", std::string(2'000'000, '.') } };
    });
    const auto keepAlive = [&](RawLine& line, const std::string& account) {
        line.Send(WriteFrame(WireRequest { "Main.socket_hold_link", { { "who", account }, { "sig", "1" } } }.Write()));
        Arrive();
        context->poll();
    };
    RawLine anna(link.Port());
    keepAlive(anna, "anna");
    std::vector<std::unique_ptr<RawLine>> cheats;
    for (int i = 0; i < 12; ++i)
        keepAlive(*cheats.emplace_back(std::make_unique<RawLine>(link.Port())), fmt::format("cheat{}", i));
    keepAlive(anna, "anna");
    EXPECT_EQ(answered, 2);
}

/// Steps in a crowded town and lines for the whole world take long, as many hear of them. Whoever runs there and talks opens a window at
/// once all the same.
TEST(Turns, OfWhatManyHearHoldUpNothingElse)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    const auto context = std::make_shared<asio::io_context>();
    const auto busy = asio::make_work_guard(*context); // also before anything has arrived
    Turns turns(*context);
    turns.Limit();
    std::vector<std::string> asked;
    server::Link link(
        context, turns, [](const WireRequest& request) { return request.parameters.contains("sig") ? "anna" : ""; },
        [&asked](server::Link::Visitor& visitor, const WireRequest& request) {
            visitor.account = "anna";
            const json::value* place = request.parameters.if_contains("d");
            asked.push_back(place ? request.name + " " + std::string(place->as_string()) : request.name);
            return json::object();
        });
    RawLine anna(link.Port());
    const auto hears = [&](const std::string& bytes) {
        anna.Send(bytes);
        Arrive();
        context->poll();
        return std::exchange(asked, {});
    };
    const auto ask = [](const char* name) { return WriteFrame(WireRequest { name, { { "sig", name } } }.Write()); };
    const auto tell
        = [](const char* name, const char* place = "") { return WriteFrame(WireRequest { name, { { "d", place } } }.WritePlain()); };
    using Names = std::vector<std::string>;
    EXPECT_EQ(hears(ask("login")), Names { "login" });
    const auto charge = [&turns](double seconds) { turns.budget.Charge("anna@apart", Budget::Work, MachineTime(), seconds); };
    constexpr double aWhile = 1000;
    charge(aWhile);
    EXPECT_EQ(hears(tell("W.B", "1") + tell("W.B", "2") + ask("Chat.worldChat") + ask("Mail.MyMails") + tell("W.B", "3")),
        Names { "Mail.MyMails" });
    charge(-aWhile);
    EXPECT_EQ(hears(ask("Mail.MyMails")), (Names { "Mail.MyMails", "W.B 3", "Chat.worldChat" })) << "only the latest place counts";
    charge(aWhile);
    EXPECT_EQ(hears(tell("W.B", "4") + tell("W.L") + tell("W.B", "5")), (Names { "W.L ", "W.B 5" })) << "back from somewhere else";
}

#include "servers/tests/rawline.h"

#include "net/codec/frames.h"
#include "platform/turns.h"
#include "servers/link.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <ctime>

// The order in which requests are answered while cheaters with many accounts send requests without end.

namespace asio = boost::asio;

/// Keeps the thread working for this much processor time, however busy the machine is.
static void KeepBusy(int milliseconds)
{
    for (const std::clock_t begun = std::clock(); std::clock() - begun < milliseconds * CLOCKS_PER_SEC / 1000;) { }
}

/// Each of these accounts sends its next request as soon as one is answered.
TEST(Turns, GoToAFriendBesideNinetyNineAccountsThatAskWithoutEnd)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    constexpr int accounts = 99;
    int done = 0;
    const std::function<void(const std::string&)> ask = [&](const std::string& who) {
        turns.Add(who, [&, who] {
            KeepBusy(1);
            ++done;
            ask(who);
            return true;
        });
    };
    for (int i = 0; i < accounts; ++i)
        for (int k = 0; k < 8; ++k)
            ask(fmt::format("cheat{}", i));
    for (const char* friends : { "anna", "ben", "zoe" }) {
        for (int turn = 0; turn < 3 * accounts / 2; ++turn)
            context.run_one();
        bool isAnswered = false;
        for (int gone = 0; gone < 3; ++gone)
            turns.Add(friends, [] { return false; });
        turns.Add(friends, [&] { return isAnswered = true; });
        const int before = done;
        while (!isAnswered)
            context.run_one();
        EXPECT_LE(done - before, accounts) << "a tenth of a second at most";
    }
}

/// Four accounts with full bags request more data than the host's connection can send. Anna has been playing all the time.
TEST(Turns, LongAnswersHoldUpNobodyElse)
{
    asio::io_context context;
    Turns turns(context);
    turns.Limit();
    const std::function<void(const std::string&)> ask = [&](const std::string& who) {
        turns.Add(who, [&, who] {
            turns.Sends(600'000);
            ask(who);
            return true;
        });
    };
    const auto busy = asio::make_work_guard(context);
    const auto isAnswered = [&](const std::string& who) {
        bool isDone = false;
        turns.Add(who, [&] {
            turns.Sends(20'000);
            return isDone = true;
        });
        context.poll();
        return isDone;
    };
    EXPECT_TRUE(isAnswered("anna"));
    for (int i = 0; i < 4; ++i)
        ask(fmt::format("cheat{}", i));
    context.poll(); // until the four have to wait
    for (int i = 0; i < 20; ++i)
        EXPECT_TRUE(isAnswered(i % 2 ? "anna" : "ben")) << i;
}

/// A client sends a step in each physics step, and in a crowded town each goes to many others. So only the latest one counts.
TEST(Turns, AreForTheLatestStepOnly)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    const auto context = std::make_shared<asio::io_context>();
    const auto busy = asio::make_work_guard(*context); // keeps the context running before anything has arrived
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
    EXPECT_EQ(hears(tell("W.B", "1") + tell("W.B", "2") + ask("Mail.MyMails") + tell("W.B", "3")), (Names { "W.B 3", "Mail.MyMails" }));
    EXPECT_EQ(hears(tell("W.B", "4") + tell("W.L") + tell("W.B", "5")), (Names { "W.L ", "W.B 5" })) << "back from somewhere else";
}

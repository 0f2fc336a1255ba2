#include "platform/digest/digest.h"
#include "platform/quic/pass.h"
#include "platform/tests/lossynet.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>

namespace {

using quic::Millisecond;

class Quic : public testing::Test {
protected:
    Quic()
    {
        net.server.accepted = [this](const auto& connection) { accepted.push_back(connection); };
    }
    quic::Connection& Connect()
    {
        quic::Connection& client = net.Connect();
        client.Send("hello");
        net.Pass(500 * Millisecond);
        return client;
    }
    static std::string All(quic::Connection& connection)
    {
        std::string all;
        for (const std::string& message : connection.TakeReceived())
            all += message + " ";
        return all;
    }

    LossyNet net;
    std::vector<std::shared_ptr<quic::Connection>> accepted;
};

}

TEST_F(Quic, AnswersAfterTwoRoundTrips)
{
    quic::Connection& client = net.Connect();
    client.Send("hello");
    quic::Time answered = 0;
    net.Pass(500 * Millisecond, [&] {
        if (!accepted.empty() && All(*accepted[0]) == "hello ")
            accepted[0]->Send("welcome");
        if (answered == 0 && All(client) == "welcome ")
            answered = net.now - quic::Second;
    });
    EXPECT_EQ(answered, 160 * Millisecond);
}

TEST_F(Quic, KeepsOrderUnderLoss)
{
    net.loss = 0.2;
    quic::Connection& client = Connect();
    net.Pass(3 * quic::Second);
    ASSERT_EQ(accepted.size(), 1u);
    std::string sent = "hello ", got = All(*accepted[0]);
    for (int i = 0; i < 200; ++i) {
        const std::string message(i % 7 == 0 ? 3000 : 5, static_cast<char>('a' + i % 26));
        client.Send(message);
        sent += message + " ";
        net.Pass(33 * Millisecond);
        got += All(*accepted[0]);
    }
    net.Pass(5 * quic::Second);
    EXPECT_TRUE(got + All(*accepted[0]) == sent);
    EXPECT_EQ(client.Unsent(), 0u) << client.WhyOver() << accepted[0]->WhyOver();
}

TEST_F(Quic, OnlyTheLatestStateLeaves)
{
    quic::Connection& client = Connect();
    All(*accepted.at(0));
    client.SendLatest(1, "old");
    client.SendLatest(2, "other");
    client.SendLatest(1, "new");
    net.Pass(100 * Millisecond);
    EXPECT_EQ(All(*accepted[0]), "new other ");
    for (int i = 0; i < 5; ++i)
        client.SendLatest(i, std::string(quic::Connection::LongestLatest, 'x')); // each of these fills a packet
    client.SendLatest(9, std::string(3000, 'y')); // too long for a datagram, so it is sent in order
    net.Pass(300 * Millisecond);
    EXPECT_EQ(accepted[0]->TakeReceived().size(), 6u);
}

TEST_F(Quic, TalksToTheRightServerOnly)
{
    const quic::Identity other;
    quic::Connection& client = net.Connect(other.Digest());
    client.Send("secret");
    net.Pass(quic::Second);
    EXPECT_TRUE(client.IsOver());
    EXPECT_TRUE(accepted.empty());
}

/// A router may give a connection a new port without telling the client. When a phone changes its network, it knows.
TEST_F(Quic, SurvivesNewAddresses)
{
    quic::Connection& client = Connect();
    All(*accepted.at(0));
    for (const bool knows : { false, true, true, false }) {
        for (int i = 0; i < 20; ++i) {
            if (i == 10)
                net.Move(client, knows);
            client.Send(std::to_string(i % 10));
            net.Pass(33 * Millisecond);
        }
        net.Pass(100 * Millisecond);
        EXPECT_EQ(All(*accepted[0]), "0 1 2 3 4 5 6 7 8 9 0 1 2 3 4 5 6 7 8 9 ") << client.WhyOver();
        accepted[0]->Send("there");
        net.Pass(200 * Millisecond);
        EXPECT_EQ(All(client), "there ") << client.WhyOver();
        net.Pass(2 * quic::Second); // ngtcp2 accepts the next change only after a while
    }
}

/// ngtcp2 supports only a few changes in a row, and ended the program after more of them.
TEST_F(Quic, SurvivesAddressesThatChangeAllTheTime)
{
    net.loss = 0.1;
    quic::Connection& client = Connect();
    for (int i = 0; i < 100; ++i) {
        net.Move(client, i % 3 == 0);
        client.Send("again");
        net.Pass(100 * Millisecond);
    }
    net.Pass(2 * quic::Second);
    ASSERT_EQ(accepted.size(), 1u);
    EXPECT_EQ(accepted[0]->TakeReceived().size(), 101u) << client.WhyOver();
}

/// By itself, ngtcp2 would need about as long as the outage has lasted to send again.
TEST_F(Quic, IsBackSoonAfterAnOutage)
{
    quic::Connection& client = Connect();
    for (int frame = 0; frame < 150; ++frame) {
        net.loss = frame >= 30 && frame < 100 ? 1 : 0;
        if (frame == 60 || frame == 90)
            net.Move(client, true); // the client changes its socket after each silent second
        for (quic::Connection* each : { &client, accepted.at(0).get() }) {
            each->SendLatest(1, std::string(300, 's'));
            if (frame < 140 && frame % 6 == 0)
                each->Send(std::string(200, 'o'));
        }
        net.Pass(33 * Millisecond);
    }
    EXPECT_EQ(client.Unsent(), 0u);
    EXPECT_EQ(accepted[0]->Unsent(), 0u);
}

/// Both sides continue to send, and fill their congestion windows with lost packets. The client opens new sockets meanwhile.
TEST_F(Quic, EverythingArrivesSoonAfterASilence)
{
    constexpr auto step = 33 * Millisecond;
    struct Case {
        double seconds;
        bool losesRequests, losesAnswers;
        size_t latest; // length of each message of SendLatest, in bytes
        quic::Time delay = 40 * Millisecond;
    };
    for (const Case& silence : { Case { 1.3, true, true, 900 }, { 2, false, true, 900, 20 * Millisecond }, { 3, true, true, 300 },
             { 8, true, true, 300 }, { 8, true, false, 300 }, { 8, false, true, 0 }, { 8, false, true, 900 }, { 9.5, true, true, 900 } }) {
        net.delay = silence.delay;
        quic::Connection& client = Connect();
        quic::Connection& server = *accepted.back();
        const std::array<quic::Connection*, 2> both { &client, &server };
        std::array<size_t, 2> sent { 1, 0 }, got {};
        const auto play = [&](double seconds) {
            quic::Time heard = net.now;
            for (const quic::Time end = net.now + quic::Time(seconds * quic::Second); net.now < end; net.Pass(step)) {
                for (size_t i = 0; i < 2; ++i) {
                    if (silence.latest > 0)
                        both[i]->SendLatest(1, "l" + std::string(silence.latest, 's'));
                    both[i]->Send(std::string(200, 'o'));
                    ++sent[i];
                    for (const std::string& message : both[1 - i]->TakeReceived())
                        got[i] += message[0] != 'l';
                }
                if (!net.losesAnswers || net.now < heard + quic::Connection::MovePause)
                    continue;
                net.ChangePort(client);
                heard = net.now;
            }
        };
        play(12);
        for (int round = 0; round < 2; ++round) {
            net.losesRequests = silence.losesRequests;
            net.losesAnswers = silence.losesAnswers;
            play(silence.seconds);
            net.losesRequests = net.losesAnswers = false;
            const auto before = sent;
            play(2);
            const auto what = fmt::format("{} s, {} {}, {} bytes, round {}: {}{}", silence.seconds, silence.losesRequests,
                silence.losesAnswers, silence.latest, round, client.WhyOver(), server.WhyOver());
            EXPECT_GE(got[0], before[0]) << what;
            EXPECT_GE(got[1], before[1]) << what;
        }
        client.Close(net.now);
        net.Pass(2 * quic::Second);
    }
}

/// A host's line can just carry what three friends need. Copies once filled its queue, which made more copies, until a third was lost.
TEST_F(Quic, ANarrowLineIsntFilledWithCopies)
{
    constexpr size_t ticks = 600;
    net.loss = 0.01;
    net.delay = 80 * Millisecond;
    const std::array clients { &Connect(), &Connect(), &Connect() };
    net.uplink = 60'000;
    size_t states = 0;
    for (size_t i = 0; i < ticks; ++i) {
        for (const auto& each : accepted) {
            each->SendLatest(1, std::string(350, 's'));
            if (i % 2 == 0)
                each->Send(std::string(80, 'o'));
        }
        for (quic::Connection* client : clients) {
            client->Send("input");
            for (const std::string& message : client->TakeReceived())
                states += message[0] == 's';
        }
        net.Pass(33 * Millisecond);
    }
    EXPECT_GT(states, ticks * clients.size() * 9 / 10);
}

/// A line that has become longer, as on another way through the network, isn't full, and loses packets as before.
TEST_F(Quic, InputsArriveSoonAlsoAfterTheLineHasBecomeLonger)
{
    quic::Connection& client = Connect();
    net.loss = 0.05;
    net.delay = 170 * Millisecond;
    size_t late = 0, all = 0;
    for (size_t i = 0; i < 1'000; ++i) {
        client.Send(fmt::format("{:060}", net.now));
        net.Pass(100 * Millisecond);
        for (const std::string& message : accepted[0]->TakeReceived()) {
            late += message != "hello" && net.now > std::stoull(message) + 400 * Millisecond;
            ++all;
        }
    }
    EXPECT_GT(all, 990);
    EXPECT_LT(late, all / 100);
}

/// The greeting lacks the parameters of QUIC. The program used to end when it answered such a greeting.
TEST_F(Quic, BearsAGreetingThatLacksHalf)
{
    std::string greeting = digest::FromBase64(
        "wQAAAAEITQIDBAUGBwgAAECUEaDP6EygGYIHBqXZ5IDMT9I03hkSM9Gcjzd3lfHPqXHXMoCDivY7H/YbdRp7cRG/cvBXClDpvn1qCaX3ncrM6Z"
        "8BPUPEnieqsLpKDHcrTEt6ep914IB9l5x6Bg1rCdoCatjgaSiRAkOWorlrVUs4GKEa0k53ugpAc3dYtsDIWM288k7BDvzcYGXZDtHpDxIas7yy"
        "fQ==");
    greeting.resize(1200); // padded, because shorter greetings are dropped
    quic::Path path;
    path.local.size = path.remote.size = 16;
    path.local.bytes[0] = path.remote.bytes[0] = 2;
    net.server.Read(path, greeting, net.now, [](const auto&, std::string_view) { });
    Connect();
    EXPECT_EQ(net.server.Count(), 2u);
    net.Pass(11 * quic::Second);
    EXPECT_EQ(accepted.size(), 1u);
}

/// ngtcp2 checks its own state with assertions, which would end the program. To make one fail, this calls a function for clients on a
/// server's connection.
TEST_F(Quic, AFailedAssertionEndsOneConnectionOnly)
{
    Connect();
    quic::Connection& other = Connect();
    accepted.at(0)->Move(net.now);
    EXPECT_TRUE(accepted[0]->IsOver());
    All(*accepted.at(1));
    other.Send("still here");
    net.Pass(200 * Millisecond);
    EXPECT_EQ(All(*accepted[1]), "still here ");
    EXPECT_EQ(net.server.Count(), 1u);
    EXPECT_EXIT(std::abort(), testing::KilledBySignal(SIGABRT), "") << "elsewhere";
}

/// There are more clients than may wait at the same time.
TEST_F(Quic, ARushOfNewcomersGetsIn)
{
    for (int i = 0; i < 100; ++i)
        net.Connect().Send("hello");
    net.Pass(2 * quic::Second);
    EXPECT_EQ(accepted.size(), 100u);
    EXPECT_TRUE(std::ranges::all_of(accepted, [](const auto& connection) { return All(*connection) == "hello "; }));
}

/// Behind one router, or at the end of one tunnel, an attacker has the same address as an honest user. The attacker begins two connections
/// each millisecond. The user's handshake takes 400 ms. Each of the attacker's connections takes 100 KB.
TEST_F(Quic, WhoHasAPassGetsInBesideAFloodFromTheirOwnAddress)
{
    const std::string pass = quic::PassFor(net.identity, "1001");
    EXPECT_EQ(quic::UserOf(net.identity, pass), "1001");
    for (std::string forged :
        { pass.substr(0, pass.size() - 1), pass + "0", "p1002" + pass.substr(5), std::string("p:"), std::string("p") })
        EXPECT_EQ(quic::UserOf(net.identity, forged), "");
    EXPECT_EQ(quic::UserOf(quic::Identity(), pass), "");
    EXPECT_EQ(quic::Identity(net.identity.Text()).Text(), net.identity.Text()) << "the next start takes the same pass";

    size_t come = 0;
    const auto flood = [&](size_t greetings) {
        const quic::SendPacket drop = [](const auto&, std::string_view) { };
        for (size_t i = 0; i < greetings; ++i, ++come) {
            quic::Path there;
            there.local.size = there.remote.size = 16;
            there.local.bytes[0] = 2;
            there.remote.bytes
                = { 2, 0, char(10 + come / 200), char(come % 200), 10, 0, 0, 1 }; // the address of the first client, with another port
            quic::ConnectTo(there, net.identity.Digest(), net.now)->Turn(net.now, [&](const auto&, std::string_view packet) {
                net.server.Read(there, packet, net.now, drop);
            });
        }
    };
    for (size_t i = 0; i < 2 * quic::Server::MostStrangers; ++i) {
        flood(2);
        net.Pass(Millisecond);
    }
    net.delay = 100 * Millisecond;
    net.Connect(net.identity.Digest(), pass);
    for (int i = 0; i < 500; ++i) {
        flood(2);
        net.Pass(Millisecond);
    }
    EXPECT_EQ(accepted.size(), 1u);
    EXPECT_LE(net.server.Count(), quic::Server::MostStrangers + 1);
}

TEST_F(Quic, EndsWithALastWordOrInSilence)
{
    quic::Connection& client = Connect();
    accepted.at(0)->Send("bye");
    accepted[0]->Close(net.now);
    net.Pass(500 * Millisecond);
    EXPECT_EQ(All(client), "bye ");
    EXPECT_TRUE(client.IsOver() && accepted[0]->IsOver());
    quic::Connection& lost = Connect();
    net.loss = 1;
    net.Pass(9 * quic::Second);
    EXPECT_FALSE(lost.IsOver());
    net.Pass(4 * quic::Second);
    EXPECT_TRUE(lost.IsOver());
    EXPECT_EQ(net.server.Count(), 0u);
}

TEST_F(Quic, AServerThatStartsAnewTellsWhoWasConnected)
{
    const quic::Connection& client = Connect();
    net.Crash();
    net.Pass(3 * quic::Second);
    EXPECT_TRUE(client.IsOver());
    Connect();
    EXPECT_EQ(accepted.size(), 2u);
}

/// Established connections survive whatever packets an attacker sends.
TEST_F(Quic, BearsHostilePackets)
{
    quic::Connection& client = Connect();
    All(*accepted.at(0));
    Random random(7);
    const quic::SendPacket drop = [](const auto&, std::string_view) { };
    for (int i = 0; i < 3000; ++i) {
        std::string packet(random.Below(1300), '\0');
        for (char& byte : packet)
            byte = static_cast<char>(random.Below(256));
        quic::Path from;
        from.local.size = from.remote.size = 16;
        from.local.bytes[0] = from.remote.bytes[0] = 2;
        net.server.Read(from, packet, net.now, drop);
    }
    client.Send("still here");
    net.Pass(200 * Millisecond);
    EXPECT_EQ(All(*accepted[0]), "still here ");
}

#include "servers/local.h"
#include "servers/tests/rawline.h"

#include "battle/net/mastermessages.h"
#include "core/log.h"
#include "net/codec/frames.h"
#include "platform/machinetime.h"
#include "platform/room/network.h"
#include "platform/room/remote.h"
#include "platform/tests/await.h"

#include <gtest/gtest.h>

// What a hostile client can do to a world while honest players use it. They must not notice anything.

namespace {

namespace asio = boost::asio;

class Attacks : public testing::Test {
protected:
    /// Raises the limit of open files, as the servers' program does before it creates them: it limits how many connections they accept.
    static void SetUpTestSuite() { AllowFiles(RLIM_INFINITY); }

    Attacks()
    {
        MsgCoder::token = MsgCoder::publicKey = "abcdef";
        spdlog::set_level(spdlog::level::off);
    }
    ~Attacks() override { spdlog::set_level(spdlog::level::info); }

    std::string Request(const std::string& name, const std::string& who = "cheat", json::object params = {})
    {
        const json::object login
            = who.empty() ? json::object { { "uid", "1" }, { "sessionkey", "" } } : servers.accounts.LogIn(who, "secret");
        params.insert({ { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" },
            { "sig", fmt::format("t_{}", ++count) } });
        return WriteFrame(WireRequest { name, params }.Write());
    }
    /// Creates a new account, and returns its login.
    json::object Guest()
    {
        const json::object login = servers.accounts.Answer({ "/accounts", { { "api", "User2.register1" } }, "" });
        return { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") } };
    }
    /// Waits until fewer files than that are open, as a busy machine needs time to close them. Returns how many are open.
    size_t FilesLeftOpen(size_t fewer)
    {
        size_t open = 0;
        const auto step = [this] {
            Arrive();
            servers.Poll();
        };
        Await([&] { return (open = size_t(OpenFiles())) < fewer; }, step);
        return open;
    }

    int count = 0;
    server::Local servers { [] { return 1'000; }, {} };
};

}

TEST_F(Attacks, NobodyElseWaitsForThem)
{
    struct Attack {
        const char* name;
        uint16_t port;
        size_t lines;
        std::string sent;
        bool goesAgain;
        bool hasManyAccounts = false;
    };
    std::string many, nobodys;
    for (int i = 0; i < 60; ++i) {
        many += Request("Test.attack");
        nobodys += Request("Test.attack", "");
    }
    const std::string longOne = Request("Test.attack", "cheat", { { "much", json::array(60'000, 1) } });
    const uint16_t world = servers.world.Port(), game = servers.game.Port();
    const Attack attacks[] {
        { "asks and goes again", game, 100, many, true },
        { "asks at length", game, 20, longOne, false },
        { "has many lines to the world server", world, 150, many, false },
        { "asks without a login", game, 150, nobodys, false },
        { "posts from a page", world, 50, "POST / HTTP/1.1\r\nOrigin: http://example.org\r\n\r\n" + many, false },
        { "connects without a word", game, 500, "", false },
        { "has many accounts", game, 99, "", false, true },
    };
    RawLine anna(game);
    anna.Send(Request("Test.before", "anna"));
    Arrive();
    servers.Poll();
    for (const Attack& attack : attacks) {
        RawLine clara(game); // connects before the attack but logs in later, as on a slow device
        servers.asked.clear();
        std::vector<std::unique_ptr<RawLine>> lines;
        for (size_t i = 0; i < attack.lines; ++i) {
            lines.push_back(std::make_unique<RawLine>(attack.port));
            lines.back()->Send(attack.hasManyAccounts ? Request("Test.attack", "cheat", Guest()) : attack.sent);
            if (attack.goesAgain)
                lines.clear();
        }
        Arrive();
        anna.Send(Request("Test.anna", "anna"));
        RawLine ben(game); // connects during the attack
        ben.Send(Request("Test.ben", "ben"));
        clara.Send(Request("Test.clara", "clara"));
        Arrive();
        servers.Poll();
        for (const char* honest : { "Test.anna", "Test.ben", "Test.clara" }) {
            const auto place = std::ranges::find(servers.asked, honest) - servers.asked.begin();
            const ptrdiff_t before = attack.hasManyAccounts ? 10 + attack.lines : 10; // one request of each account may come first
            EXPECT_LT(place, std::min<ptrdiff_t>(before, std::ssize(servers.asked))) << honest << ", while somebody " << attack.name;
        }
        if (attack.goesAgain)
            EXPECT_LT(servers.asked.size(), 100u) << "what somebody left behind";
    }
}

/// Requests from strangers who don't have the client.json of this world are ignored.
TEST_F(Attacks, NobodyIsHeardWithoutTheKey)
{
    const std::string login = Request("Test.attack");
    MsgCoder::token = "another";
    const std::string other = Request("Test.attack"); // with another key, but the login of a player of this world
    MsgCoder::token = "abcdef";
    const std::string step = WriteFrame(WireRequest { "W.B", {} }.WritePlain());
    for (const uint16_t port : { servers.game.Port(), servers.world.Port() }) {
        RawLine cheat(port), anna(port);
        cheat.Send(other + step + other);
        anna.Send(step); // a client that connects again may send a step first
        Arrive();
        servers.Poll();
        EXPECT_TRUE(servers.asked.empty());
        anna.Send(login);
        Arrive();
        servers.Poll();
        EXPECT_EQ(std::exchange(servers.asked, {}).size(), 1u);
    }
}

TEST_F(Attacks, RequestsWithoutAnEndDontFillTheMemory)
{
    constexpr size_t most = 1 << 20, unfinished = 60'000;
    servers.game.mostKept = most;
    RawLine anna(servers.game.Port());
    anna.Send(Request("Test.anna", "anna"));
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 40; ++i) {
        lines.push_back(std::make_unique<RawLine>(servers.game.Port()));
        lines.back()->Send(Request("Test.attack", "cheat", Guest()));
    }
    Arrive();
    servers.Poll();
    for (const auto& line : lines)
        line->Send(WriteFrame({ { "much", std::string(2 * unfinished, ' ') } }).substr(0, unfinished));
    RawLine ben(servers.game.Port()); // connects during the attack
    Arrive();
    servers.game.Guard();
    Arrive();
    EXPECT_TRUE(anna.IsOpen());
    EXPECT_TRUE(ben.IsOpen());
    const auto left = size_t(std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); }));
    EXPECT_LE(left * unfinished, most);
    EXPECT_GT(left, 5u) << "no more are cut off than it takes";
}

/// The web server can't distinguish strangers. Anna connects and sends her request late, while Ben sends his at once.
TEST_F(Attacks, NewcomersAreAnsweredAtTheWebServer)
{
    constexpr std::string_view news = "GET /news HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    for (const std::string_view sent : { "", "GET /accounts?api=User2.login&username=cheat&password=guess HTTP/1.1\r\n\r\n" }) {
        std::vector<std::unique_ptr<RawLine>> lines;
        const auto flood = [&](int count) {
            for (int i = 0; i < count; ++i) {
                lines.push_back(std::make_unique<RawLine>(servers.web.Port()));
                lines.back()->Send(sent);
            }
        };
        flood(100);
        RawLine anna(servers.web.Port()), ben(servers.web.Port());
        ben.Send(news);
        flood(250);
        // The server keeps 200 requests until somebody answers them. It needs a moment to look at all.
        if (!sent.empty())
            EXPECT_TRUE(Await([&lines] { return std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); }) < 200; }));
        servers.Poll();
        anna.Send(news);
        ASSERT_TRUE(Await([&] { return anna.HasHeard() && ben.HasHeard(); }, [this] { servers.Poll(); })) << sent;
        for (RawLine* honest : { &anna, &ben })
            EXPECT_EQ(honest->Beginning(12), "HTTP/1.1 200") << (honest == &anna ? "Anna, " : "Ben, ") << sent;
    }
}

/// Some machines let a process open only few files. Each save needs one, and so does each new connection, so strangers mustn't use them
/// all.
TEST_F(Attacks, StrangersLeaveFilesForOthers)
{
    constexpr rlim_t few = 3000;
    const rlim_t usual = AllowFiles(few);
    asio::io_context theirs;
    std::vector<asio::ip::tcp::socket> lines;
    for (int i = 0; i < 550; ++i) {
        for (const uint16_t port : { servers.web.Port(), servers.game.Port(), servers.world.Port() })
            lines.emplace_back(theirs).connect({ asio::ip::address_v4::loopback(), port });
        if (i % 25 == 0)
            Arrive(); // otherwise a busy machine would keep more connections than the servers allow
        servers.Poll();
    }
    const size_t open = FilesLeftOpen(few - 100);
    AllowFiles(usual);
    EXPECT_LT(open, few - 100);
}

/// Each account may have several connections, and a person may have a hundred accounts, while Anna has one.
TEST_F(Attacks, ManyAccountsLeaveFilesForOthers)
{
    constexpr rlim_t few = 3000;
    const rlim_t usual = AllowFiles(few);
    RawLine anna(servers.game.Port());
    anna.Send(Request("Main.test", "anna"));
    Arrive();
    servers.Poll();
    servers.Poll();
    std::vector<std::unique_ptr<RawLine>> lines;
    for (int i = 0; i < 60; ++i) {
        json::object login = Guest();
        for (const char* zone : { "1", "2", "" })
            for (int k = 0; k < 8; ++k) {
                login["zoneid"] = zone;
                login["dsessionkey"] = std::to_string(10 - k); // descending, or else each login would end the connection before it
                login["sig"] = "1";
                lines.push_back(std::make_unique<RawLine>(*zone ? servers.game.Port() : servers.world.Port()));
                lines.back()->Send(WriteFrame(WireRequest { "Main.socket_hold_link", login }.Write()));
            }
        Arrive();
        servers.Poll();
    }
    const size_t open = FilesLeftOpen(lines.size() + few / 3);
    AllowFiles(usual);
    EXPECT_LT(open, lines.size() + few / 3);
    EXPECT_TRUE(anna.IsOpen());
}

TEST_F(Attacks, RoomsGoOn)
{
    using namespace room::message;
    const auto greeting = [this](const std::string& who) {
        const json::object login = servers.accounts.LogIn(who, "secret");
        room::Keys keys { { "zoneid", "1" } };
        for (const auto& [key, name] : { std::pair("openid", "uid"), { "sessionkey", "sessionkey" } })
            keys[key] = std::string(login.at(name).as_string());
        return room::Pack(Hello { room::RemoteCall::Checksum(), std::to_string(servers.players.Find(who).Uid()), keys });
    };
    const auto dial = [this](const std::string& pass = "") {
        return room::Dial({ "127.0.0.1", servers.rooms.RoomPort(), servers.rooms.Certificate(), pass });
    };
    const auto hears = [this](room::Line& line, room::Op op) {
        const auto hasCome = [&] {
            while (const auto message = line.Receive())
                if (static_cast<room::Op>(message->at(0)) == op)
                    return true;
            return false;
        };
        return Await(hasCome, [this] { servers.Poll(); });
    };
    const auto enter = [&](const std::string& who, const std::string& room, room::Options options = {}) {
        const std::string hello = greeting(who);
        auto line = dial(servers.rooms.PassFor(std::to_string(servers.players.Find(who).Uid())));
        line->Send(hello);
        line->Flush();
        hears(*line, room::Op::Welcome);
        line->Send(room::Pack(Join { How::JoinOrCreate, { room, {}, std::move(options), { { "C1", std::string(800, 'x') } } } }));
        line->Flush();
        return line;
    };
    const auto anna = enter("anna", "annas");
    ASSERT_TRUE(hears(*anna, room::Op::Joined));

    std::vector<std::unique_ptr<room::Line>> lines;
    const std::pair<const char*, std::function<void()>> attacks[] {
        { "says nothing on many lines",
            [&] {
                for (int i = 0; i < 300; ++i)
                    lines.push_back(dial());
            } },
        { "comes again and again",
            [&] {
                for (int i = 0; i < 100; ++i)
                    lines.push_back(enter("cheat", "cheats"));
            } },
        { "lists one key for ever",
            [&] { lines.push_back(enter("cheat", "long", { .listed = std::vector<std::string>(20'000, "C1") })); } },
        { "joins without end",
            [&] {
                lines.push_back(enter("cheat", "cheats"));
                for (int i = 0; i < 900; ++i)
                    lines.back()->Send(room::Pack(Join { How::JoinOrCreate, { "cheats" } }));
                lines.back()->Flush();
            } },
        { "speaks no language",
            [&] {
                lines.push_back(enter("cheat", "annas"));
                lines.back()->Send(room::Pack(SetKeys { 0, { { "np2", "\xC3(" } } }));
                lines.back()->Flush();
            } },
    };
    for (const auto& [name, attack] : attacks) {
        attack();
        anna->Send(room::Pack(Ping { 1 }));
        anna->Flush();
        EXPECT_TRUE(hears(*anna, room::Op::Ping)) << "while somebody " << name;
        const auto ben = enter("ben", "annas");
        EXPECT_TRUE(hears(*ben, room::Op::Joined)) << "who comes while somebody " << name;
        lines.clear();
    }
}

/// In a room, others see the name that the server knows, and the battle server controls the heroes of residents. So a client can't pretend
/// to be somebody else or a resident.
TEST_F(Attacks, NobodyIsTakenForSomebodyElse)
{
    using namespace room::message;
    const auto enter = [&](const std::string& who) {
        const json::object login = servers.accounts.LogIn(who, "secret");
        server::Player& player = servers.players.Find(who);
        player.Record("user")["name"] = who;
        auto line = room::Dial({ "127.0.0.1", servers.rooms.RoomPort(), servers.rooms.Certificate() });
        room::Keys proof { { "zoneid", "1" } };
        for (const auto& [key, name] : { std::pair("openid", "uid"), { "sessionkey", "sessionkey" } })
            proof[key] = std::string(login.at(name).as_string());
        line->Send(room::Pack(Hello { room::RemoteCall::Checksum(), std::to_string(player.Uid()), proof }));
        line->Flush();
        return line;
    };
    const room::Keys lies { { "np1", 1 }, { "np2", "anna" }, { "np4", true }, { "np9", "60" }, { "np14", 5 } };
    room::Keys seen;
    const auto take = [&](const room::Keys& keys) {
        for (const auto& [key, value] : keys)
            seen[key] = value;
    };
    const auto await = [&](room::Line& line, room::Op last) {
        const auto hasCome = [&] {
            while (const auto message = line.Receive()) {
                const auto op = static_cast<room::Op>(message->at(0));
                if (op == room::Op::MemberEntered)
                    room::Unpack<MemberEntered>(room::Reader(*message), [&](const auto& entered) { take(entered.member.keys); });
                if (op == room::Op::SetKeys)
                    room::Unpack<SetKeys>(room::Reader(*message), [&](const auto& set) { take(set.keys); });
                if (op == last)
                    return true;
            }
            return false;
        };
        return Await(hasCome, [this] { servers.Poll(); });
    };
    const auto join = [&](room::Line& line) {
        ASSERT_TRUE(await(line, room::Op::Welcome));
        Join wish { How::JoinOrCreate, { "den" } };
        wish.me.keys = lies;
        line.Send(room::Pack(wish));
        line.Flush();
        ASSERT_TRUE(await(line, room::Op::Joined));
    };
    const auto anna = enter("anna"), cheat = enter("cheat");
    join(*anna);
    join(*cheat);
    ASSERT_TRUE(await(*anna, room::Op::MemberEntered));
    cheat->Send(room::Pack(SetKeys { 2, lies }));
    cheat->Flush();
    ASSERT_TRUE(await(*anna, room::Op::SetKeys));
    EXPECT_EQ(seen.At("np1"), room::Value(servers.players.Find("cheat").Uid()));
    EXPECT_EQ(seen.At("np2"), room::Value("cheat"));
    EXPECT_EQ(seen.At("np4"), room::Value(false));
    EXPECT_EQ(seen.At("np14"), room::Value(0));
    EXPECT_EQ(seen.At("np9"), room::Value("60"));
}

/// Parsing a long greeting could stop all rooms for seconds.
TEST_F(Attacks, StrangersGreetBriefly)
{
    room::Keys login;
    for (int i = 0; i < 2'000; ++i)
        login[fmt::format("{}", i)] = true;
    const std::pair<uint16_t, std::string> greetings[] {
        { servers.rooms.RoomPort(), room::Pack(room::message::Hello { room::RemoteCall::Checksum(), "1", login }) },
        { servers.rooms.MasterPort(), room::Pack(Keelhall::MasterServer::message::Hello { "1", login }) },
    };
    for (const auto& [port, greeting] : greetings) {
        const auto line = room::Dial({ "127.0.0.1", port, servers.rooms.Certificate() });
        line->Send(greeting);
        line->Flush();
        std::string answer;
        Await([&] { return !(answer = line->Receive().value_or("")).empty(); });
        EXPECT_TRUE(answer.ends_with("a message is too long")) << answer;
    }
}

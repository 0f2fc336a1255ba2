#include "servers/local.h"

#include "battle/net/mastermessages.h"
#include "core/log.h"
#include "net/codec/frames.h"
#include "platform/machinetime.h"
#include "platform/room/network.h"
#include "platform/room/remote.h"
#include "platform/turns.h"
#include "platform/values/convert.h"

#include <boost/asio.hpp>

#include <gtest/gtest.h>

#include <sys/resource.h>

#include <array>
#include <ctime>
#include <filesystem>
#include <fstream>
#include <future>
#include <thread>

// What a hostile client can do to a world, with honest ones beside it that go on as before.

namespace {

namespace asio = boost::asio;

/// A line that sends anything.
class Raw {
public:
    explicit Raw(uint16_t port) { socket_.connect({ asio::ip::address_v4::loopback(), port }); }
    Raw& Send(std::string_view bytes)
    {
        boost::system::error_code ignored; // such as when it was cut off
        asio::write(socket_, asio::buffer(bytes), ignored);
        return *this;
    }
    std::string Beginning(size_t size)
    {
        std::string heard(size, ' ');
        boost::system::error_code cut;
        asio::read(socket_, asio::buffer(heard), cut);
        return heard;
    }
    /// Reads all that has come. Returns whether the other side hasn't cut this one off.
    bool IsOpen()
    {
        std::array<char, 4096> read;
        boost::system::error_code error;
        socket_.non_blocking(true);
        while (!error)
            socket_.read_some(asio::buffer(read), error);
        return error == asio::error::would_block;
    }

private:
    static inline asio::io_context context_; // one for all, as each has open files, of which some machines allow few
    asio::ip::tcp::socket socket_ { context_ };
};

/// Waits until the network's thread has read all that was sent, however busy the machine is: somebody else comes many times one after the
/// other, and has to wait for that each time.
void Arrive()
{
    const tcp::Listener door(0, [](const auto& line) { return tcp::Events { .closed = [line] { line->Close(); } }; });
    for (int i = 0; i < 100; ++i) {
        std::promise<void> isThere;
        const auto end = [&] { isThere.set_value(); };
        const tcp::Events events { .connected = end, .failed = [end](const std::string&) { end(); } }; // when no files are left
        const auto line = tcp::Connect("127.0.0.1", door.Port(), events, std::chrono::minutes(1));
        isThere.get_future().wait();
        line->Close();
    }
}

/// Returns how many files this process could open before.
rlim_t AllowFiles(rlim_t most)
{
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    const rlim_t before = std::exchange(files.rlim_cur, std::min(most, files.rlim_max));
    setrlimit(RLIMIT_NOFILE, &files);
    return before;
}

class Attacks : public testing::Test {
protected:
    Attacks()
    {
        AllowFiles(RLIM_INFINITY); // as the servers do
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
    /// The login of a new account.
    json::object Guest()
    {
        const json::object login = servers.accounts.Answer({ "/accounts", { { "api", "User2.register1" } }, "" });
        return { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") } };
    }
    /// Returns how many files are open once there are fewer than that, or after some seconds. A busy machine needs a while to close them.
    size_t FilesLeftOpen(size_t fewer)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
        for (;;) {
            Arrive();
            servers.Poll();
            const auto open = size_t(std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}));
            if (open < fewer || std::chrono::steady_clock::now() > end)
                return open;
        }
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
        { "has many accounts", game, 150, "", false, true },
    };
    Raw anna(game);
    anna.Send(Request("Test.before", "anna"));
    Arrive();
    servers.Poll();
    for (const Attack& attack : attacks) {
        Raw clara(game); // needs a moment for her login, on a slow device
        servers.asked.clear();
        std::vector<std::unique_ptr<Raw>> lines;
        for (size_t i = 0; i < attack.lines; ++i) {
            lines.push_back(std::make_unique<Raw>(attack.port));
            lines.back()->Send(attack.hasManyAccounts ? Request("Test.attack", "cheat", Guest()) : attack.sent);
            if (attack.goesAgain)
                lines.clear();
        }
        Arrive();
        anna.Send(Request("Test.anna", "anna"));
        Raw ben(game); // comes anew
        ben.Send(Request("Test.ben", "ben"));
        clara.Send(Request("Test.clara", "clara"));
        Arrive();
        servers.Poll();
        for (const char* honest : { "Test.anna", "Test.ben", "Test.clara" }) {
            const auto place = std::ranges::find(servers.asked, honest) - servers.asked.begin();
            EXPECT_LT(place, std::min<ptrdiff_t>(10, std::ssize(servers.asked))) << honest << ", while somebody " << attack.name;
        }
        if (attack.goesAgain)
            EXPECT_LT(servers.asked.size(), 100u) << "what somebody left behind";
    }
}

/// Each account is a player in every zone, and could play there as several.
TEST_F(Attacks, HaveOneBudgetInAllZones)
{
    constexpr double aWhile = 1000;
    Turns& turns = *servers.web.turns;
    turns.Limit();
    turns.budget.Charge("cheat", Budget::Work, MachineTime(), aWhile);
    Raw first(servers.game.Port()), second(servers.game.Port()), anna(servers.game.Port());
    first.Send(Request("Test.first", "cheat", { { "zoneid", "1" } }));
    second.Send(Request("Test.second", "cheat", { { "zoneid", "2" } }));
    anna.Send(Request("Test.anna", "anna", { { "zoneid", "2" } }));
    Arrive();
    servers.Poll();
    EXPECT_EQ(servers.asked, std::vector<std::string> { "Test.anna" });
}

TEST_F(Attacks, RequestsWithoutAnEndDontFillTheMemory)
{
    constexpr size_t most = 1 << 20, unfinished = 60'000;
    servers.game.mostKept = most;
    Raw anna(servers.game.Port());
    anna.Send(Request("Test.anna", "anna"));
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 40; ++i) {
        lines.push_back(std::make_unique<Raw>(servers.game.Port()));
        lines.back()->Send(Request("Test.attack", "cheat", Guest()));
    }
    Arrive();
    servers.Poll();
    for (const auto& line : lines)
        line->Send(WriteFrame({ { "much", std::string(2 * unfinished, ' ') } }).substr(0, unfinished));
    Raw ben(servers.game.Port()); // comes anew
    Arrive();
    servers.game.Guard();
    Arrive();
    EXPECT_TRUE(anna.IsOpen());
    EXPECT_TRUE(ben.IsOpen());
    const auto left = size_t(std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); }));
    EXPECT_LE(left * unfinished, most);
    EXPECT_GT(left, 5u) << "no more are cut off than it takes";
}

/// Nobody can tell them apart. Anna sends her request late, and Ben at once.
TEST_F(Attacks, NewcomersAreAnsweredAtTheWebServer)
{
    constexpr std::string_view news = "GET /news HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    for (const std::string_view sent : { "", "GET /accounts?api=User2.login&username=cheat&password=guess HTTP/1.1\r\n\r\n" }) {
        std::vector<std::unique_ptr<Raw>> lines;
        const auto flood = [&](int count) {
            for (int i = 0; i < count; ++i) {
                lines.push_back(std::make_unique<Raw>(servers.web.Port()));
                lines.back()->Send(sent);
            }
        };
        flood(100);
        Raw anna(servers.web.Port()), ben(servers.web.Port());
        ben.Send(news);
        flood(250);
        servers.Poll();
        anna.Send(news);
        for (int i = 0; i < 200; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            servers.Poll();
        }
        for (Raw* honest : { &anna, &ben })
            EXPECT_EQ(honest->Beginning(12), "HTTP/1.1 200") << (honest == &anna ? "Anna, " : "Ben, ") << sent;
    }
}

/// A new device needs some of them to begin.
TEST_F(Attacks, ShortestAnswersDontWaitUntilTheLineHasRoomForOthers)
{
    servers.web.turns->Limit();
    servers.web.turns->watch.Hear(LineWatch::Fighting, {}, MachineTime()); // as long as somebody plays
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 150; ++i) {
        lines.push_back(std::make_unique<Raw>(servers.web.Port()));
        lines.back()->Send("GET /agreement HTTP/1.1\r\n\r\n");
    }
    Raw anna(servers.web.Port());
    anna.Send("GET /version HTTP/1.1\r\n\r\n");
    for (int i = 0; i < 500 && anna.IsOpen(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        servers.Poll();
    }
    EXPECT_FALSE(anna.IsOpen()) << "she has her answer";
    EXPECT_TRUE(std::ranges::any_of(lines, [](const auto& line) { return line->IsOpen(); }));
}

/// Some machines allow few. Whatever is saved needs one, and so does whoever comes.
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
            Arrive(); // a busy machine would keep more of them than it allows
        servers.Poll();
    }
    const size_t open = FilesLeftOpen(few - 100);
    AllowFiles(usual);
    EXPECT_LT(open, few - 100);
}

/// Each account may have several connections, and somebody may have hundreds of accounts. Anna has one.
TEST_F(Attacks, ManyAccountsLeaveFilesForOthers)
{
    constexpr rlim_t few = 3000;
    const rlim_t usual = AllowFiles(few);
    Raw anna(servers.game.Port());
    anna.Send(Request("Main.test", "anna"));
    Arrive();
    servers.Poll();
    servers.Poll();
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 60; ++i) {
        json::object login = Guest();
        for (const char* zone : { "1", "2", "" })
            for (int k = 0; k < 8; ++k) {
                login["zoneid"] = zone;
                login["dsessionkey"] = std::to_string(10 - k); // or else each would end the one before
                login["sig"] = "1";
                lines.push_back(std::make_unique<Raw>(*zone ? servers.game.Port() : servers.world.Port()));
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

/// It takes a while to reach her.
TEST(WebServer, BringsAnswersWhileOthersHoldMany)
{
    AllowFiles(RLIM_INFINITY);
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = std::string(30'000, '.') }; });
    server.payer = [](const http::Query&) { return std::string(Budget::webStrangers); };
    const auto answer = [&context] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        context.poll();
    };
    constexpr std::string_view request = "GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    asio::io_context hers;
    asio::ip::tcp::socket anna(hers, asio::ip::tcp::v4());
    anna.set_option(asio::socket_base::receive_buffer_size(2'000));
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(request));
    answer();
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 1200; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        lines.back()->Send(request);
        if (i % 150 == 0)
            answer();
    }
    answer();
    answer();
    std::string heard;
    boost::system::error_code end;
    asio::read(anna, asio::dynamic_buffer(heard), end);
    EXPECT_EQ(end, asio::error::eof) << heard.size();
}

/// What is under way to them would fill the host's line.
TEST(WebServer, AnswersFewStrangersAtATimeAndAllInTheEnd)
{
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = std::string(30'000, '.') }; });
    server.payer = [](const http::Query&) { return std::string(Budget::webFiles); };
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 100; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        lines.back()->Send("GET / HTTP/1.1\r\n\r\n");
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    context.poll();
    const auto waiting = [&] { return std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); }); };
    EXPECT_GT(waiting(), 50);
    for (int i = 0; i < 500 && waiting() > 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        context.poll();
    }
    EXPECT_EQ(waiting(), 0);
}

/// On her slow line she never has all that was sent, but she isn't one of those who take nothing.
TEST(WebServer, BringsLongFilesOverSlowLines)
{
    constexpr size_t size = 3 << 20, part = 8 << 10;
    const auto file = std::filesystem::path(testing::TempDir()) / "long.pack";
    std::ofstream(file, std::ios::binary) << std::string(size, '.');
    asio::io_context context, hers;
    http::Server server(context, [&file](const http::Query&) { return http::Answer { .file = file }; });
    server.payer = [](const http::Query&) { return std::string(Budget::longFiles); };
    asio::ip::tcp::socket anna(hers, asio::ip::tcp::v4());
    anna.set_option(asio::socket_base::receive_buffer_size(int(part)));
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(std::string_view("GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n")));
    anna.non_blocking(true);
    std::array<char, part> some;
    size_t heard = 0;
    boost::system::error_code state;
    for (int i = 0; i < 2000 && heard <= size && (!state || state == asio::error::would_block); ++i) {
        context.poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        heard += anna.read_some(asio::buffer(some), state);
    }
    EXPECT_GT(heard, size) << state.message();
}

/// She waits in the middle of a crowd that has one address.
TEST(WebServer, AnswersWhoeverComesFromElsewhereBeforeMostOfThose)
{
    asio::io_context context, hers;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = std::string(30'000, '.') }; });
    server.payer = [](const http::Query&) { return std::string(Budget::webFiles); };
    constexpr std::string_view request = "GET / HTTP/1.1\r\n\r\n";
    std::vector<std::unique_ptr<Raw>> lines;
    const auto ask = [&] {
        for (int i = 0; i < 60; ++i) {
            lines.push_back(std::make_unique<Raw>(server.Port()));
            lines.back()->Send(request);
        }
    };
    ask();
    asio::ip::tcp::socket anna(hers, { asio::ip::make_address_v4("127.0.0.2"), 0 });
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(request));
    ask();
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    for (int i = 0; i < 500 && anna.available() == 0; ++i) {
        context.poll();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_GT(anna.available(), 0u);
    EXPECT_GT(std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); }), 60);
}

/// Tens of thousands may come in a second.
TEST(WebServer, SpendsNoTimeOnWhoeverHasntAsked)
{
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer(); });
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 200; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        if (i % 2 == 0)
            lines.back()->Send("GET / HTTP/1.1\r\n");
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(context.poll(), 0u);
    lines.front()->Send("\r\n");
    for (int i = 0; i < 500 && lines.front()->IsOpen(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        context.poll();
    }
    EXPECT_FALSE(lines.front()->IsOpen()) << "it has its answer";
    EXPECT_TRUE(lines.back()->IsOpen());
}

TEST(WebServer, AnswersWhoeverComesFromElsewhereThanACrowd)
{
    AllowFiles(RLIM_INFINITY);
    asio::io_context context, hers;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = "news" }; });
    constexpr std::string_view request = "GET / HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n";
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 600; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        lines.back()->Send(request);
    }
    asio::ip::tcp::socket anna(hers, { asio::ip::make_address_v4("127.0.0.2"), 0 });
    anna.connect({ asio::ip::address_v4::loopback(), server.Port() });
    asio::write(anna, asio::buffer(request));
    for (int i = 0; i < 500 && anna.available() == 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        context.poll();
    }
    std::string heard;
    boost::system::error_code end;
    asio::read(anna, asio::dynamic_buffer(heard), end);
    EXPECT_TRUE(heard.ends_with("news")) << end.message();
}

TEST(WebServer, KeepsNothingForThoseWhoGoWithoutReading)
{
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = std::string(1'000'000, '.') }; });
    const auto files = [] { return std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {}); };
    const auto before = files();
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 100; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        lines.back()->Send("GET / HTTP/1.1\r\n\r\n");
    }
    for (int i = 0; i < 2; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        context.poll();
        lines.clear();
    }
    EXPECT_LT(files(), before + 10);
}

TEST(WebServer, LongAnswersOfManyAccountsDontFillTheMemory)
{
    asio::io_context context;
    http::Server server(context, [](const http::Query&) { return http::Answer { .body = std::string(1'000'000, '.') }; });
    server.payer = [](const http::Query& query) { return query["who"]; };
    server.mostOfAccounts = 50;
    std::vector<std::unique_ptr<Raw>> lines;
    for (int i = 0; i < 300; ++i) {
        lines.push_back(std::make_unique<Raw>(server.Port()));
        lines.back()->Send(fmt::format("GET /?who=cheat{} HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n", i));
        context.poll();
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    context.poll();
    const auto left = std::ranges::count_if(lines, [](const auto& line) { return line->IsOpen(); });
    EXPECT_LE(left, 100);
    EXPECT_TRUE(lines.back()->IsOpen());
}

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
    const auto keepAlive = [&](Raw& line, const std::string& account) {
        line.Send(WriteFrame(WireRequest { "Main.socket_hold_link", { { "who", account }, { "sig", "1" } } }.Write()));
        Arrive();
        context->poll();
    };
    Raw anna(link.Port());
    keepAlive(anna, "anna");
    std::vector<std::unique_ptr<Raw>> cheats;
    for (int i = 0; i < 12; ++i)
        keepAlive(*cheats.emplace_back(std::make_unique<Raw>(link.Port())), fmt::format("cheat{}", i));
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
    Raw anna(link.Port());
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
    const auto dial = [this] { return room::Dial({ "127.0.0.1", servers.rooms.RoomPort(), servers.rooms.Certificate() }); };
    const auto hears = [this](room::Line& line, room::Op op) {
        for (int tries = 0; tries < 5000; ++tries) {
            servers.Poll();
            while (const auto message = line.Receive())
                if (static_cast<room::Op>(message->at(0)) == op)
                    return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    };
    const auto enter = [&](const std::string& who, const std::string& room, room::Options options = {}) {
        auto line = dial();
        line->Send(greeting(who));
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

/// Others see the name, and the battle server steers the heroes of residents.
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
        for (int tries = 0; tries < 5000; ++tries) {
            servers.Poll();
            while (const auto message = line.Receive()) {
                const auto op = static_cast<room::Op>(message->at(0));
                if (op == room::Op::MemberEntered)
                    room::Unpack<MemberEntered>(room::Reader(*message), [&](const auto& entered) { take(entered.member.keys); });
                if (op == room::Op::SetKeys)
                    room::Unpack<SetKeys>(room::Reader(*message), [&](const auto& set) { take(set.keys); });
                if (op == last)
                    return true;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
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

/// Reading a long greeting could keep everybody's rooms waiting for seconds.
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
        for (int tries = 0; tries < 5000 && answer.empty(); ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            answer = line->Receive().value_or("");
        }
        EXPECT_TRUE(answer.ends_with("a message is too long")) << answer;
    }
}

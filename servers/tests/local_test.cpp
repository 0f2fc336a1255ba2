#include "servers/local.h"
#include "servers/matches.h"

#include "core/globaldata.h"
#include "core/theworld.h"
#include "net/codec/frames.h"
#include "platform/commons.h"
#include "platform/digest/digest.h"
#include "platform/inbox.h"
#include "platform/store/folder.h"
#include "platform/tests/await.h"
#include "platform/tests/fulldisk.h"
#include "testing/game.h"

#include <fmt/format.h>

#include <gtest/gtest.h>

#include <fstream>
#include <set>
#include <thread>

#include <sys/resource.h>

namespace {

/// Sends requests to one of the servers, as the client does.
class Caller {
public:
    Caller(server::Local& servers, uint16_t port)
        : servers_(servers)
    {
        connection_ = tcp::Connect("127.0.0.1", port, { .received = [ear = ear_](std::string_view bytes) {
            ear->coder.ByteDecoder(bytes, [&](json::object message) { ear->inbox.Put([ear, message] { ear->heard.push_back(message); }); });
            return true;
        } });
    }
    ~Caller() { connection_->Close(); }

    json::object Ask(const std::string& name, json::object wish)
    {
        const auto begun = std::chrono::steady_clock::now();
        const auto wait = [begun] {
            if (std::chrono::steady_clock::now() - begun > std::chrono::seconds(30))
                throw std::runtime_error("the server does not answer");
            std::this_thread::yield();
        };
        while (!connection_->IsOpen())
            wait();
        wish["sig"] = fmt::format("t_{}", ++count_);
        connection_->Send(WriteFrame(WireRequest { name, wish }.Write()));
        for (ear_->heard.clear(); ear_->heard.empty(); ear_->inbox.Run(), wait())
            servers_.Poll();
        return ear_->heard.front().at("1").as_object();
    }
    /// Waits until the server has closed the connection, and returns what has come since the last answer.
    json::array HearOut()
    {
        ear_->heard.clear();
        Await([this] { return !connection_->IsOpen(); }, [this] { servers_.Poll(); });
        ear_->inbox.Run();
        return json::array(ear_->heard.begin(), ear_->heard.end());
    }

private:
    struct Ear { // shared, as the network thread may use it a little longer
        JsonCoder coder;
        Inbox inbox;
        std::vector<json::object> heard;
    };

    server::Local& servers_;
    int count_ = 0; // makes signatures unique, since a request with a known one isn't executed again
    std::shared_ptr<Ear> ear_ = std::make_shared<Ear>();
    std::shared_ptr<tcp::Connection> connection_;
};

}

TEST(LocalServers, LetInWhoHasLoggedInAndNobodyElse)
{
    World spoken; // knows the languages
    const RunningWorld running(spoken);
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    server::Local servers([] { return 1'000; }, {});
    const json::object login = servers.accounts.LogIn("anna", "secret");
    json::object identity { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "" } };

    Caller world(servers, servers.world.Port());
    EXPECT_TRUE(world.Ask("World.servers", { { "openid", "1" }, { "sessionkey", "" } }).contains("syserr"));
    EXPECT_EQ(world.Ask("World.servers", identity).at("lastzone"), "");
    identity["zoneid"] = "3";
    EXPECT_TRUE(world.Ask("World.enterZone", identity).contains("err")); // that server is under maintenance
    identity["zoneid"] = "2";
    EXPECT_TRUE(world.Ask("World.enterZone", identity).contains("uid"));
    const json::object list = world.Ask("World.servers", identity);
    EXPECT_EQ(list.at("lastzone"), "2");

    Caller game(servers, servers.game.Port());
    EXPECT_TRUE(game.Ask("Test.unknown", identity).contains("err1"));

    // On a second device, a login of the same account replaces the first.
    Caller other(servers, servers.game.Port());
    EXPECT_TRUE(other.Ask("Test.second", identity).contains("err1"));
    EXPECT_NE(json::serialize(game.HearOut()).find("unline"), std::string::npos);
    identity["sessionkey"] = "guessed";
    identity["lang"] = int32_t(GlobalData::LanguageType::zh_CN);
    EXPECT_EQ(other.Ask("Test.third", identity).at("syserr"), "登录已失效，请重新登录") << "in the player's language";
}

/// A laptop that wakes up connects again by itself. It must not log out the device that the player uses now.
TEST(LocalServers, LetNobodyBeThrownOutByADeviceThatWasLeft)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    server::Local servers([] { return 1'000; }, {});
    const json::object login = servers.accounts.LogIn("anna", "secret");
    const auto begin = [&] {
        json::object identity { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" } };
        identity["dsessionkey"] = Caller(servers, servers.world.Port()).Ask("World.servers", identity).at("dsessionkey");
        return identity;
    };
    const auto enters = [&](Caller& line, const json::object& identity) { return !line.Ask("Main.test", identity).contains("syserr"); };
    const json::object laptop = begin(), phone = begin();
    Caller first(servers, servers.game.Port()), second(servers, servers.game.Port()), again(servers, servers.game.Port());
    EXPECT_TRUE(enters(first, laptop));
    EXPECT_TRUE(enters(second, phone));
    EXPECT_FALSE(enters(again, laptop));
    EXPECT_TRUE(enters(second, phone));
    EXPECT_TRUE(enters(again, begin())) << "who has logged in there anew";

    json::object cover = begin(); // the start screen stays open while the phone is used
    Caller third(servers, servers.game.Port()), last(servers, servers.game.Port());
    EXPECT_TRUE(enters(third, begin()));
    cover["dsessionkey"] = Caller(servers, servers.world.Port()).Ask("World.enterZone", cover).at("dsessionkey");
    EXPECT_TRUE(enters(last, cover));
}

/// After a silent minute, what a client has sent on the connections that it gave up may arrive last.
TEST(LocalServers, LetAClientComeBackBesideItsOwnLostConnections)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    server::Local servers([] { return 1'000; }, {});
    const json::object login = servers.accounts.LogIn("anna", "secret");
    const json::object identity { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" },
        { "dsessionkey", "7" } };
    Caller lost(servers, servers.game.Port()), again(servers, servers.game.Port()), late(servers, servers.game.Port());
    lost.Ask("Main.test", identity);
    again.Ask("Main.test", identity); // the same request once more
    again.Ask("Main.socket_hold_link", identity);
    EXPECT_TRUE(lost.HearOut().empty());
    late.Ask("Main.test", identity);
    EXPECT_FALSE(again.Ask("Main.socket_hold_link", identity).contains("syserr"));
    EXPECT_TRUE(late.HearOut().empty());
    EXPECT_TRUE(servers.players.Find("anna").IsHere());
}

/// Otherwise all accounts that a client has used would stay visible in the town until the servers end.
TEST(LocalServers, SeeWhoeverLeavesForAnotherAccountOnTheSameConnection)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    server::Local servers([] { return 1'000; }, {});
    Caller line(servers, servers.game.Port());
    for (const char* name : { "anna", "ben" }) {
        const json::object login = servers.accounts.LogIn(name, "secret");
        line.Ask("Main.test", { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" } });
    }
    EXPECT_TRUE(servers.players.Find("ben").IsHere());
    EXPECT_FALSE(servers.players.Find("anna").IsHere());

    const json::object other = servers.accounts.LogIn("anna", "secret");
    const json::object nowhere { { "openid", other.at("uid") }, { "sessionkey", other.at("sessionkey") }, { "zoneid", "9" } };
    EXPECT_TRUE(line.Ask("Main.test", nowhere).contains("syserr"));
    servers.accounts.Renew("ben", "lantern");
    EXPECT_TRUE(line.Ask("Main.socket_hold_link", {}).contains("syserr")) << "still plays ben, who has another password";
}

/// A reply may be lost with its connection, without the client repeating the request, as when a potion was used on the way into a tunnel.
/// The next reply must contain the change.
TEST(LocalServers, TellAgainWhatWentToABrokenConnection)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    int64_t now = 1'000;
    server::Local servers([&now] { return now; }, {});
    const json::object login = servers.accounts.LogIn("anna", "secret");
    json::object wish { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" }, { "roleId", 1001 },
        { "name", "Anna" } };
    const auto goldIn = [](const json::object& reply) { return reply.contains("user") ? reply.at("user").at("gold").to_number<int>() : 0; };
    const auto ask = [&wish](Caller& line) { return line.Ask("Main.socket_hold_link", wish); };
    Caller line(servers, servers.game.Port());
    line.Ask("Main.test", wish);
    servers.players.Find("anna").Record("user")["gold"] = 77;
    EXPECT_EQ(goldIn(ask(line)), 77);
    EXPECT_EQ(goldIn(ask(line)), 0) << "it is known";
    Caller next(servers, servers.game.Port());
    EXPECT_EQ(goldIn(ask(next)), 77);

    now += 60; // the client repeats the same request, as that reply was lost, too
    Caller last(servers, servers.game.Port());
    const json::object again = ask(last);
    EXPECT_EQ(goldIn(again), 77);
    EXPECT_EQ(again.at("serverTime"), now);
}

/// A stranger can easily guess openids, which count up, and signatures, which are times.
TEST(LocalServers, TellAStrangerNothingAndKeepNothingOfWhatOneAsks)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    server::Local servers([] { return 1'000; }, {});
    const json::object login = servers.accounts.LogIn("anna", "secret");
    const json::object identity { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "1" } };
    json::object guess = identity;
    guess["sessionkey"] = "guessed";
    for (const bool isFirst : { true, false }) {
        Caller stranger(servers, servers.game.Port()), anna(servers, servers.game.Port());
        if (isFirst)
            EXPECT_TRUE(stranger.Ask("Main.test", guess).contains("syserr"));
        EXPECT_TRUE(anna.Ask("Main.test", identity).contains("newuser"));
        EXPECT_TRUE(stranger.Ask("Main.test", guess).contains("syserr"));
    }
    servers.asked.clear();
    EXPECT_TRUE(Caller(servers, servers.game.Port()).Ask(std::string(100'000, 'n'), guess).contains("err1"));
    EXPECT_TRUE(servers.asked.empty()) << "long names would fill the memory";
}

TEST(LocalServers, KeepAccountsApart)
{
    server::Accounts accounts;
    const auto ask = [&](http::Values values) { return accounts.Answer({ "/accounts", std::move(values), "" }); };
    const auto code = [&](http::Values values) {
        const json::object reply = ask(std::move(values));
        return reply.contains("code") ? reply.at("code").as_int64() : 0;
    };
    EXPECT_TRUE(ask({ { "api", "User2.register" }, { "username", "anna" }, { "password", "secret" } }).contains("sessionkey"));
    EXPECT_EQ(code({ { "api", "User2.register" }, { "username", "anna" }, { "password", "another" } }), 1009);
    ask({ { "api", "User2.register" }, { "username", "carl" }, { "password", "secret" } });
    for (int time : { 1, 2 }) { // the client repeats the request, as the first reply was lost
        EXPECT_TRUE(ask({ { "api", "User2.register" }, { "username", "bert" }, { "password", "secret" } }).contains("sessionkey")) << time;
        EXPECT_TRUE(ask({ { "api", "User2.changePass" }, { "username", "carl" }, { "password", "secret" }, { "password2", "better" } })
                .contains("sessionkey"))
            << time;
    }
    EXPECT_EQ(code({ { "api", "User2.login" }, { "username", "anna" }, { "password", "another" } }), 1005);
    const json::object visitor = ask({ { "api", "User2.register1" } });
    EXPECT_TRUE(ask({ { "api", "User2.login" }, { "username", std::string(visitor.at("username").as_string()) },
                        { "password", std::string(visitor.at("password").as_string()) } })
            .contains("YK"));

    for (const char* name : { "\xFF\xFE"
                              "abcdef",
             "anna\xE2\x80\x8B", "anna\n" })
        EXPECT_EQ(code({ { "api", "User2.register" }, { "username", name }, { "password", "secret" } }), 1014);
    EXPECT_EQ(code({ { "api", "User2.register" }, { "username", "dora" }, { "password", "灯笼2345" } }), 1015) << "lantern12345";

    // A name can be registered again after a change of name, but gets new player data.
    std::set<std::string> players;
    const auto enter = [&](const json::object& login) {
        players.insert(accounts.WhoIs(login.at("uid").as_string().c_str(), login.at("sessionkey").as_string().c_str()).value());
    };
    enter(visitor);
    const json::value& name = visitor.at("username");
    EXPECT_TRUE(ask({ { "api", "User2.changeName" }, { "username", name.as_string().c_str() },
                        { "password", visitor.at("password").as_string().c_str() }, { "username2", "clara" }, { "password2", "secret" } })
            .contains("sessionkey"));
    for (const char* next : { name.as_string().c_str(), "visitor6", "anna@2" })
        enter(ask({ { "api", "User2.register" }, { "username", next }, { "password", "secret" } }));
    enter(ask({ { "api", "User2.register1" } }));
    EXPECT_EQ(players.size(), 5);
    EXPECT_FALSE(players.contains("anna@2")) << "Anna's in the second zone";

    // An account that was registered by phone may release the number and bind it again. Nobody else can take it.
    const auto phone = [&code](const char* api, const char* name) {
        return code({ { "api", api }, { "username", name }, { "password", "secret" }, { "mobile", "13800138000" }, { "token", "1234" } });
    };
    for (const char* api : { "User2.register2", "User2.unBoundMobile", "User2.boundMobile" })
        EXPECT_EQ(phone(api, "13800138000"), 0) << api;
    EXPECT_EQ(phone("User2.boundMobile", "anna"), 1010);
}

namespace {

/// A device that sends requests to the account service of a world whose host passes on the verification codes.
struct Device {
    json::object Ask(http::Values values)
    {
        json::object reply = accounts.Answer({ "/accounts", std::move(values), "", cookies });
        for (const auto& cookie : accounts.Cookies()) {
            std::erase_if(cookies, [&](const auto& earlier) { return earlier.first == cookie.first; });
            cookies.push_back(cookie);
        }
        return reply;
    }
    int64_t LogIn(const std::string& password)
    {
        const json::object reply = Ask({ { "api", "User2.login" }, { "username", "anna" }, { "password", password } });
        return reply.contains("code") ? reply.at("code").as_int64() : 0;
    }
    bool Reset(const std::string& code)
    {
        return Ask({ { "api", "User2.resetPass" }, { "username", "anna" }, { "password", "another" }, { "token", code } })
            .contains("sessionkey");
    }

    server::Accounts& accounts;
    http::Values cookies {};
};

/// Accounts that are stored in a folder, and loaded again at each `Restart`.
struct KeptAccounts : testing::Test {
    KeptAccounts() { Restart(); }
    ~KeptAccounts() override
    {
        accounts.reset();
        archive.reset();
        std::filesystem::remove_all(folder);
    }

    void Restart()
    {
        accounts.reset();
        archive.reset();
        archive.emplace(folder / "players");
        accounts.emplace(&*archive);
        accounts->tellHost = [this](const std::string&, const std::string& code) { told = code; };
    }
    json::object Ask(const char* api, const std::string& name, const std::string& password = "secret")
    {
        return accounts->Answer({ "/accounts",
            { { "api", api }, { "username", name }, { "password", password }, { "password2", "another" }, { "email", name + "@x" } }, "" });
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("accounts-{}", getpid());
    std::optional<server::Archive> archive;
    std::optional<server::Accounts> accounts;
    std::string told;
};

struct Hosted : testing::Test {
    Hosted()
    {
        accounts.tellHost = [&](const std::string& name, const std::string& code) { told[name] = code; };
        annas.Ask({ { "api", "User2.register" }, { "username", "anna" }, { "password", "secret" } });
    }

    std::map<std::string, std::string> told;
    server::Accounts accounts;
    Device annas { accounts }, another { accounts }, cheats { accounts };
};

}

TEST_F(Hosted, ChangeALostPasswordOnlyWithTheCodeThatTheHostWasTold)
{
    const json::object before = annas.Ask({ { "api", "User2.login" }, { "username", "anna" }, { "password", "secret" } });
    std::string changed;
    accounts.changed = [&](const std::string& player) { changed = player; };
    EXPECT_EQ(another.Ask({ { "api", "User2.token" }, { "username", "anna" } }), json::object({ { "isWithHost", true } }))
        << "whoever asks isn't told";
    const std::string code = told["anna"];
    EXPECT_EQ(code.size(), 4) << "as many digits as the screens take";
    another.Ask({ { "api", "User2.token2" }, { "mobile", "555" } });
    EXPECT_FALSE(another.Reset(code == "1234" ? "1235" : "1234"));
    EXPECT_TRUE(told["555"] == code || !another.Reset(told["555"])) << "a code for another";
    EXPECT_FALSE(cheats.Reset(code)) << "somebody else's code";
    EXPECT_TRUE(another.Reset(code));
    EXPECT_FALSE(another.Reset(code)) << "it works once";
    EXPECT_EQ(changed, "anna") << "whoever is connected must log in again";
    EXPECT_FALSE(accounts.WhoIs(before.at("uid").as_string().c_str(), before.at("sessionkey").as_string().c_str()));
}

TEST_F(Hosted, NobodyIsHeldUpByWhatStrangersTry)
{
    constexpr int64_t wrong = 1005, wait = 1020;
    for (int i = 0; i < 60; ++i)
        EXPECT_EQ(cheats.LogIn("guess"), wrong);
    EXPECT_EQ(cheats.LogIn("secret"), wait) << "also the right one isn't looked at";
    EXPECT_EQ(annas.LogIn("secret"), 0) << "from a device that was logged in before";

    another.Ask({ { "api", "User2.token" }, { "username", "anna" } });
    const std::string code = told["anna"];
    for (int i = 0; i < 100; ++i)
        EXPECT_FALSE(cheats.Reset(code));
    for (int i = 0; i < 30; ++i) // this also floods the host's terminal
        Device { accounts }.Ask({ { "api", "User2.token" }, { "username", "anna" } });
    EXPECT_TRUE(another.Reset(code));
    accounts.Renew("anna", "lantern");
    EXPECT_EQ(annas.LogIn("secret"), wrong) << "whoever shall not play any more";
    for (int i = 0; i < 10; ++i)
        cheats.LogIn("guess");
    EXPECT_EQ(annas.LogIn("lantern"), 0) << "what the host has given, nobody disturbs";
    EXPECT_ANY_THROW(accounts.Renew("Anna", "lantern")) << "it would be another account";
}

/// The host may enter an address or number that belongs to a stranger's account. If that account got the new password, a friend would play
/// with it until its owner takes it back.
TEST_F(Hosted, GiveNobodyAStrangersAccount)
{
    const auto asks = [&](const char* name, const char* email) {
        return cheats.Ask({ { "api", "User2.register" }, { "username", name }, { "password", "secret" }, { "email", email } });
    };
    EXPECT_FALSE(asks("stranger", "clara").contains("sessionkey"));
    EXPECT_TRUE(asks("stranger", "clara@example.org").contains("sessionkey"));
    EXPECT_ANY_THROW(accounts.Renew("clara@example.org", "lantern"));
    accounts.Renew("clara", "lantern");
    EXPECT_TRUE(annas.Ask({ { "api", "User2.login" }, { "username", "clara" }, { "password", "lantern" } }).contains("sessionkey"));
}

/// Everybody can read the password of "known". It must work only on the host's machine, and strangers who try it mustn't lock out the host.
TEST_F(Hosted, OpenTheAccountsOfEachWorldOnlyToItsHost)
{
    const std::string lantern(server::Accounts::password), hosts = accounts.hostsPath = "/accounts/secret";
    const auto asks = [&](const std::string& path, const char* api, const std::string& password) {
        return accounts
            .Answer({ path,
                { { "api", api }, { "username", "known" }, { "password", password }, { "password2", "another" }, { "username2", "mine" },
                    { "email", "a@example.org" } },
                "" })
            .contains("sessionkey");
    };
    accounts.LogIn("known", lantern);
    for (const char* api : { "User2.login", "User.login", "User2.register", "User2.changePass", "User2.changeName" })
        EXPECT_FALSE(asks("/accounts", api, lantern)) << api;
    for (int i = 0; i < 200; ++i)
        EXPECT_FALSE(asks("/accounts", "User2.login", i % 2 == 0 ? lantern : "guess"));
    for (int i = 0; i < 50; ++i)
        EXPECT_TRUE(asks(hosts, "User2.login", lantern));
    accounts.Renew("known", "for a friend");
    EXPECT_TRUE(asks("/accounts", "User2.login", "for a friend"));
    EXPECT_FALSE(asks(hosts, "User2.login", lantern));
}

/// A login from a new device takes the server longer than anything else that strangers can request.
TEST_F(Hosted, EnterFromFewNewDevicesAtOnce)
{
    int entered = 0;
    for (int i = 0; i < 70; ++i)
        entered += Device { accounts }.LogIn("secret") == 0;
    EXPECT_EQ(entered, 60);
    EXPECT_EQ(annas.LogIn("secret"), 0);
}

/// Anybody may request a code for a number, which can be any text, such as one that looks like another account's key.
TEST_F(Hosted, NobodyLosesTriesToANumberThatLooksLikeTheirs)
{
    const json::object login = annas.Ask({ { "api", "User2.login" }, { "username", "anna" }, { "password", "secret" } });
    const std::string number = fmt::format("{} device", std::string_view(login.at("uid").as_string()));
    constexpr int64_t wrongCode = 1006;
    int guesses = 0;
    for (int i = 0; i < 25; ++i) {
        cheats.Ask({ { "api", "User2.token2" }, { "mobile", number } });
        guesses += cheats.Ask({ { "api", "User2.checkToken" }, { "mobile", number }, { "token", "wrong" } }).at("code") == wrongCode;
        if (i % 5 == 4)
            cheats.cookies.clear();
    }
    EXPECT_EQ(guesses, 20) << "otherwise somebody would find the code of a friend's number";
    annas.Ask({ { "api", "User2.token" }, { "username", "anna" } });
    EXPECT_TRUE(annas.Reset(told["anna"]));
}

/// A code has four digits, and many passwords are birthdays. Attempts must be counted over months, as friends start their world anew each
/// evening.
TEST_F(KeptAccounts, LeaveStrangersFewTriesWithAnAccount)
{
    constexpr int64_t wrongCode = 1006, wrongPassword = 1005;
    http::Values annas;
    int32_t codes = 0, passwords = 0;
    for (int32_t start = 0; start < 25; ++start) {
        Restart();
        Device friends { *accounts, annas };
        if (start == 0)
            friends.Ask({ { "api", "User2.register" }, { "username", "anna" }, { "password", "secret" } });
        annas = friends.cookies;
        for (int32_t i = 0; i < 5; ++i) {
            Device cheat { *accounts };
            passwords += cheat.LogIn("010203") == wrongPassword;
            cheat.Ask({ { "api", "User2.token" }, { "username", "anna" } });
            const json::object reply = cheat.Ask({ { "api", "User2.checkToken" }, { "username", "anna" }, { "token", "none" } });
            codes += reply.at("code") == wrongCode;
        }
        EXPECT_EQ(friends.LogIn("secret"), 0);
        friends.Ask({ { "api", "User2.token" }, { "username", "anna" } });
        EXPECT_EQ(friends.Ask({ { "api", "User2.checkToken" }, { "username", "anna" }, { "token", told } }), json::object());
    }
    EXPECT_EQ(codes, 10);
    EXPECT_EQ(passwords, 60);
}

TEST(LocalServers, TakeFewNewAccountsInADay)
{
    server::Accounts accounts;
    accounts.tellHost = [](const std::string&, const std::string&) { };
    const auto ask = [&](const char* api, int number) {
        return accounts.Answer(
            { "/accounts", { { "api", api }, { "username", fmt::format("anna{}", number) }, { "password", "secret" } }, "" });
    };
    int made = 0;
    for (int i = 0; i < 30; ++i)
        made += ask("User2.register", i).contains("sessionkey") ? 1 : 0;
    Device cheats { accounts }; // a device on which one of the new accounts has logged in
    for (int i = 0; i < 100; ++i)
        made += cheats.Ask({ { "api", "User2.register1" } }).contains("sessionkey") ? 1 : 0;
    EXPECT_EQ(made, 100);
    EXPECT_TRUE(ask("User2.register", 200).contains("isWithHost")) << "waiting helps nobody";
    EXPECT_TRUE(ask("User2.login", 0).contains("sessionkey"));
    accounts.hostsPath = "/accounts/secret";
    EXPECT_TRUE(accounts.Answer({ accounts.hostsPath, { { "api", "User2.register1" } }, "" }).contains("sessionkey"))
        << "whoever plays on the host's own machine";
}

/// Otherwise somebody could make an account of a friend's name, stay connected, and play on when the friend makes it again.
TEST(LocalServers, EndTheLoginsOfAccountsThatMakeRoom)
{
    server::Accounts accounts;
    std::vector<std::string> ended;
    accounts.tellHost = [](const std::string&, const std::string&) { };
    accounts.hasRole = [](const std::string& player) { return player == "bert"; };
    accounts.changed = [&](const std::string& player) { ended.push_back(player); };
    accounts.unused = {};
    for (const char* name : { "anna", "bert", "carl", "dora" })
        accounts.Answer({ "/accounts", { { "api", "User2.register" }, { "username", name }, { "password", "secret" } }, "" });
    EXPECT_EQ(ended, std::vector<std::string> { "anna" });
}

/// New accounts and restarts of the world must not increase the number of accounts that can be registered.
TEST_F(KeptAccounts, KeepAnybodyFromMakingMoreAndMoreOthers)
{
    std::vector<http::Values> devices(70); // nobody has logged in on these yet
    int made = 0;
    for (int start = 0; start < 3; ++start) {
        Restart();
        for (const http::Values& cookies : std::vector(devices))
            for (int i = 0; i < 3; ++i) {
                Device device { *accounts, cookies };
                if (!device.Ask({ { "api", "User2.register1" } }).contains("sessionkey"))
                    continue;
                devices.push_back(device.cookies);
                ++made;
            }
        EXPECT_EQ(made, 100);
    }
    accounts->Renew("anna", "from the host"); // the host can add as many accounts as friends need
    accounts->Renew("visitor1", "from the host");
    EXPECT_TRUE(Device { *accounts }.Ask({ { "api", "User2.register1" } }).contains("sessionkey")) << "in place of the host's guest";
    EXPECT_FALSE(Device { *accounts }.Ask({ { "api", "User2.register1" } }).contains("sessionkey"));
}

/// PayerOf is called before any budget is checked, so many cookies in a request must not slow it down.
TEST(LocalServers, LookAtFewCookies)
{
    server::Accounts accounts;
    for (int i = 0; i < 60; ++i)
        accounts.LogIn(fmt::format("anna{}", i), "secret");
    const http::Query query { "/news", {}, "", http::Values(4000, { "", "" }) };
    const double begun = ThreadTime();
    for (int i = 0; i < 500; ++i)
        EXPECT_EQ(accounts.PayerOf(query), Budget::strangers);
    EXPECT_LT(ThreadTime() - begun, 5);
}

/// After months a world has thousands of accounts. A change of one must not write all of them, or else somebody who changes many could keep
/// all others from logging in.
TEST_F(KeptAccounts, AreWrittenOneByOne)
{
    constexpr int many = 500;
    const auto written = [this] { return std::filesystem::file_size(folder / "players/players.db-wal"); };
    for (int i = 0; i < many; ++i)
        accounts->LogIn(fmt::format("anna{}", i), "secret");
    Restart();
    Ask("User2.login", "anna7");
    const uintmax_t before = written();
    EXPECT_TRUE(Ask("User2.changePass", "anna7").contains("sessionkey"));
    EXPECT_LE(written() - before, 20'000);
    for (int i = 0; i < 30; ++i)
        EXPECT_TRUE(Ask("User2.changePass", fmt::format("anna{}", 10 + i)).contains("sessionkey")) << "somebody else's keep nobody waiting";
    Restart();
    EXPECT_TRUE(Ask("User2.login", "anna7", "another").contains("sessionkey"));
    EXPECT_TRUE(Ask("User2.login", "anna8").contains("sessionkey"));
}

/// When a client disconnects and its player can't be saved, the error must not end the servers for everybody.
TEST(LocalServers, GoOnWhenSomebodyLeavesWhoCanNotBeSaved)
{
    MsgCoder::token = MsgCoder::publicKey = "abcdef";
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("full-{}", getpid());
    {
        server::Local servers([] { return 1'000; }, { .players = folder });
        const json::object login = servers.accounts.LogIn("anna", "secret");
        std::optional<FullDisk> full(std::in_place);
        {
            Caller cheat(servers, servers.game.Port());
            const json::object wish { { "openid", login.at("uid") }, { "sessionkey", login.at("sessionkey") }, { "zoneid", "2" } };
            EXPECT_TRUE(cheat.Ask("Main.test", wish).contains("err"));
        }
        for (int i = 0; i < 100; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            EXPECT_NO_THROW(servers.Poll());
        }
        full.reset();
    }
    std::filesystem::remove_all(folder);
}

/// Changes that can't be saved are undone. The account "known" still works only for the host afterwards, as everybody can read its
/// password.
TEST_F(KeptAccounts, AreAsBeforeWhenTheDiskWasFull)
{
    accounts->hostsPath = "/accounts/secret";
    accounts->LogIn("known", std::string(server::Accounts::password));
    Ask("User2.register", "anna");
    {
        const FullDisk full;
        for (const char* time : { "first", "second" }) // the name doesn't count as taken after the first attempt
            EXPECT_EQ(Ask("User2.register", "bert").at("code"), 1019) << time;
        accounts->changed = [](const std::string&) { ADD_FAILURE() << "somebody's login ends though the password stays"; };
        EXPECT_EQ(Ask("User2.changePass", "anna").at("code"), 1019);
        accounts->changed = {};
    }
    for (const char* when : { "at once", "after a start" }) {
        EXPECT_TRUE(Ask("User2.login", "anna").contains("uid")) << when;
        EXPECT_TRUE(Ask("User2.register", "bert").contains("uid")) << when;
        EXPECT_TRUE(Ask("User2.login", "known", std::string(server::Accounts::password)).contains("err")) << when;
        Restart();
        accounts->LogIn("known", std::string(server::Accounts::password));
    }
}

/// Many connections may use up all files that the process may open, so that an account can't be saved for a while.
TEST_F(KeptAccounts, AreAllThereAfterNoFileCouldBeOpened)
{
    std::set<std::string> names { "anna", "carla" };
    Ask("User2.register", "anna");
    rlimit usual {};
    getrlimit(RLIMIT_NOFILE, &usual);
    const rlimit none { 0, usual.rlim_max };
    setrlimit(RLIMIT_NOFILE, &none);
    if (Ask("User2.register", "berta").contains("uid"))
        names.insert("berta");
    setrlimit(RLIMIT_NOFILE, &usual);
    Ask("User2.register", "carla");
    Restart();
    for (const std::string& name : names)
        EXPECT_TRUE(Ask("User2.login", name).contains("uid")) << name;
}

/// Earlier versions kept all accounts in one file.
TEST_F(KeptAccounts, AreTakenOverFromEarlierVersionsWholeOrNotAtAll)
{
    const std::filesystem::path old = folder / "accounts.json";
    json::array rows;
    for (int i = 1; i <= 300; ++i) // the password is "secret"
        rows.push_back({ { "player", fmt::format("anna{}", i) }, { "name", fmt::format("Anna{}", i) },
            { "openid", std::to_string(10'000 + i) }, { "salt", "salt" }, { "password", "by chance " + digest::Sha256("saltsecret") },
            { "sessionkey", fmt::format("key{}", i) }, { "mobile", "" }, { "email", fmt::format("{}@x", i) }, { "visitor", i == 7 } });
    store::Replace(old, json::serialize(rows));
    archive->Write({ { 1, server::Archive::State, "user", "[]" } });
    archive->KeepCopy(1, 0);
    {
        const FullDisk full(60'000); // enough for some of the accounts
        EXPECT_ANY_THROW(Restart());
    }
    for (const char* time : { "first", "second", "third" }) {
        Restart();
        EXPECT_EQ(accounts->WhoIs("10300", "key300"), "anna300") << time;
        EXPECT_TRUE(Ask("User2.login", "7@x").contains("YK")) << time << ": a guest stays one";
    }
    accounts.reset();
    archive.reset();
    std::filesystem::remove(folder / "players/players.db");
    Restart(); // from an earlier copy, as the disk had no room for another one
    EXPECT_TRUE(Ask("User2.login", "7@x").contains("uid")) << "whoever makes an account of that name has the heroes";
    EXPECT_EQ(Ask("User2.register", "berta").at("uid"), "10301");
}

TEST_F(KeptAccounts, LeadToThePlayersOfLostOnes)
{
    store::Replace(folder / "accounts.json", "[{");
    try {
        Restart();
        ADD_FAILURE() << "a damaged file counts as none";
    } catch (const std::exception& error) {
        EXPECT_NE(std::string(error.what()).find("delete it"), std::string::npos) << "nobody has to give up the heroes";
    }
    std::filesystem::remove(folder / "accounts.json");
    Restart();
    accounts->hasPlayed = [](const std::string& name) { return name == "anna" || name == "visitor1"; };
    const auto enter = [&](const char* api, const char* name) {
        const json::object login = Ask(api, name);
        return accounts->WhoIs(login.at("uid").as_string().c_str(), login.at("sessionkey").as_string().c_str()).value();
    };
    EXPECT_EQ(enter("User2.register1", ""), "visitor2") << "a guest is somebody new";
    EXPECT_EQ(enter("User2.register", "anna"), "anna");
    EXPECT_EQ(enter("User2.register", "visitor1"), "visitor1");
}

/// On a full disk, the server can't note that a battle is over. The next match must not count it as lost.
TEST_F(GameTest, WhoBeginsAMatchLosesNoneWhoseBattleServerIsNoMore)
{
    server::Player& known = client.game.Find("known");
    client.servers.Act(known, "Main.test", { { "name", "Anna" }, { "roleId", 1001 } });
    const auto played = [&] { return client.servers.Act(known, "LadderHigh.open", {}).at("highladder").at("gametimes"); };
    const json::value before = played();
    for (const char* room : { "earlier", "next" })
        EXPECT_EQ(client.servers.Act(known, "LadderHigh.battleBegin", { { "unique_code", room } }).at("ok"), 1);
    EXPECT_EQ(played(), before);
}

/// Players of earlier versions have no list of earlier matches. Their first match after an update must work.
TEST_F(GameTest, MatchesGoOnInWorldsOfEarlierVersions)
{
    server::Player& known = client.game.Find("known");
    client.servers.Act(known, "Main.test", { { "name", "Anna" }, { "roleId", 1001 } });
    client.servers.Act(known, "LadderHigh.battleBegin", { { "unique_code", "earlier" } });
    known.Notes("earlier matches") = json::object();
    EXPECT_EQ(client.servers.Act(known, "LadderHigh.battleBegin", {}).at("ok"), 1);
    EXPECT_EQ(known.Notes("earlier matches"), json::object({ { "1v1_3P", json::array { "earlier" } } }));
}

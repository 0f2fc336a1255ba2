#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/local.h"
#include "servers/tests/gametest.h"
#include "testing/ordinarylife.h"

#include <deque>

namespace {

/// A world whose servers end each evening, as the host closes the game.
class Evenings : public testing::Test {
protected:
    /// An account, and what its device knows.
    struct Somebody {
        std::string name, password = "secret", zone = "1";
        http::Values cookies {};
    };

    Evenings()
    {
        tables::UseSource();
        Start();
    }
    ~Evenings() override
    {
        servers.reset();
        std::filesystem::remove_all(folder);
    }

    void Start()
    {
        servers.reset();
        servers.emplace([this] { return now; }, settings);
        settings.web = servers->web.Port(); // logins name the address of the website
        ++settings.salt;
        servers->accounts.tellHost = [this](const std::string& name, const std::string& code) { codes[name] = code; };
    }

    /// Sends a request to the account service.
    json::object Ask(Somebody& who, const char* api, http::Values values = {})
    {
        values.insert(values.end(), { { "api", api }, { "username", who.name }, { "password", who.password } });
        const json::object reply = servers->accounts.Answer({ "/accounts", std::move(values), "", who.cookies });
        const http::Values cookies = servers->accounts.Cookies();
        who.cookies.insert(who.cookies.begin(), cookies.begin(), cookies.end()); // the first of a name counts
        return reply;
    }

    /// Registers an account, or a guest if there is no name.
    Somebody& Register(const std::string& name, const std::string& zone = "1")
    {
        Somebody& who = people.emplace_back(name, "secret", zone);
        const json::object made = Ask(who, name.empty() ? "User2.register1" : "User2.register");
        EXPECT_TRUE(made.contains("uid")) << json::serialize(made);
        who.name = values::TextIn(made, "username");
        who.password = values::TextIn(made, "password", who.password);
        return who;
    }

    /// Does what a client does up to the town or the choice of a role, and returns all answers.
    json::object LogIn(Somebody& who, const json::object& role = {})
    {
        json::object entered = Ask(who, "User2.login");
        const json::object login { { "openid", entered["uid"] }, { "sessionkey", entered["sessionkey"] }, { "zoneid", who.zone } };
        json::object list = servers->zones.Answer("World.servers", login, 1), zone = servers->zones.Answer("World.enterZone", login, 1);
        json::object all = servers->players.Ask(PlayerOf(who), "Main.test", role).reply;
        for (json::object* reply : { &list, &zone })
            reply->erase("dsessionkey"); // the number of this login
        if (all.contains("newuser")) { // nothing is kept of somebody without a role
            zone.erase("uid");
            list.erase("lastzone");
        }
        all.insert({ { "login", std::move(entered) }, { "list", std::move(list) }, { "zone", std::move(zone) } });
        return all;
    }
    server::Player& PlayerOf(Somebody& who)
    {
        const json::object entered = Ask(who, "User2.login");
        return servers->players.Find(servers->zones.PlayerOf(
            { { "openid", entered.at("uid") }, { "sessionkey", entered.at("sessionkey") }, { "zoneid", who.zone } }));
    }
    void ChooseRole(Somebody& who) { EXPECT_TRUE(LogIn(who, { { "name", who.name }, { "roleId", 1001 } }).contains("user")) << who.name; }

    /// Ends the servers and starts them again. Everybody's login must be answered as before.
    void Restart()
    {
        std::vector<json::object> before;
        for (Somebody& who : people) {
            LogIn(who); // the first login of a day changes the player
            before.push_back(LogIn(who));
        }
        Start();
        for (size_t i = 0; i < before.size(); ++i) {
            const json::object after = LogIn(people[i]);
            std::vector<std::string> changed;
            for (const auto& [key, value] : before[i])
                if (const json::value* later = after.if_contains(key); !later || *later != value)
                    changed.push_back(fmt::format("{}: {}", std::string_view(key), json::serialize(value).substr(0, 200)));
            EXPECT_TRUE(changed.empty()) << people[i].name << " had before the start\n  " << values::Join(changed, "\n  ");
        }
    }

    World world;
    const RunningWorld running { world };
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("evenings-{}", getpid());
    int64_t now = 1'700'000'000;
    server::Local::Settings settings { .players = folder };
    std::map<std::string, std::string> codes; // which the host was shown, by account
    std::deque<Somebody> people;
    std::optional<server::Local> servers;
};

}

/// Somebody plays every day, while others only look in, choose a role some days later, forget their password or play as guests.
TEST_F(Evenings, LeaveEverybodyWhatIsTheirs)
{
    Somebody& anna = Register("anna");
    ChooseRole(anna);
    ChooseRole(Register("bert", "2"));
    ChooseRole(Register(""));
    std::vector<Somebody*> undecided;
    for (int i = 0; i < 8; ++i)
        LogIn(*undecided.emplace_back(&Register(fmt::format("carla{}", i))));
    for (size_t day = 0; PlayerOf(anna).Has("lv") < 30; ++day) {
        OrdinaryLife(servers->players, PlayerOf(anna)).Visit();
        if (day == 1) {
            Somebody& bert = people[1];
            Ask(bert, "User2.token");
            bert.password = "another";
            EXPECT_TRUE(Ask(bert, "User2.resetPass", { { "token", codes[bert.name] } }).contains("sessionkey"));
            ChooseRole(Register("")); // on the device of the first guest, whose login was deleted there
        }
        if (day > 0 && day < undecided.size())
            ChooseRole(*undecided[day]);
        Restart();
        now += 86'400;
    }
}

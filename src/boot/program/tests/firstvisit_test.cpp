#include "boot/program/firstvisit.h"
#include "boot/program/gamefolder.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "game/func.h"
#include "platform/store/folder.h"
#include "sdk/sdk.h"
#include "servers/archive.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <cstdlib>

namespace {

/// The home directory of somebody who has played an earlier version, which stored the logins of all servers together.
class FirstVisitTest : public testing::Test {
protected:
    FirstVisitTest()
    {
        setenv("HOME", home_.Get<store::Folder>().Path().c_str(), 1);
        In(gamefolder::Make(gamefolder::Usual(), "device"), [] {
            Prefs().Set("gameFrameRate", 60);
            SDK::addHistory("anna", "of her own world");
            SDK::addHistory("visitor9", "nobody knows");
            SDK::MarkGuest("visitor9", true);
            Secrets().Set(Func::GetGamePrefsSessionKey(), "of the last login");
            Prefs().Set("OpenId", "10009");
            Prefs().Set("WorldIP", "game.example.org");
            Prefs().Set("WorldPort", "6001");
        });
    }
    ~FirstVisitTest() override { setenv("HOME", usual_.c_str(), 1); }

    static void In(const std::filesystem::path& device, const std::function<void()>& act)
    {
        std::optional<RunningWorld> running;
        World world;
        running.emplace(world);
        world.Get<store::Folder>().Use(device, gamefolder::OfFirstWindow(device));
        act();
    }

    /// Visits these servers for the first time. Returns the accounts and passwords that the game then has for them, such as
    /// "visitor9:nobody knows".
    static std::string LoginsAt(const std::string& servers)
    {
        const auto folder = gamefolder::Elsewhere(servers);
        BeginFirstVisit(folder, servers);
        std::string logins;
        In(folder / "device", [&] {
            EXPECT_EQ(Prefs().Get("gameFrameRate", 30), 60) << servers;
            for (const auto& [name, password] : SDK::getHistory())
                logins += name + ":" + password;
            EXPECT_EQ(SDK::currentPassword().empty(), logins.empty()) << servers;
        });
        return logins;
    }

private:
    World home_;
    const std::string usual_ = std::getenv("HOME") ? std::getenv("HOME") : "";
};

}

TEST_F(FirstVisitTest, BringsSettingsAndOnlyTheLoginsOfTheseServers)
{
    const std::string servers = "game.example.org,game.example.org:6001";
    const auto own = gamefolder::Make(gamefolder::Usual(), "servers") / "players";
    std::optional<server::Archive> world(own);
    world->Write({ { 0, server::Archive::Account, "10001", R"({ "sessionkey": "of the last login" })" } });
    for (const char* when : { "open", "closed" }) {
        EXPECT_EQ(LoginsAt(servers), "") << "it was for this device's own world, which is " << when;
        std::filesystem::remove_all(gamefolder::Elsewhere(""));
        world.reset();
    }
    std::filesystem::remove_all(own);

    EXPECT_EQ(LoginsAt("evil.example.org,evil.example.org:6001"), "");
    EXPECT_EQ(LoginsAt("evil.example.org,game.example.org:6001"), "") << "they only name that world";
    EXPECT_EQ(LoginsAt(servers), "visitor9:nobody knows");
    EXPECT_EQ(LoginsAt("game.example.org:81,game.example.org:6001"), "") << "the last login has its place already";
}

/// Nobody knows a guest's password, and only a terminal could name the folder that has it.
TEST_F(FirstVisitTest, AWorldKeepsItsLoginsWhenItsPortsChange)
{
    const auto visit = [](const std::string& servers, const std::string& mark) {
        const auto folder = gamefolder::Elsewhere(servers);
        FollowServers(folder, mark);
        BeginFirstVisit(folder, servers);
        std::string latest;
        In(folder / "device", [&] { latest = SDK::latestAccount(); });
        return latest;
    };
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:2", "ours"), "");
    In(gamefolder::Elsewhere("127.0.0.1,127.0.0.1:6001,127.0.0.1:2") / "device", [] { SDK::addHistory("visitor3", "by chance"); });
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:4", "another world's"), "");
    EXPECT_EQ(visit("127.0.0.1,example.org:2", "ours"), "") << "another host";
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:3", "ours"), "visitor3");
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:3", "ours"), "visitor3") << "the second time";
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:2", "ours"), "visitor3") << "and back, or with an old client.json";
    std::filesystem::remove_all(gamefolder::Elsewhere("127.0.0.1,127.0.0.1:6001,127.0.0.1:3"));
    EXPECT_EQ(visit("127.0.0.1,127.0.0.1:6001,127.0.0.1:2", "ours"), "") << "somebody has deleted it";
}

/// Somebody who plays as a guest in the second window may open only one on the next day.
TEST_F(FirstVisitTest, WindowsShareTheirAccountsButNotTheLastLogin)
{
    const auto first = gamefolder::Usual() / "device", second = first / "window-2/device", third = first / "game-2";
    const auto accounts = [](const std::filesystem::path& device) {
        std::string found;
        In(device, [&] {
            for (const auto& [name, password] : SDK::getHistory())
                found += fmt::format("{}{}:{}, ", SDK::IsGuest(name) ? "guest " : "", name, password);
            found += "latest " + SDK::latestAccount();
        });
        return found;
    };
    gamefolder::Make(first, "game-2");
    store::Credentials old(third); // as earlier versions kept it
    old.Set("account carla", "of old");
    In(first, [&] { SDK::shareHistory(third); });
    EXPECT_EQ(accounts(second), "anna:of her own world, carla:of old, guest visitor9:nobody knows, latest ");
    In(second, [] {
        SDK::addHistory("visitor8", "by chance");
        SDK::MarkGuest("visitor8", true);
        SDK::removeHistory("anna");
    });
    EXPECT_EQ(accounts(first), "carla:of old, guest visitor8:by chance, guest visitor9:nobody knows, latest visitor9");
    In(first, [] { SDK::removeHistory("visitor8"); });
    EXPECT_EQ(accounts(second), "carla:of old, guest visitor9:nobody knows, latest ");
    EXPECT_EQ(gamefolder::OfOtherWindows(second).size(), 2u) << "the game finds both at its next start";
}

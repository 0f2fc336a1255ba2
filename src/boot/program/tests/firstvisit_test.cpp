#include "boot/program/firstvisit.h"
#include "boot/program/gamefolder.h"
#include "core/game/func.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "platform/store/folder.h"
#include "sdk/sdk.h"
#include "servers/archive.h"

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
        world.Get<store::Folder>().Use(device);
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

#include "core/gamevo.h"
#include "data/ports/guild.h"
#include "platform/ui/templates.h"
#include "sdk/uservo.h"
#include "testing/ports.h"
#include "ui/framework/maincontroller.h"
#include "ui/framework/uicontroller.h"

namespace {

/// A player in town and connected, who asks for the guild's hall.
class GuildHall : public PortsTest {
protected:
    void Ask(const std::string& account)
    {
        const json::object login = client.servers.accounts.LogIn(account, "secret");
        UserVO::openid = json::value_to<std::string>(login.at("uid"));
        UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
        UserVO::zoneid = "1";
        GameVO::Port = client.servers.game.Port();
        bool isThere = false;
        SocketController::connectGame([&](auto&) { isThere = true; });
        client.PassUntil([&] { return isThere; });
        GameVO::status = GameVO::GameStatus::InGame;
        Enter(account);
        DataPort::guild->UserMember.Clear(); // not known yet
        for (const char* screen : { "GuildMember", "GuildList" })
            if (!templates.Has(screen))
                templates.LoadText(screen, fmt::format("<UIView name='{}' duration='0'/>", screen));
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(1);
        EXPECT_FALSE(MainController::OpenUI("GuildMember"));
        client.Pass(1);
    }
};

}

TEST_F(GuildHall, ShowsTheListOfGuildsToWhoHasNone)
{
    Ask("anna");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GuildList"));
    EXPECT_FALSE(UIViewManager::FindPanel("GuildMember"));
    EXPECT_EQ(DataPort::guild->userGuildList.All().size(), 1u);
}

TEST_F(GuildHall, OpensToWhoWasLetInMeanwhile)
{
    Ask("known");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GuildMember"));
}

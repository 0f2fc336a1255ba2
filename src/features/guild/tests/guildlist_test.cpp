#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/guild/screens/guildlist.h"
#include "features/guild/server/guilds.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

namespace {

/// A connected player in town who opens the guild's hall.
class GuildHall : public PortsTest {
protected:
    void Ask(const std::string& account)
    {
        client.SignIn(account);
        ASSERT_TRUE(client.Connect());
        Enter(account);
        DataPort::user->data->lv = 30; // guilds are open
        DataPort::guild->UserMember.Clear(); // the server hasn't sent the player's guild yet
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
    EXPECT_EQ(DataPort::guild->userGuildList.All().size(), 5u);
}

TEST_F(GuildHall, OpensToWhoWasLetInMeanwhile)
{
    Ask("known");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GuildMember"));
}

TEST_F(GuildHall, LeadsOnToItsScreensWhileItIsOpen)
{
    Ask("known");
    const Any jump = New<GuildJumpVo>(GuildJumpVo { "GuildScienceList", {} });
    EXPECT_TRUE(MainController::OpenUI("GuildMember", { .data = jump }));
    client.Pass(1);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GuildScienceList"));
    EXPECT_TRUE(UIViewManager::HasPanelActiv("GuildMember"));
    MainController::CloseUI("GuildScienceList");
    client.Pass(1);
    EXPECT_TRUE(MainController::OpenUI("GuildMember"));
    client.Pass(1);
    EXPECT_FALSE(UIViewManager::HasPanelActiv("GuildScienceList")) << "a jump leads there once";
}

TEST_F(GuildHall, ListsMoreGuildsAsItIsRead)
{
    server::Player& anna = client.game.Find("anna");
    guilds::Guild::All(anna); // creates the residents' guilds
    json::object copy = *anna.AllShared("guild").at(21);
    for (int32_t id = 100; id < 160; ++id) {
        copy["record"].as_object()["id"] = id;
        anna.Shared("guild", id) = copy;
    }
    Ask("anna");
    EXPECT_EQ(DataPort::guild->userGuildList.All().size(), 50u);
    Guild_List::instance()->tbView->ReloadData(45);
    client.Pass(1);
    EXPECT_EQ(DataPort::guild->userGuildList.All().size(), 65u);
}

#include "data/base/rows.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "data/tables/missions.h"
#include "features/missions/model/missionjumps.h"
#include "ui/common/getway/getway.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

#include <set>

using namespace GetWayToName;

namespace {

/// The main screen of a known player.
class AllScreensTest : public PortsTest {
protected:
    AllScreensTest()
    {
        AnswerRequestsOf("known");
        Enter("known");
        ui = client.ui;
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.5);
    }

    size_t Living() { return ui->object->FindAll<Component>(Look::Everywhere).size(); }
    void Open(const std::string& name)
    {
        MainController::OpenUI(name);
        client.Pass(0.5);
    }

    /// Returns the name of the screen that lies on top.
    std::string Top()
    {
        Ref<GameObject> top = UIController::instance()->TopScreen();
        while (top && !top->Find<UIView>())
            top = top->transform->Parent();
        return top ? top->name : "";
    }

    Ref<Ui> ui;
};

}

TEST_F(AllScreensTest, EachOpensAndCloses)
{
    const std::set<std::string> silent { "TipAwardsDrop", "TipSys", "TipUp" }; // they go at once when they have nothing to say
    const std::vector<std::string> names = templates.NamesOf<UIView>();
    std::set<std::string> pages;
    EXPECT_GT(names.size(), 30u);
    for (const std::string& name : names) {
        if (name == "Main" || name.starts_with("Test"))
            continue;
        UIViewSwitcher::LoadToState(MainController::ContainerNormal(), name, ViewState::Show, name == "TipExplain" ? Any(1) : Any());
        client.Pass(0.5);
        EXPECT_EQ(UIViewManager::HasPanelActiv(name), !silent.contains(name)) << name;
        if (const auto panel = UIViewManager::FindPanel(name); panel && panel->isBack)
            pages.insert(name);
        MainController::CloseUI(name);
        client.Pass(0.1);
        EXPECT_FALSE(UIViewManager::HasPanelActiv(name)) << name;
    }
    for (const auto& entry : MainTopBtn::History())
        EXPECT_TRUE(pages.contains(entry->viewName)) << entry->viewName << " is no place to return to";
}

/// Whatever a press opens lies on top of all that is there. A window leads back to that, and a page takes the place of all others.
TEST_F(AllScreensTest, EachOpensOnTop)
{
    const std::string below = "VIP"; // in the highest layer of the main screen
    const std::set<std::string> others { "Main", "GulfTreasure", "TipUp", "TipSys", "TipAwardsDrop", "TipGoto",
        below }; // float by, or have a scene of their own
    size_t tried = 0;
    for (const std::string& name : templates.NamesOf<UIView>()) {
        if (others.contains(name) || name.starts_with("Test"))
            continue;
        MainController::Reopen(below, {});
        client.Pass(0.5);
        ASSERT_EQ(Top(), below) << "before " << name;
        ui->pressEnded(*ui, true);
        const bool isReveal = name == "TipAwardNew"; // nothing can be touched until all prizes are there
        MainController::Reopen(name, { .data = name == "TipExplain" ? Any(1) : isReveal ? Any("gold:1") : Any() });
        client.Pass(isReveal ? 3 : 0.5);
        const auto panel = UIViewManager::FindPanel(name);
        if (panel && panel->object->ActiveInScene()) { // some need data, or a higher level
            if (panel->touch == Touchable::On)
                EXPECT_EQ(Top(), name);
            const bool isPage = panel->isBack;
            MainController::CloseUI(name);
            client.Pass(0.2);
            EXPECT_EQ(UIViewManager::HasPanelActiv(below), !isPage) << "after " << name;
            ++tried;
        }
        MainController::CloseUI(below);
        client.Pass(0.2);
    }
    EXPECT_GT(tried, 60u);
}

/// Whoever goes on from a page and comes back finds that page.
TEST_F(AllScreensTest, BackLeadsToEachPage)
{
    size_t tried = 0;
    for (const std::string& name : templates.NamesOf<UIView>()) {
        if (name == "Main" || name.starts_with("Test"))
            continue;
        MainController::Reopen(name, { .data = name == "DressUp" ? Any(true) : name == "TipExplain" ? Any(1) : Any() });
        client.Pass(0.5);
        if (const auto panel = UIViewManager::FindPanel(name); panel && panel->isBack && panel->object->ActiveInScene()) {
            MainController::Reopen(name == "HandBook" ? "Forge" : "HandBook", {});
            client.Pass(0.5);
            tried += !UIViewManager::HasPanelActiv(name); // some lie in a layer above
            MainTopBtn::instance()->OnClickBack();
            client.Pass(0.5);
            EXPECT_TRUE(UIViewManager::HasPanelActiv(name)) << name;
        }
        MainTopBtn::instance()->onClickCity();
        MainController::CloseUI(name);
        client.Pass(0.2);
    }
    EXPECT_GT(tried, 30u);
}

/// "Go" leads to a screen, or a notice says why not, wherever it stands: at missions, and in "Where to get it".
TEST_F(AllScreensTest, NoWayLeadsNowhere)
{
    std::map<std::string, std::function<void()>> ways;
    for (const auto& mission : Rows<Base_mission>().All())
        ways["mission " + mission->jump] = [mission] { MissionJumps::jumpToStr(mission->jump, mission->property); };
    for (const auto& mission : Rows<Base_mission_daily>().All())
        ways["mission " + mission->jump] = [mission] { MissionJumps::jumpToStr(mission->jump, ""); };
    ways.erase("mission ");
    for (const auto& row : Rows<Base_getway>().All()) {
        const auto place = New<GetWayToVo>(GoToType(row->type));
        place->baseData = row;
        if (!place->IsStage())
            ways[fmt::format("getway {}", row->id)] = [place] { DataPort::getWay->ToSys(place); };
    }
    EXPECT_GT(ways.size(), 40u);
    for (const int32_t level : { DataPort::user->data->lv, 1 })
        for (const auto& [name, go] : ways) {
            DataPort::user->data->lv = level;
            client.Pass(3); // until the last notice is gone
            go();
            client.Pass(0.7);
            const bool isTold = UIViewManager::HasPanelActiv("TipSys") || UIViewManager::HasPanelActiv("TipDialog");
            EXPECT_TRUE(isTold || Top() != "Main") << name << " at level " << level;
            UIController::instance()->Clear();
            client.Pass(0.1);
            UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
            client.Pass(0.5);
        }
}

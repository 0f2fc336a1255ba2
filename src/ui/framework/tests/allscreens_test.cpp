#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

#include <set>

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

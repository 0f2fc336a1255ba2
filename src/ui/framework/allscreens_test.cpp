#include "maincontroller.h"
#include "maintopbtn.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "uicontroller.h"
#include "uiviewpipeline.h"

namespace {

/// The main screen of a known player. Requests are answered at once, without a network.
class AllScreensTest : public PortsTest {
protected:
    AllScreensTest()
    {
        SocketController::answersOffline = [this](std::string_view name, const json::object& wish, const SocketController::Answered& done) {
            json::object reply = client.game.Ask("known", std::string(name), wish).reply;
            SocketController::before(reply);
            if (done)
                done(reply);
            return true;
        };
        Enter("known");
        ui = client.ui;
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.5);
    }
    ~AllScreensTest() override { SocketController::answersOffline = nullptr; }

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
    for (const std::string& name : templates.NamesOf<UIView>()) {
        if (name == "Main" || name.starts_with("Test"))
            continue;
        UIViewSwitcher::LoadToState(MainController::ContainerNormal(), name, ViewState::Show);
        client.Pass(0.5);
        EXPECT_TRUE(UIViewManager::HasPanelActiv(name)) << name;
        MainController::CloseUI(name);
        client.Pass(0.1);
        EXPECT_FALSE(UIViewManager::HasPanelActiv(name)) << name;
    }
    EXPECT_TRUE(MainTopBtn::History().empty());
}

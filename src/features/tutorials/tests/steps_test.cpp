#include "core/above/weaktip.h"
#include "features/tutorials/model/guidestep.h"
#include "features/tutorials/model/newbienoserver.h"
#include "features/tutorials/screens/spotlight.h"
#include "features/tutorials/screens/weaktip.h"

#include "data/texts/rows.h"
#include "platform/ui/fonts.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "testing/game.h"
#include "testing/ports.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

struct GuideSteps : GameTest { };

/// If the target of a guide's step doesn't exist, the guide would wait for it forever.
TEST_F(GuideSteps, EveryTargetIsTheIdOfSomeElement)
{
    std::set<std::string> ids { "plan3", "openMask" }; // named by their lists
    const std::regex element("<[^>]+>"), name(R"re(\bname="([^"]+)")re"), id(R"re(\bid="([^"]+)")re"), view(R"re(\bview="([^"]+)")re");
    for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
        if (file.path().extension() != ".xml")
            continue;
        std::ifstream in(file.path());
        const std::string text { std::istreambuf_iterator<char>(in), {} };
        for (std::sregex_iterator each(text.begin(), text.end(), element); each != std::sregex_iterator(); ++each) {
            const std::string tag = each->str();
            std::smatch found;
            if (std::regex_search(tag, found, name) || std::regex_search(tag, found, id)) // an element with a name isn't found by its id
                ids.insert(found[1]);
            if (std::regex_search(tag, found, view))
                ids.insert(found[1]);
        }
    }
    std::ifstream in("src/features/tutorials/content/steps.txt");
    for (std::string line; std::getline(in, line);) {
        if (!line.starts_with("guide "))
            continue;
        const std::string guide = line.substr(6);
        for (const GuideStep& step : guides.Find(guide)->steps) {
            const std::string& target = step.target;
            if (target.empty() || target == "mission" || target == "free hero" || target == "skilled hero" || target.starts_with("card ")
                || target.starts_with("mode "))
                continue;
            for (const std::string& part : values::Split(std::regex_replace(target, std::regex("^\\w+ |\\|"), "/"), '/'))
                EXPECT_TRUE(ids.contains(part.substr(0, part.find('['))) || part.starts_with("stage")) << guide << ": " << target;
        }
    }
}

TEST_F(GuideSteps, TheLightLeavesTheTargetsWordsReadable)
{
    const Ref<Button> target = client.ui->AddChild<Button>("beacon");
    target->x = 300.3f;
    target->y = 200.6f;
    target->w = 200;
    target->h = 50.3f;
    const Ref<Spotlight> light = templates.Make<Spotlight>("Spotlight", *client.ui);
    GuideStep step;
    step.target = "beacon";
    step.dark = true;
    light->Show(step, true);
    client.Pass(0.1);
    ASSERT_TRUE(light->Target());
    const layout::Rect lit = target->OnScreen();
    EXPECT_GE(client.ui->Find("finger")->OnScreen().x, lit.x + lit.w - 40) << "it points at the right end";
    for (const Ref<Widget>& shade : light->object->FindAll<Widget>()) {
        if (shade->object->name != "shades")
            continue;
        const layout::Rect box = shade->OnScreen();
        for (const float edge : { box.x, box.y, box.x + box.w, box.y + box.h })
            EXPECT_NEAR(edge * theme::textZoom, std::round(edge * theme::textZoom), 1e-2f)
                << "between pixels, two dark areas would overlap in a line";
    }
}

/// Another player may have logged out while a guide to a locked function was waiting. Each press on a mission would then say so.
TEST_F(GuideSteps, AGuideEndsWithItsOverlay)
{
    int32_t& function = world.Get<WeakTip::News>().jumpOpenFunc;
    function = 131;
    templates.Make("WeakTip", *client.ui);
    EXPECT_EQ(function, -1);
}

TEST_F(PortsTest, AGuideEndsWithTheScreenThatItExplainsAlsoWhileAwardsAreShown)
{
    Load(R"({ "user": { "teachID": 17 } })"); // the forced tutorial is over
    UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
    client.Pass(1);
    const auto overlay = templates.Make<WeakTipOverlay>("WeakTip", *client.ui);
    WeakTip::setVOToStep("Ranking");
    WeakTip::onClickBtnNext({}, "Press");
    MainController::OpenUI("Options");
    client.Pass(1);
    TipPort::ViewAwardList("gold:5");
    client.Pass(0.5);
    EXPECT_TRUE(overlay->IsRunning());
    MainController::CloseUI("Options");
    client.Pass(1);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TipUp"));
    EXPECT_FALSE(overlay->IsRunning());
}

TEST_F(PortsTest, LessonsWithoutAServerEndWithTheLogin)
{
    Enter("beginner");
    DataPort::Reset();
    Load(R"({ "baseInit": { "newBieUnused": 0 }, "user": { "uid": 7, "teachID": 0 } })");
    EXPECT_TRUE(NewBieNoServer::IsOn()) << "each login decides anew";
    DataPort::Reset();
    EXPECT_FALSE(NewBieNoServer::IsOn());
}

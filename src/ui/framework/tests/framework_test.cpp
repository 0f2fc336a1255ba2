#include "assets/loading/loadmanager.h"
#include "assets/loading/loadprogressui.h"
#include "core/scenes.h"
#include "game/uiviewname.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "platform/text/library.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

namespace {

struct Letter {
    std::string text;
};

class LetterPanel : public UIViewController<Letter> {
public:
    void OnClickEnd();

    std::string told;
    static inline int32_t made = 0, gone = 0;

private:
    void OnCreate() override { ++made, UIViewController::OnCreate(); }
    void OnDestroy() override { ++gone; }
    void UpdateUI() override { txtLetter->text = Data()->text, told += "before "; }
    void OnAfterShow() override { told += "shown "; }

    Ref<Label> txtLetter;
};

constexpr const char* views = R"xml(<Templates>
  <UIView name="TestLetter" class="LetterPanel"><Dialog title="Letter">
    <Label id="txtLetter"/><Button id="btnEnd" text="End" click="OnClickEnd"/>
  </Dialog></UIView>
  <UIView name="TestA" isBack="true" title="First"/>
  <UIView name="TestB" isBack="true" title="Second"/>
  <UIView name="TestC" isBack="true" title="Third"/>
  <UIView name="TestD" isBack="true"/>
  <UIView name="TestE" isBack="true"/>
  <UIView name="TestQ1" m_cacheType="Queue"/>
  <UIView name="TestQ2" m_cacheType="Queue"/>
  <UIView name="TestQ3" m_cacheType="Queue"/>
  <UIView name="TestQ4" m_cacheType="QueueAndTime" m_cacheTimeAll="600"/>
  <UIView name="TestQ5" m_cacheType="Queue"/>
  <UIView name="TestKept" isBack="true" m_cacheType="Always"/>
  <UIView name="TestTimed" m_cacheType="Time" m_cacheTimeAll="25"/>
  <UIView name="TestOther"><Label id="txtOther" text="Other"/></UIView>
</Templates>)xml";

/// Closes the letter and opens the next one at once, as an answer to a question may do.
void LetterPanel::OnClickEnd()
{
    MainController::CloseUI(object->name);
    if (Data()->text == "first")
        UIViewSwitcher::LoadToState(MainController::ContainerNormal(), object->name, ViewState::Show, New<Letter>("second"));
}

/// Loads the theme before all tests, since some create an interface before any content is loaded.
struct GameTheme : testing::Environment {
    void SetUp() override { theme::Current().Load(theme::Theme::FilesBelow("src")); }
};
const auto* environment = testing::AddGlobalTestEnvironment(new GameTheme);

class ViewsTest : public GameTest {
protected:
    ViewsTest()
    {
        if (!templates.Has("TestLetter"))
            templates.LoadText("test views", views);
        ui = client.ui;
        LetterPanel::made = LetterPanel::gone = 0;
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.5);
    }

    void Click(std::string_view id)
    {
        ui->Click(id);
        client.Pass(0.5);
    }

    Ref<Ui> ui;
};

}

DESCRIBE(LetterPanel, txtLetter, OnClickEnd)

TEST_F(ViewsTest, OpensWithDataAndLeavesNothingBehind)
{
    EXPECT_TRUE(MainController::OpenUI("TestLetter", { .data = New<Letter>("Dear Anna") }));
    EXPECT_FALSE(MainController::OpenUI("TestOther")) << "too soon after the last";
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtLetter"), "Dear Anna");
    EXPECT_EQ(ui->object->FindAll<LetterPanel>().at(0)->told, "before shown ");
    Click("btnClose");
    EXPECT_FALSE(UIViewManager::FindPanel("TestLetter"));
    EXPECT_FALSE(UIViewPipeline::Get("TestLetter"));
    EXPECT_EQ(LetterPanel::gone, 1);
    EXPECT_FALSE(ui->Find("UIViewNoTouch"));
}

TEST_F(ViewsTest, AScreenThatCannotTakeItsDataClosesAgain)
{
    MainController::OpenUI("TestLetter", { .data = std::string("no letter") });
    client.Pass(1);
    EXPECT_FALSE(UIViewManager::FindPanel("TestLetter"));
    EXPECT_EQ(std::exchange(failures, {}).size(), 1u);
    MainController::OpenUI("TestLetter", { .data = New<Letter>("Dear Anna") });
    client.Pass(1);
    EXPECT_EQ(ui->TextOf("txtLetter"), "Dear Anna");
}

TEST_F(ViewsTest, PagesReplaceEachOtherAndWindowsLieOverThem)
{
    const auto shown = [&](const char* name) {
        client.Pass(1);
        std::string all;
        for (const char* each : { "TestA", "TestB", "TestLetter", "TestOther" })
            all += UIViewManager::HasPanelActiv(each) ? std::string(each) + " " : "";
        return std::pair(all, UIController::instance()->TopScreen()->name == name);
    };
    MainController::OpenUI("TestA");
    client.Pass(1);
    MainController::OpenUI("TestB");
    EXPECT_EQ(shown("TestB"), std::pair(std::string("TestB "), true));
    MainController::OpenUI("TestLetter", { .data = New<Letter>("a") });
    client.Pass(1);
    MainController::OpenUI("TestOther");
    EXPECT_EQ(shown("TestOther"), std::pair(std::string("TestB TestLetter TestOther "), true));
    MainController::OpenUI("TestLetter", { .data = New<Letter>("b") });
    client.Pass(1);
    EXPECT_EQ(ui->TextOf("txtLetter"), "b") << "it comes to the front with what it has to say now";
}

TEST_F(ViewsTest, AWindowStaysUntilWhatItLeadsToStands)
{
    for (const char* next : { "TestA", "TestOther" }) {
        MainController::OpenUI("TestLetter", { .data = New<Letter>("a") });
        client.Pass(1);
        MainController::CloseUI("TestLetter");
        MainController::OpenUI(next);
        const auto isGone = [] { return !UIViewManager::HasPanelActiv("TestLetter"); };
        EXPECT_TRUE(client.PassUntil(isGone, 0.5));
        const auto view = UIViewManager::FindPanel(next);
        EXPECT_TRUE(view && view->object->ActiveInScene() && view->alpha == 1) << next;
        client.Pass(1);
    }
}

TEST_F(ViewsTest, APageThatOpensAgainWhileItClosesKeepsItsTitleBar)
{
    for (const char* name : { "TestA", "TestB", "TestA" }) {
        MainController::OpenUI(name);
        client.Pass(0.2); // the one before is still fading out
    }
    client.Pass(1);
    EXPECT_EQ(ui->TextOf("bar_Top/txtTitle"), "First");
    Click("btnBack");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestB"));
}

TEST_F(ViewsTest, APageCanStillBeLeftIfTheOneBelowDoesNotCome)
{
    for (const char* name : { "TestA", "TestB" }) {
        MainController::OpenUI(name);
        client.Pass(1);
    }
    MainTopBtn::instance()->OnClickBack();
    MainController::CloseUI("TestA"); // while it is being loaded
    client.Pass(1);
    Click("btnBack");
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestB"));
}

TEST_F(ViewsTest, AScreenThatDoesNotExistYetSaysSoAndLeavesTheOthers)
{
    MainController::OpenUI("TestLetter", { .data = New<Letter>("a") });
    client.Pass(0.5);
    EXPECT_FALSE(MainController::OpenUI_Jump("TestOfAFarDay"));
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtContent"), "Not open yet.");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestLetter"));
    EXPECT_FALSE(ui->Find("UIViewNoTouch"));
}

TEST_F(ViewsTest, OfTwoAskedForAtOnceTheLastOneShows)
{
    UIViewSwitcher::LoadToState(MainController::ContainerNormal(), "TestA", ViewState::Show);
    UIViewSwitcher::LoadToState(MainController::ContainerNormal(), "TestB", ViewState::Show);
    client.Pass(2);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestB"));
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestA"));
    EXPECT_TRUE(MainBarShowHide::instance()->IsTownHidden());
    EXPECT_EQ(ui->TextOf("bar_Top/txtTitle"), "Second");
    Click("btnBack");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestA"));
    Click("btnBack");
    EXPECT_FALSE(MainBarShowHide::instance()->IsTownHidden());
}

TEST_F(ViewsTest, WhoeverChangesTheirMindGetsTheLastWish)
{
    const auto ask = [](const char* name) { UIViewSwitcher::LoadToState(MainController::ContainerNormal(), name, ViewState::Show); };
    ask("TestQ1");
    ask("TestOther");
    client.Pass(0.1); // both are being loaded
    ask("TestQ1");
    client.Pass(2);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestQ1"));
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestOther"));
}

TEST_F(ViewsTest, AnAnswerThatAsksAgainIsNotLost)
{
    MainController::OpenUI("TestLetter", { .data = New<Letter>("first") });
    client.Pass(0.5);
    Click("btnEnd");
    EXPECT_EQ(ui->TextOf("txtLetter"), "second");
    Click("btnEnd");
    EXPECT_FALSE(UIViewManager::FindPanel("TestLetter"));
    EXPECT_EQ(LetterPanel::gone, 2);
    EXPECT_FALSE(UIViewPipeline::Get("TestLetter"));
}

TEST_F(ViewsTest, AScreenThatClosesOpensNothingMore)
{
    MainController::OpenUI("TestLetter", { .data = New<Letter>("first") });
    client.Pass(0.5);
    const glm::vec2 at = ui->Find("btnEnd")->OnScreen().Middle();
    ui->Down(1, at);
    client.Pass(0.05);
    ui->Pressed(Key::Back);
    ui->Up(1, at); // in the same frame
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::FindPanel("TestLetter"));
}

TEST_F(ViewsTest, AScreenClosedWhileItOpensIsClosed)
{
    MainController::OpenUI("TestLetter", { .data = New<Letter>("x") });
    client.Pass(0.1);
    MainController::CloseUI("TestLetter");
    client.Pass(0.1);
    EXPECT_FALSE(UIViewManager::FindPanel("TestLetter"));
    EXPECT_EQ(LetterPanel::gone, 1);
}

namespace {

std::vector<std::string> Names()
{
    std::vector<std::string> names;
    for (const auto& entry : MainTopBtn::History())
        names.push_back(entry->viewName);
    return names;
}

}

TEST_F(ViewsTest, BackLeadsTheWayTheyCame)
{
    const auto open = [&](const char* name) {
        MainController::OpenUI(name);
        client.Pass(0.5);
    };
    open("TestA");
    open("TestB");
    EXPECT_EQ(ui->TextOf("bar_Top/txtTitle"), "Second");
    EXPECT_TRUE(MainBarShowHide::instance()->IsTownHidden());
    open("TestA");
    EXPECT_EQ(Names(), (std::vector<std::string> { "TestB", "TestA" }));
    MainTopBtn::instance()->AddHistory_Back("TestC");
    Click("btnBack");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestC"));
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestA"));
    Click("btnBack");
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestB"));
    Click("btnBack");
    EXPECT_EQ(Names(), std::vector<std::string>());
    EXPECT_FALSE(MainBarShowHide::instance()->IsTownHidden());
    EXPECT_FALSE(ui->Find("btnBack"));

    open("TestB");
    open("TestC");
    Click("btnCity");
    EXPECT_FALSE(UIViewManager::FindPanel("TestC"));
    EXPECT_EQ(Names(), std::vector<std::string>());
    EXPECT_TRUE(ui->Find("btnOptions"));

    // If a screen closes by itself and another one opens right after it, "back" returns to the first. It doesn't if the player has been in
    // town meanwhile.
    for (const double inTown : { 0., 0.7, 2. }) {
        open("TestA");
        MainController::CloseUI("TestA");
        client.Pass(inTown);
        open("TestB");
        Click("btnBack");
        EXPECT_EQ(UIViewManager::HasPanelActiv("TestA"), inTown < 1);
        MainTopBtn::instance()->onClickCity();
    }
}

TEST_F(ViewsTest, KeptScreensComeBackAsTheyWere)
{
    UICache::ShowTemplet();
    for (const char* name : { "TestQ1", "TestQ2", "TestQ3", "TestQ4", "TestQ5", "TestTimed" }) {
        MainController::OpenUI(name);
        client.Pass(0.5);
        MainController::CloseUI(name);
        client.Pass(0.1);
    }
    EXPECT_FALSE(UIViewManager::FindPanel("TestQ1")) << "the fifth pushes the first one out";
    const auto second = UIViewManager::FindPanel("TestQ2");
    MainController::OpenUI("TestQ2");
    client.Pass(0.5);
    EXPECT_EQ(UIViewManager::FindPanel("TestQ2"), second);
    EXPECT_TRUE(second->object->ActiveInScene());
    EXPECT_TRUE(UIViewManager::FindPanel("TestTimed"));
    MainController::CloseUI("TestQ2");
    for (const int32_t visit : { 1, 2 }) { // a page that was left with "back" is one to return to the next time
        for (const char* name : { "TestA", "TestKept", "TestB" }) {
            MainController::OpenUI(name);
            client.Pass(0.5);
        }
        Click("btnBack");
        EXPECT_TRUE(UIViewManager::HasPanelActiv("TestKept")) << visit;
        Click("btnBack");
        EXPECT_TRUE(UIViewManager::HasPanelActiv("TestA")) << visit;
    }
    client.Pass(31);
    EXPECT_FALSE(UIViewManager::FindPanel("TestTimed"));
    UICache::ClearCache();
    client.Pass(0.1);
    EXPECT_FALSE(UIViewManager::FindPanel("TestQ5"));
}

TEST_F(ViewsTest, AnotherSceneTakesItsScreensAlong)
{
    UICache::ShowTemplet();
    if (!templates.Has("TestYard"))
        templates.LoadText("test scene", "<Scene name='TestYard'/>");
    MainController::OpenUI("TestQ1");
    client.Pass(0.5);
    MainController::CloseUI("TestQ1");
    MainController::OpenUI("TestA");
    client.Pass(0.5);
    world.Get<Scenes>().Load("TestYard");
    client.Pass(0.1);
    EXPECT_FALSE(MainController::instance());
    EXPECT_FALSE(UIViewManager::FindPanel("TestA"));
    EXPECT_TRUE(UIViewManager::FindPanel("TestQ1")) << "the cache keeps it";
    EXPECT_TRUE(MainController::OpenUI("TestOther")) << "without a main screen they lie on the front canvas";
    client.Pass(0.5);
    EXPECT_EQ(ui->TextOf("txtOther"), "Other");
}

namespace {

constexpr const char* slots = R"xml(<Templates>
  <UIView name="TestSlots"><Row at="center" gap="60">
    <FollowObjTarget id="slotA" group="7" index="0" w="60" h="60"/>
    <FollowObjTarget id="slotB" group="7" index="1" w="60" h="60"/>
    <FollowObjDrag id="source" newObjResources="TestGem" tagCurr="7" dragOrient="Up" w="60" h="60"/>
  </Row></UIView>
  <FollowObjRes name="TestGem" w="40" h="40" frame="slot"/>
</Templates>)xml";

}

TEST_F(ViewsTest, IconsAreDraggedOntoSlots)
{
    if (!templates.Has("TestSlots"))
        templates.LoadText("test slots", slots);
    std::string heard;
    const auto group = New<FollowObjVoSetting>();
    group->onNewRes = [&](auto, auto) { heard += "new "; };
    group->onPutRes = [&](Ref<FollowObjTarget> from, Ref<FollowObjRes> icon) {
        heard += fmt::format("put {}>{} ", from ? from->index : -1, icon->curTarget->index);
    };
    group->onReplaceRes = [&](Ref<FollowObjRes> icon, Ref<FollowObjRes>) { heard += fmt::format("replace {} ", icon->curTarget->index); };
    group->onRemoveRes = [&](auto) { heard += "remove "; };
    group->onCancelRes = [&](auto, bool isForced) { heard += isForced ? "refused " : "same "; };
    FollowObjVo::AddSetting(7, group);
    MainController::OpenUI("TestSlots");
    client.Pass(0.5);
    const auto drag = [&](std::string_view what, glm::vec2 way) {
        ui->Drag(what, way);
        client.Pass(0.05);
        return std::exchange(heard, "");
    };
    EXPECT_EQ(drag("source", { -130, 0 }), "") << "only pulls upwards take an icon out";
    EXPECT_EQ(drag("source", { -20, -200 }), "new ") << "dropped beside everything";
    const auto toB = [&] { // upwards first, and then over to the slot
        const glm::vec2 from = ui->Find("source")->OnScreen().Middle(), to = ui->Find("slotB")->OnScreen().Middle();
        ui->Down(0, from);
        ui->Move(0, from - glm::vec2(0, 30));
        ui->Move(0, to);
        ui->Up(0, to);
        client.Pass(0.05);
        return std::exchange(heard, "");
    };
    EXPECT_EQ(toB(), "new put -1>1 ");
    EXPECT_EQ(toB(), "new replace 1 ") << "a new one pushes the old one out";
    EXPECT_EQ(drag("slotB/TestGem", { -120, 4 }), "put 1>0 ");
    EXPECT_EQ(toB(), "new put -1>1 ");
    EXPECT_EQ(drag("slotA/TestGem", { 120, 0 }), "replace 1 ") << "they change places";
    EXPECT_TRUE(ui->Find("slotA/TestGem"));
    EXPECT_EQ(drag("slotA/TestGem", { 5, 15 }), "same ");
    EXPECT_EQ(drag("slotA/TestGem", { 0, -250 }), "remove ");
    ui->Find("slotB")->object->Find<FollowObjTarget>()->curRes->canChange = false;
    EXPECT_EQ(drag("slotB/TestGem", { 0, -250 }), "refused ");
    EXPECT_TRUE(ui->Find("slotB/TestGem"));

    const glm::vec2 on = ui->Find("slotB/TestGem")->OnScreen().Middle();
    ui->Down(0, on);
    ui->Move(0, on - glm::vec2(0, 80));
    EXPECT_TRUE(FollowObjVo::IsProcessing(7));
    MainController::CloseUI("TestSlots");
    client.Pass(0.1);
    EXPECT_FALSE(FollowObjVo::IsProcessing(7)) << "the screen closed in the middle of a drag";
    EXPECT_FALSE(ui->Find("TestGem"));
    ui->Up(0, on);
}

TEST_F(ViewsTest, TheBackKeyClosesWhatLiesOnTop)
{
    const auto back = [&] {
        ui->Pressed(Key::Back);
        client.Pass(0.5);
    };
    MainController::OpenUI("TestA");
    client.Pass(0.5);
    MainController::OpenUI("TestOther", { .parent = MainController::ContainerTop() });
    client.Pass(0.5);
    TipPort::ViewAnswer("Leave?", {});
    client.Pass(0.5);
    back();
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TipDialog"));
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestOther"));
    back();
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestOther"));
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestA"));
    back();
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TestA"));
    EXPECT_TRUE(MainController::instance()->object->ActiveInScene()) << "the town itself stays";
}

TEST_F(ViewsTest, AScreenWhosePlaceIsGoneNeverComes)
{
    const Ref<LoadProgressUI> loading = LoadManager::CreateInstance(true)->LoadSceneUI();
    const auto place = world.Create("place", UIController::Canvas());
    place->Add<Box>();
    MainController::OpenUI("TestOther", { .parent = place, .isShowLoading = true });
    place->Destroy(When::Now);
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::FindPanel("TestOther"));
    MainController::OpenUI("TestOther", { .isShowLoading = true });
    client.Pass(1);
    EXPECT_TRUE(UIViewManager::HasPanelActiv("TestOther"));
    EXPECT_TRUE(loading->IsEnd());
    EXPECT_FALSE(loading->object->ActiveInScene());
}

TEST_F(ViewsTest, KnowsWhetherATouchMeetsTheInterface)
{
    MainController::OpenUI("TestLetter", { .data = New<Letter>("Hello") });
    client.Pass(0.5);
    const Ref<Widget> button = ui->Find("btnEnd");
    const glm::vec2 at = button->OnScreen().Middle();
    const auto root = UIController::instance();
    EXPECT_TRUE(root->CheckGuiRaycastObjects(at));
    const auto screen = UIViewManager::FindPanel("TestLetter");
    screen->object->tag = "follows";
    screen->transform->Parent(UIController::Canvas(), Placement::KeepLocal);
    MainController::instance()->object->Active(false);
    EXPECT_TRUE(root->CheckGuiRaycastObjects(at));
    EXPECT_FALSE(root->CheckGuiRaycastObjects(at, "follows"));
    MainController::instance()->object->Active(true);
    EXPECT_TRUE(UIController::CheckGuiRaycastByObject(*button->object, at));
    EXPECT_FALSE(UIController::CheckGuiRaycastByObject(*button->object, at + glm::vec2(0, 300)));
    button->Shown(false);
    EXPECT_TRUE(UIController::CheckGuiRaycastByObject(*button->object, at + glm::vec2(0, 300)));
}

TEST_F(ViewsTest, AWalkThroughScreensLeavesNothingBehind)
{
    const auto living = [&] { return world.Find<Ui>()->object->FindAll<Component>(Look::Everywhere).size(); };
    const auto walk = [&] {
        for (const char* name : { "TestA", "TestB", "TestC", "TestD", "TestE" }) {
            MainController::OpenUI(name);
            client.Pass(0.5);
        }
        for (const char* name : { "TestD", "TestC", "TestB", "TestA" }) {
            Click("btnBack");
            EXPECT_TRUE(UIViewManager::HasPanelActiv(name)) << name;
        }
        TipPort::ViewAnswer("Go on?", [] { TipPort::ViewAnswer("Really?", [] { MainController::OpenUI("TestB"); }); });
        client.Pass(0.5);
        Click("btnEnter");
        EXPECT_EQ(ui->TextOf("txtContent"), "Really?") << "the second question comes up although the first is only closing";
        Click("btnEnter");
        EXPECT_TRUE(UIViewManager::HasPanelActiv("TestB"));
        Click("btnCity");
    };
    walk(); // creates what is created only once
    const size_t before = living();
    walk();
    EXPECT_EQ(living(), before);
    EXPECT_FALSE(ui->Find("UIViewNoTouch"));
    for (const char* name : { "TestA", "TestB", "TestE" }) {
        EXPECT_FALSE(LoadManager::IsInGroup(UIViewName::BUNDLE_DIR, name)) << name;
        EXPECT_FALSE(UIViewManager::FindPanel(name)) << name;
    }
}

/*
 * Puts the common widgets on one test screen and uses them as a player would. The screen's
 * template names the members and methods of the panel, so a press goes through a widget to the
 * panel, which merely records it for the test to compare. The fixture signs a player in, opens the
 * screen and looks up the panel, so each test starts with it open. The guard for rows at the end
 * needs no screen, only a world whose time it can follow.
 */
#include "platform/sheet.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/common/widgets/beside.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/costrow.h"
#include "ui/framework/cells/dropdown.h"
#include "ui/common/widgets/expbar.h"
#include "ui/common/widgets/ranklist.h"
#include "ui/common/widgets/rowguard.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

namespace {

/// A screen that closes only at the second attempt.
class WidgetTestPanel : public UIViewController<> {
public:
    void OnBackKey() override
    {
        // The first attempt is only counted, which lets a test see that the screen was asked
        // without losing it.
        if (++asked == 2)
            UIViewController::OnBackKey();
    }
    void OnBox(int32_t index) { claimed = index; }

    int32_t asked = 0, claimed = -1;
    Ref<DropDown> sort;
    Ref<SliderBoxsController> boxes;
    void OnLevel(int32_t lv) { levels.push_back(lv); }

    Ref<CostRow> cost;
    Ref<ExpBar> exp;
    Ref<RankList> ranks;
    void OnRank(Ptr<RankOfList> row) { picked = row->player->name; }
    std::string picked;
    std::vector<int32_t> levels;
};

// Ids and callbacks here must match the names in the DESCRIBE line below, or the panel's members
// are not filled.
constexpr const char* views = R"xml(<Templates>
  <UIView name="WidgetTest" class="WidgetTestPanel" look="dialog"><Dialog title="Things" w="620">
    <DropDown id="sort" options="Level,Power"/><SliderBoxsController id="boxes" h="88" OnClickCallback="OnBox"/><CostRow id="cost"/><ExpBar id="exp" levelUp="OnLevel"/>
    <RankList id="ranks" places="3" h="300" pick="OnRank"/>
  </Dialog></UIView>
  <Box name="WidgetTestMenu" w="100" h="60"/>
</Templates>)xml";

class Widgets : public PortsTest {
protected:
    Widgets()
    {
        // A static local is set once per process, so the first test loads the templates and the
        // later ones reuse them. The comma expression serves only to give the call a value to
        // store.
        static const bool areLoaded = (templates.LoadText("widgets.xml", views), true);
        (void)areLoaded;
        AnswerRequestsOf("known");
        Enter("known");
        UIViewSwitcher::LoadToState(UIController::Canvas(), "WidgetTest", ViewState::Show);
        client.Pass(0.5);
        // The panel can be found only after the screen has been loaded, so this has to come last.
        panel = UIViewManager::FindPanel("WidgetTest")->object->Find<WidgetTestPanel>();
    }

    Ref<Ui> ui = client.ui;
    Ref<WidgetTestPanel> panel;
};

}

DESCRIBE(WidgetTestPanel, sort, boxes, cost, exp, ranks, OnBox, OnLevel, OnRank)

TEST_F(Widgets, AllWaysOutOfADialogAskItsScreen)
{
    ui->Click("btnClose");
    EXPECT_EQ(panel->asked, 1);
    ui->Click("txtTitle"); // on the window, not beside it
    EXPECT_EQ(panel->asked, 1);
    // The close button was the first attempt and the tap on the title counted as none, so this tap
    // beside the window is the second and closes the screen.
    ui->Down(0, { 30, 300 });
    ui->Up(0, { 30, 300 });
    client.Pass(0.5);
    EXPECT_FALSE(UIViewManager::HasPanelActiv("WidgetTest"));
}

TEST_F(Widgets, ADropDownPicksOrCloses)
{
    ui->Click("sort");
    ui->Down(0, { 30, 300 });
    ui->Up(0, { 30, 300 });
    client.Pass(0.1);
    EXPECT_FALSE(ui->Find("DropDownOption"));
    EXPECT_EQ(panel->asked, 0) << "a tap beside the list closes only the list";
    ui->Click("sort");
    // Of "Level,Power" the last option is "Power", whose index is 1.
    ui->Click("DropDownOption"); // the last option
    client.Pass(0.1);
    EXPECT_EQ(panel->sort->Value(), 1);
    EXPECT_EQ(ui->TextOf("sort"), "Power");
}

TEST_F(Widgets, AMenuStandsBesideItsButtonOnScreensWithANotch)
{
    for (const float notch : { 0.f, 44.f }) {
        Sheet::margin = notch;
        ui->LayOut();
        const auto menu = templates.Make<Box>("WidgetTestMenu", *UIController::Canvas()->Find<Widget>());
        PutBeside(*menu, panel->sort, true);
        client.Pass(0.1);
        // Read after the layout with the new margin. Button and menu must move together, so the
        // gap stays 8 with a notch of 44 as well as without one.
        const layout::Rect button = panel->sort->OnScreen();
        EXPECT_FLOAT_EQ(menu->OnScreen().x, button.x + button.w + 8) << notch;
    }
}

TEST_F(Widgets, ABoxIsClaimedOnceItIsReached)
{
    // Three boxes at 10, 20 and 40 points, with 26 reached. The first is marked 2 and already
    // claimed. The other two are marked 1, but only the second is within reach, as 20 <= 26 < 40.
    panel->boxes->SetData("gold:500|i_1001:2|spar:50", "10,20,40", "2,1,1", 26);
    client.Pass(0.1);
    const auto boxes = panel->boxes->object->FindAll<SliderBoxsCell>();
    ASSERT_EQ(boxes.size(), 3u);
    for (const auto& [index, claimed] : std::map<size_t, int32_t> { { 0, -1 }, { 1, 1 }, { 2, -1 } }) { // claimed, ready, too early
        // Reset in each round, or the claim of box 1 would still be seen when box 2 is pressed.
        panel->claimed = -1;
        ui->Click(*boxes[index]);
        client.Pass(0.3);
        EXPECT_EQ(panel->claimed, claimed) << index;
        if (claimed < 0)
            ui->Click("TipAwardBox/btnClose"); // closes the window with the contents of the box
        client.Pass(0.3);
    }
}

TEST_F(Widgets, ACostTellsWhereItIsShort)
{
    panel->cost->Show("gold:80,i_1001:500");
    std::vector<std::string> texts;
    for (const auto& label : panel->cost->object->FindAll<Label>())
        if (label->object->name == "txt_num")
            texts.push_back(label->text);
    // Each text is what the player holds over what is asked. Gold is covered, but 120 of 500 is
    // short and gets the other colour, and one short thing is enough for the whole cost not to be
    // covered.
    EXPECT_EQ(texts, (std::vector<std::string> { "<color=#53FF00FF>20K/80</color>", "<color=#FF6400FF>120/500</color>" }));
    EXPECT_FALSE(panel->cost->IsCovered());
    panel->cost->Show("gold:80");
    EXPECT_TRUE(panel->cost->IsCovered());
}

TEST_F(Widgets, ExperienceRunsUpThroughEachLevel)
{
    ExpBar& exp = *panel->exp;
    exp.levelOf = [](int64_t total) { // three levels with 100 points each
        // A total of 50 gives level 1 from 0 to 100, and 140 gives level 2 from 100 to 200. From
        // 200 on it is level 3, which begins and ends at 200 because no level follows.
        const auto level = std::min<int64_t>(total / 100, 2);
        return ExpBar::Level { int32_t(level) + 1, level * 100, level == 2 ? 200 : level * 100 + 100 };
    };
    exp.Show(50);
    EXPECT_EQ(ui->TextOf("txtExp"), "50/100");
    exp.RunTo(230);
    // A new goal during a run extends it, so levels 2 and 3 are each told once.
    exp.RunTo(240);
    client.Pass(1);
    EXPECT_EQ(panel->levels, (std::vector { 2, 3 }));
    EXPECT_FALSE(exp.IsRunning());
    EXPECT_EQ(exp.Total(), 240);
    exp.RunTo(250);
    // No time passes after the new goal, so hiding itself must finish the run.
    exp.Shown(false);
    EXPECT_EQ(exp.Total(), 250) << "hidden, it is at its goal";
}

TEST_F(Widgets, ARankingShowsFreePlacesAndTheOwnRow)
{
    // One player for three places leaves two free ones, which have a mark but no player row. With
    // the own row that makes four marks and two player rows. The name contains markup and must
    // come back unchanged from the pick.
    panel->ranks->Show({ New<RankOfList>(1, PlayerOfRow { .name = "Anna<b>" }) }, New<RankOfList>(0, PlayerOfRow { .name = "Me" }));
    client.Pass(0.1);
    EXPECT_EQ(panel->ranks->object->FindAll<RankMark>().size(), 4u) << "three places, and the own row";
    const auto names = panel->ranks->object->FindAll<PlayerRow>();
    ASSERT_EQ(names.size(), 2u);
    ui->Click(*names[0]);
    EXPECT_EQ(panel->picked, "Anna<b>");
    panel->picked = "";
    for (const auto& label : panel->ranks->object->FindAll<Label>())
        if (label->object->name == "txtNobody") {
            // Pressing one free place is enough, and the name was cleared before, so a wrong pick
            // would show.
            ui->Click(*label);
            break;
        }
    EXPECT_EQ(panel->picked, "") << "nobody is there to pick";
}

/// If a finger presses twice, only one applicant is accepted, and not also the next one, who has moved up in the list.
TEST(RowGuard, TakesNoPressForWhatWasThereAMomentAgo)
{
    World world;
    RowGuard guard;
    guard.Shows(world, 7);
    // The first row shown can be taken at once. The wait starts only when another row takes its
    // place.
    EXPECT_TRUE(guard.Takes(world));
    guard.Shows(world, 8);
    EXPECT_FALSE(guard.Takes(world));
    world.Frame(0.4);
    // Showing the same row again does not start the wait anew, or a list that is refreshed each
    // frame could not be pressed.
    guard.Shows(world, 8);
    EXPECT_FALSE(guard.Takes(world)) << "the press may have come at the beginning of this frame";
    world.Frame(0.02);
    EXPECT_TRUE(guard.Takes(world));
}

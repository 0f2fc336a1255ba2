#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/costrow.h"
#include "ui/common/widgets/dropdown.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

namespace {

/// Closes only when it is asked twice.
class WidgetTestPanel : public UIViewController<> {
public:
    void OnBackKey() override
    {
        if (++asked == 2)
            UIViewController::OnBackKey();
    }
    void OnBox(int32_t index) { claimed = index; }

    int32_t asked = 0, claimed = -1;
    Ref<DropDown> sort;
    Ref<SliderBoxsController> boxes;
    Ref<CostRow> cost;
};

constexpr const char* views = R"xml(<Templates>
  <UIView name="WidgetTest" class="WidgetTestPanel" look="dialog"><Dialog title="Things" w="620">
    <DropDown id="sort" options="Level,Power"/><SliderBoxsController id="boxes" h="88" OnClickCallback="OnBox"/><CostRow id="cost"/>
  </Dialog></UIView>
</Templates>)xml";

class Widgets : public PortsTest {
protected:
    Widgets()
    {
        static const bool areLoaded = (templates.LoadText("widgets.xml", views), true);
        (void)areLoaded;
        AnswerRequestsOf("known");
        Enter("known");
        UIViewSwitcher::LoadToState(UIController::Canvas(), "WidgetTest", ViewState::Show);
        client.Pass(0.5);
        panel = UIViewManager::FindPanel("WidgetTest")->object->Find<WidgetTestPanel>();
    }

    Ref<Ui> ui = client.ui;
    Ref<WidgetTestPanel> panel;
};

}

DESCRIBE(WidgetTestPanel, sort, boxes, cost, OnBox)

TEST_F(Widgets, AllWaysOutOfADialogAskItsScreen)
{
    ui->Click("btnClose");
    EXPECT_EQ(panel->asked, 1);
    ui->Click("txtTitle"); // on the window, not beside it
    EXPECT_EQ(panel->asked, 1);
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
    ui->Click("DropDownOption"); // the last one
    client.Pass(0.1);
    EXPECT_EQ(panel->sort->Value(), 1);
    EXPECT_EQ(ui->TextOf("sort"), "Power");
}

TEST_F(Widgets, ABoxIsClaimedOnceItIsReached)
{
    panel->boxes->SetData("gold:500|i_1001:2|spar:50", "10,20,40", "2,1,1", 26);
    client.Pass(0.1);
    const auto boxes = panel->boxes->object->FindAll<SliderBoxsCell>();
    ASSERT_EQ(boxes.size(), 3u);
    for (const auto& [index, claimed] : std::map<size_t, int32_t> { { 0, -1 }, { 1, 1 }, { 2, -1 } }) { // claimed, ready, too early
        panel->claimed = -1;
        ui->Click(*boxes[index]);
        client.Pass(0.3);
        EXPECT_EQ(panel->claimed, claimed) << index;
        if (claimed < 0)
            ui->Click("TipAwardBox/btnClose"); // it has shown what is in it
        client.Pass(0.3);
    }
}

TEST_F(Widgets, ACostIsRedWhereItIsShort)
{
    panel->cost->Show("gold:80,i_1001:500");
    std::vector<std::string> texts;
    for (const auto& label : panel->cost->object->FindAll<Label>())
        if (label->object->name == "txt_num")
            texts.push_back(label->text);
    EXPECT_EQ(texts, (std::vector<std::string> { "100/80", "<color=red>120</color>/500" }));
    EXPECT_FALSE(panel->cost->IsCovered(false));
    panel->cost->Show("gold:80");
    EXPECT_TRUE(panel->cost->IsCovered(false));
}

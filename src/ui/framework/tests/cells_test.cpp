#include "core/application.h"
#include "data/base/dataport.h"
#include "data/gems-items/records.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/pagemanage.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewcontroller.h"
#include "ui/framework/views/uiviewswitcher.h"
#include "ui/mainscreen/maintop.h"

namespace {

class CellsTest : public PortsTest {
protected:
    const Ref<Ui> ui = client.ui;
};

}

TEST_F(CellsTest, AwardTextsShowWhatTheyMean)
{
    struct Case {
        const char* text;
        const char* award;
        const char* pack;
        int32_t num;
        bool isPiece;
    };
    for (const auto& [text, award, pack, num, isPiece] : std::vector<Case> {
             { "gold:100", "i_1", "icon/item", 100, false },
             { "i_1301:5", "i_1301", "icon/item", 5, false },
             { "e_30101:1", "e_30101", "icon/equip", 1, false },
             { "ef_30101:4", "ef_30101", "icon/equip", 4, true },
             { "p_1002:1", "p_1002", "icon/head", 1, false },
             { "pf_1003:12", "p_1003", "icon/head", 12, true },
             { "wh_1004:3", "wh_1004:3", "icon/head", 3, false },
             { "rf_11:3", "rf_11", "icon/ride", 3, true },
             { "df_101:2", "df_101", "icon/dress", 2, true },
             { "df_999:2", "df_999:2", "", 0, false },
             { "ef_999:1", "ef_999:1", "", 1, true }, // unknown here, as the server's tables may have more rows
             { "e_30101", "", "", 0, false },
             { "e_1_2_3:x:y", "", "", 0, false },
         }) {
        const CommonCellData cell { std::string(text) };
        EXPECT_EQ(cell.award, award) << text;
        EXPECT_EQ(cell.urlPicBundle, pack) << text;
        EXPECT_EQ(cell.num, num) << text;
        EXPECT_EQ(cell.fragment, isPiece) << text;
    }
    EXPECT_EQ(CommonCellData(std::string("i_1301:9999999999")).num, 0);
    EXPECT_EQ(std::exchange(failures, {}).size(), 1u) << "what no number can be is told, and the screen is drawn";
    EXPECT_EQ(CommonCellData(std::string("pf_1003_3:4")).urlPic, CommonCellData(std::string("pf_1003:4")).urlPic + "_3");
}

TEST_F(CellsTest, ACellHoldsWhatItWasGivenLast)
{
    const auto cell = CommonCell::Create(*ui, std::string("i_1301:12"));
    client.Pass(0.1);
    EXPECT_EQ(ui->TextOf("txtNum"), "12");
    int32_t clicks = 0;
    cell->onPointerClick = [&](Ref<CommonCell>) { ++clicks; };
    cell->SetBorder(80);
    ui->Click("CommonCell");
    EXPECT_EQ(clicks, 1) << "the screen's own handler replaces the tip";
    cell->Show(New<User_item>(1302, 3));
    EXPECT_EQ(ui->TextOf("txtNum"), "3");
    EXPECT_FALSE(ui->Find("markPiece")) << "a whole thing doesn't look like a fragment";
    cell->Data(New<CommonCellData>(std::string("pf_1003:12")));
    EXPECT_TRUE(ui->Find("markPiece"));
    cell->Show(New<User_item>(1302, 3));
    EXPECT_TRUE(cell->Data()->originData.Is<User_item>());
    const auto face = New<CommonCellData>(std::string("p_1002:1"));
    face->vip = 6;
    cell->Data(face);
    EXPECT_TRUE(ui->Find("imgVip")) << "there is a title for that level";
    cell->Data(nullptr);
    EXPECT_FALSE(ui->Find("txtNum") || ui->Find("imgVip"));
}

namespace {

class HeroList : public Component {
public:
    void Sort(int32_t, int32_t quality, bool) { shown = quality; }
    int32_t shown = 0;
};

}

DESCRIBE(HeroList)

TEST_F(CellsTest, ANewListOfHeroesBeginsWithAllQualities)
{
    Load(R"({ "user": { "lv": 5 } })");
    UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
    client.Pass(0.5);
    const auto bar = MainTop::instances();
    const auto list = ui->object->Add<HeroList>();
    bar->EvtSortClickAll.Add(*list, &HeroList::Sort);
    bar->ClickSortQuality(3);
    EXPECT_EQ(list->shown, 3);
    bar->SetDefaltSort(); // as the drop-down list does when it is shown
    bar->ClickSortAll(0);
    EXPECT_EQ(list->shown, -1);
}

TEST_F(CellsTest, TheTitleBarShowsWhatTheScreenSpends)
{
    Load(R"({ "user": { "consCoin": 77, "strength": 5, "food": 9 } })");
    UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
    client.Pass(0.5);
    const auto purse = [&](const char* name) {
        for (const auto& each : ui->object->FindAll<Purse>(Look::Everywhere))
            if (each->object->name == name)
                return each->Amount();
        return std::string();
    };
    EXPECT_EQ(purse("goldP"), "1000");
    MainTop::SetMoneyTypeDic(6, true);
    MainTop::SetMoneyTypeDic(6, true); // two screens need the guild's coins
    MainTop::SetMoneyTypeDic(13, true);
    MainTop::SetMoneyTypeDic(6, false);
    EXPECT_EQ(purse("goldP"), "77");
    EXPECT_EQ(purse("actionP"), "5");
    EXPECT_EQ(purse("gold"), "1000") << "the main screen's own fields stay";
    MainTop::SetMoneyTypeDic(6, false);
    MainTop::SetMoneyTypeDic(6, false);
    MainTop::SetMoneyTypeDic(6, true);
    EXPECT_EQ(purse("goldP"), "77") << "a count never falls below none";
}

TEST_F(CellsTest, ASharedPictureShowsTheMarkInsteadOfTheButton)
{
    templates.Make("ShareButton", world, UIController::Canvas());
    client.Pass(0.1);
    std::filesystem::path written;
    world.Get<Application>().takePicture = [&](const std::filesystem::path& file) {
        EXPECT_FALSE(ui->Find("btnShare"));
        const auto mark = ui->Find("ShareMark");
        EXPECT_TRUE(mark && !mark->object->IsEnding()) << "what is being destroyed isn't drawn";
        if (!written.empty())
            throw std::runtime_error("the disk is full");
        written = file;
    };
    const auto share = [&] {
        ui->Click("btnShare");
        client.Pass(0.1);
        EXPECT_TRUE(ui->Find("btnShare"));
        EXPECT_FALSE(ui->Find("ShareMark"));
    };
    share();
    EXPECT_EQ(written.filename(), "share.png");
    EXPECT_TRUE(std::filesystem::is_directory(written.parent_path()));
    share();
    EXPECT_EQ(std::exchange(failures, {}).size(), 1u);
}

TEST_F(CellsTest, APagerStaysWithinItsPages)
{
    const auto pages = templates.Make<PageManage>("Pager", *ui);
    const auto shown = [&] { return pages->Page<int>(); };
    pages->num = 3;
    pages->setData(std::vector { 1, 2, 3, 4, 5, 6, 7, 8, 9, 10 });
    for (int i = 0; i < 5; ++i)
        ui->Click("btnRight");
    EXPECT_EQ(ui->TextOf("txtPage"), "4/4");
    EXPECT_EQ(shown(), std::vector { 10 });
    ui->Click("btnLeft");
    EXPECT_EQ(shown(), (std::vector { 7, 8, 9 }));
    pages->setData(std::vector { 1, 2, 3, 4 }, false);
    EXPECT_EQ(ui->TextOf("txtPage"), "2/2") << "the list shrank by a page and more";
    pages->setData(std::vector<int>());
    EXPECT_EQ(ui->TextOf("txtPage"), "1/1");
    EXPECT_TRUE(shown().empty());
}

namespace {

constexpr const char* tabs = R"xml(<UIView name="TestTabs" class="TabsPanel"><Column at="center">
  <TabController id="tabs" pages="pageA,pageB,pageC" clickCB="OnTab">
    <Button id="tabA" text="A"/><Button id="tabB" text="B"/><Button id="tabC" text="C"><OpenFunc btnType="471"/></Button>
  </TabController>
  <Label id="pageA" text="a"/><Label id="pageB" text="b"/><Label id="pageC" text="c"/>
</Column></UIView>)xml";

class TabsPanel : public UIViewController<> {
public:
    void OnTab(int32_t index) { told += std::to_string(index); }
    std::string told;
    Ref<TabController> tabs;
};

}

DESCRIBE(TabsPanel, tabs, OnTab)

TEST_F(CellsTest, TabsTurnPagesUnlessTheyAreLocked)
{
    if (!templates.Has("TestTabs"))
        templates.LoadText("test tabs", tabs);
    Load(R"({ "user": { "lv": 2 } })");
    UIViewSwitcher::LoadToState(UIController::Canvas(), "TestTabs", ViewState::Show);
    client.Pass(0.5);
    const auto panel = ui->object->FindAll<TabsPanel>().at(0);
    EXPECT_TRUE(ui->Find("pageA") && !ui->Find("pageB"));
    ui->Click("tabB");
    EXPECT_TRUE(ui->Find("pageB") && !ui->Find("pageA"));
    panel->tabs->OnSwitchTab(2);
    EXPECT_TRUE(ui->Find("pageB")) << "its function isn't open yet";
    panel->tabs->hide(1);
    EXPECT_TRUE(ui->Find("pageA"));
    EXPECT_EQ(panel->told, "010");
}

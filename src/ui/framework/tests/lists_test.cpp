/*
 * Opens small screens built from template text, gives their lists and shapes some data, and checks
 * which cells appear, where things lie and what a touch hits. The text in lists refers by name to
 * the cell and screen classes declared here, and ListsTest loads it and opens a screen from it.
 * Where a change needs frames to show, the test lets client.Pass run before it looks. RankScreen
 * and MountCell keep a record of the calls they get, which the tests read back.
 */
#include "data/base/dbhandle.h"
#include "data/mounts/rows.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "ui/framework/cells/dressupcomcell.h"
#include "ui/framework/effects/circleimage.h"
#include "ui/framework/lists/datalistcontroller.h"
#include "ui/framework/lists/itemslist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/layoutmiddle.h"
#include "ui/framework/views/uicontroller.h"

// Tests of lists in screens, and of the shapes and rows that templates put into them.

namespace {

class RankCell : public UIDataController<std::string> {
    void UpdateUI() override { txtName->text = Data(); }
    Ref<Label> txtName;
};

// Writes down the index of each cell it is asked to update, so a test can read from told which
// part of the list was filled and in what order.
class RankScreen : public GridDataListController<std::string> {
public:
    std::string told;

private:
    void OnBeforeShow() override
    {
        for (int i = 0; i < 100; ++i)
            dataList.push_back("Player " + std::to_string(i));
        Show(20);
    }
    // OnUpdateCell looks for this tag, which proves that a cell is announced as new before it is
    // filled.
    void OnNewCell(Ref<Cell> cell, int32_t) override { cell->object->tag = "known"; }
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override
    {
        EXPECT_EQ(cell->object->tag, "known");
        told += std::to_string(index) + " ";
    }
};

class FriendList : public TableViewList<std::string> { };

class MountCell : public DressUpComCell<Base_ride> {
public:
    int32_t clicks = 0;

private:
    void OnClickCommonCell(Ref<CommonCell>) override { ++clicks; }
};

// Both tables in TestRank have the id tbView, one for the screen and one inside FriendList, so
// each list must find its own.
constexpr const char* lists = R"xml(<Templates>
  <UIView name="TestRank" class="RankScreen">
    <TableView id="tbView" cell="RankCell" cols="2" at="left" w="400" h="100"/>
    <Box at="right" w="300"><FriendList/><TableView id="tbView" cell="RankCell" h="100"/></Box>
  </UIView>
  <Cell name="RankCell" class="RankCell" h="50"><Label id="txtName"/></Cell>
  <UIView name="TestMounts"><MountCell id="mount" at="center" w="90" h="90"><Image id="objMark" at="top right" src="ui/check" hidden="true"/></MountCell></UIView>
  <UIView name="TestShapes">
    <Button id="below" at="center" w="200" h="200"/>
    <CircleImage id="disc" at="center" w="200" h="200" src="item/coin" segements="40"/>
    <LayoutMiddle id="line" at="top" w="400" h="100" interval="60">
      <Image id="a" size="40"/><Image id="b" size="20" hidden="true"/><Image id="c" size="40"/>
    </LayoutMiddle>
    <newSliderBoxsController id="boxes" at="bottom" w="600" h="90"><Bar id="Slider" w="600"/></newSliderBoxsController>
  </UIView>
</Templates>)xml";

class ListsTest : public PortsTest {
protected:
    ListsTest()
    {
        // The fixture is built anew for each test while templates outlasts it, so the text is
        // loaded only once.
        if (!templates.Has("TestRank"))
            templates.LoadText("test lists", lists);
    }
    Ref<GameObject> Open(const char* name)
    {
        MainController::OpenUI(name);
        client.Pass(0.5);
        return UIViewManager::FindPanel(name)->object;
    }

    const Ref<Ui> ui = client.ui;
};

}

// The template knows these classes only by name; txtName is listed so that the Label with that id
// can reach the field UpdateUI writes to.
DESCRIBE(RankCell, txtName)
DESCRIBE(RankScreen)
DESCRIBE(FriendList)
DESCRIBE(MountCell)

TEST_F(ListsTest, AScreenHearsOfItsCells)
{
    const auto screen = Open("TestRank")->Find<RankScreen>();
    // The table is 100 high and a row 50, so two lines fit; the 8 cells are 4 lines of 2, two more
    // than can be seen.
    EXPECT_EQ(screen->told, "40 41 42 43 44 45 46 47 ") << "it begins at line 20";
    screen->told.clear();
    screen->ReloadToTop();
    client.Pass(0.1);
    EXPECT_EQ(screen->told, "0 1 2 3 4 5 6 7 ");
    const auto friends = screen->object->FindAll<FriendList>().at(0);
    friends->dataList = { "Anna" };
    friends->Reload();
    client.Pass(0.1);
    EXPECT_EQ(friends->tbView->Kids().size(), 1u);
}

TEST_F(ListsTest, AMountHasAMarkAndNoTip)
{
    const auto cell = Open("TestMounts")->FindAll<MountCell>().at(0);
    const auto mount = DBH().SelectFirstDB<Base_ride>("base_ride", "");
    cell->Data(mount);
    // Giving the same mount again must reuse or replace the inner cell, not add a second one.
    cell->Data(mount);
    const auto shown = cell->object->FindAll<CommonCell>();
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->Data()->name, mount->name);
    EXPECT_FALSE(cell->IsMark());
    cell->SetMark(true);
    EXPECT_TRUE(cell->IsMark());
    client.Pass(0.1);
    ui->Click("mount");
    // Leaves a tip the same half second that Open gives a screen, so its absence below means that
    // the click did not ask for one.
    client.Pass(0.5);
    EXPECT_EQ(cell->clicks, 1);
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TipRide"));
}

TEST_F(ListsTest, ADiscIsTouchedWhereItIsDrawn)
{
    const auto view = Open("TestShapes");
    const auto disc = view->FindAll<CircleImage>().at(0);
    disc->hold.Add(*view->Find<UIView>(), &UIView::keyDownHelp); // a widget without handlers takes no touches
    // Presses at an offset from the middle of the disc and notes whether the disc took it. The
    // release is 400 to the right, outside the 200 wide shapes, and leaves no finger down for the
    // next call.
    const auto at = [&](float x, float y) {
        const glm::vec2 point = disc->OnScreen().Middle() + glm::vec2(x, y);
        ui->Down(0, point);
        const bool isDisc = disc->IsPressed();
        ui->Up(0, point + glm::vec2(400, 0));
        return isDisc;
    };
    EXPECT_TRUE(at(95, 0));
    EXPECT_FALSE(at(90, 90)) << "a corner";
    // With a radius of 100 and a thickness of 30 the ring runs from 70 to 100, so 0 misses it and
    // 85 hits it.
    disc->fill = false;
    disc->thickness = 30;
    EXPECT_FALSE(at(0, 0)) << "the hole of the ring";
    EXPECT_TRUE(at(0, 85));
    // The points below are 50 from the middle, inside the hole of the ring, so the disc must be
    // full again first.
    disc->fill = true;
    disc->fillPercent = 0.5f;
    EXPECT_TRUE(at(0, -50)) << "the upper half is left";
    EXPECT_FALSE(at(0, 50));
}

TEST_F(ListsTest, AWishTellsWhatIsMissing)
{
    const auto wish = templates.Make("WishCellMatrial", *ui)->Find<WishCellMatrial>();
    wish->Data(New<WishCellMatrialVo>("i_1301:10"));
    EXPECT_TRUE(wish->object->FindAll<Label>(Look::Everywhere).back()->text.ends_with("/10"));
}

TEST_F(ListsTest, BoxesStandAlongTheirBar)
{
    const auto view = Open("TestShapes");
    // Measured from the middle of the line, so the numbers do not depend on the screen size.
    const auto middle = [&](const char* id) { return ui->Find(id)->OnScreen().Middle().x - ui->Find("line")->OnScreen().Middle().x; };
    // The hidden b takes no place: two images 60 apart stand at -30 and 30, where three would put
    // a and c at -60 and 60.
    EXPECT_EQ(middle("a"), -30);
    EXPECT_EQ(middle("c"), 30);

    const auto bar = view->FindAll<newSliderBoxsController>().at(0);
    // Box i of n stands at 600 * i / n, counted from 1. Going from 4 to 2 also shows that the
    // cells of the longer list are no longer found.
    for (const size_t count : { 4u, 2u }) {
        bar->SetData(std::vector<std::string>(count, "10#i_1301:5"), "0000");
        client.Pass(0.1);
        std::vector<float> places;
        for (const auto& box : view->FindAll<newSliderBoxsCell>())
            places.push_back(std::round(box->OnScreen().Middle().x - bar->OnScreen().x));
        EXPECT_EQ(places, count == 4 ? (std::vector<float> { 150, 300, 450, 600 }) : (std::vector<float> { 300, 600 }));
    }
}

#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/texts/rows.h"
#include "data/unlocks/rows.h"
#include "net/socketcontroller.h"
#include "platform/ui/lights.h"
#include "platform/ui/list.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "testing/leftovers.h"
#include "ui/common/awards/geteffect.h"
#include "ui/common/awards/power.h"
#include "ui/common/awards/tipawardbox.h"
#include "ui/common/awards/tipawardnew.h"
#include "ui/common/awards/tipawardsdrop.h"
#include "ui/common/dialogs/tipexplain.h"
#include "ui/common/dialogs/tipopenfunc.h"
#include "ui/common/dialogs/tipsharpness.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipbrief.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/things/photoview.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/common/things/tipsuperequip.h"
#include "ui/common/widgets/btnmanager.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"

namespace {

class Notices : public GameTest {
protected:
    Notices()
    {
        server::Player& player = client.game.Find("known");
        json::object& user = player.Record("user");
        for (const auto& [name, value] : json::object { { "uid", player.Uid() }, { "name", "Anna" }, { "roleId", 1001 }, { "lv", 12 },
                 { "oldLv", 12 }, { "action", 500 }, { "gold", 1000 }, { "spar", 1000 }, { "fight", 1000 } })
            user[name] = value;
        player.TakeShares();
        json::object all = player.All();
        SocketController::before(all);
        UpDatePower::powerOld(1000);
        client.Pass(0.5);
        before_ = Leftovers(client);
    }

    void ExpectNothingLeft() { EXPECT_EQ(Leftovers(client), before_); }

    void Tap(double seconds = 0.5)
    {
        client.ui->Down(0, { 40, 560 });
        client.Pass(0.04);
        client.ui->Up(0, { 40, 560 });
        client.Pass(seconds);
    }
    std::vector<Ptr<Base_openFunc>> Functions(size_t count) const
    {
        const auto& all = Rows<Base_openFunc>().All();
        return { all.begin(), all.begin() + ptrdiff_t(count) };
    }
    /// Counts the prizes that have appeared. Only these may open a tip when they are touched.
    size_t Revealed() const
    {
        size_t count = 0;
        for (const auto& each : client.ui->object->FindAll<TipAwardNewCell>()) {
            const auto cell = each->transform->Find("cell")->Find<Widget>();
            EXPECT_EQ(cell->touch == Touchable::On, cell->alpha > 0);
            count += cell->alpha > 0;
        }
        return count;
    }

    std::string before_;
};

}

TEST_F(Notices, PrizesComeOneAfterTheOtherAndCannotBeSkipped)
{
    world.Get<Popups>().areOff = true; // without lessons, during which a tap anywhere goes on
    MainController::OpenUI("TipAwardNew", { .data = std::string("gold:1,spar:2,i_1012:3,e_30101:1,p_1004:1,gold:6,gold:7,gold:8") });
    client.Pass(0.2);
    ASSERT_TRUE(world.Get<Attention>().IsTaken());
    client.Pass(4.2);
    EXPECT_EQ(Revealed(), 7u);
    client.Pass(0.5);
    EXPECT_EQ(Revealed(), 8u);
    Tap(0.1);
    EXPECT_TRUE(UIViewManager::FindPanel("TipAwardNew"));
    client.Pass(0.5);
    Tap();
    EXPECT_FALSE(UIViewManager::FindPanel("TipAwardNew"));
    ExpectNothingLeft();
}

TEST_F(Notices, WhatIsWonMeanwhileJoinsTheReveal)
{
    world.Get<Popups>().areOff = true; // without lessons, during which a tap anywhere goes on
    MainController::OpenUI("TipAwardNew", { .data = std::string("gold:1") });
    client.Pass(0.12);
    MainController::OpenUI("TipAwardNew", { .data = std::string("spar:2") }); // while the window is opening
    client.Pass(1.6);
    MainController::OpenUI("TipAwardNew", { .data = std::string("i_1012:3") });
    client.Pass(1.5);
    EXPECT_EQ(Revealed(), 3u);
    client.Pass(1);
    MainController::OpenUI("TipAwardNew", { .data = std::string("i_1013:3") }); // after all prizes were revealed
    client.Pass(0.1);
    EXPECT_TRUE(client.ui->Find("TipBlock"));
    client.Pass(1.5);
    EXPECT_EQ(Revealed(), 4u);
    Tap();
    ExpectNothingLeft();
}

TEST_F(Notices, ARevealThatIsTakenAwayLeavesNoBlock)
{
    MainController::OpenUI("TipAwardNew", { .data = std::string("gold:1,spar:2") });
    client.Pass(1.2);
    UIController::instance()->Clear();
    client.Pass(0.2);
    EXPECT_FALSE(client.ui->Find("TipBlock"));
    EXPECT_FALSE(world.Get<Attention>().IsTaken());
}

TEST_F(Notices, GrownPowerIsCountedInAndGoes)
{
    const auto line = [&] { return client.ui->TextOf("txt_powerTotal"); };
    const int32_t power = User_pet::UserFightPower();
    UpDatePower::powerOld(power - 350);
    TipPort::ViewPowerUp();
    client.Pass(0.2);
    EXPECT_EQ(line(), fmt::format("{} + 350", power - 350));
    client.Pass(2.3);
    EXPECT_EQ(line(), fmt::format("{} + 0", power));
    EXPECT_EQ(UpDatePower::powerOld(), power);
    TipPort::ViewPowerUp();
    client.Pass(1.5);
    EXPECT_FALSE(client.ui->Find("TipPowerUpV2")) << "nothing was gained since";
    ExpectNothingLeft();
}

TEST_F(Notices, OpenedFunctionsTakeATapEachAndThenTheRestFollows)
{
    int told = 0;
    TipOpenFunc::lvUpCallBack = [&] { ++told; };
    UpDatePower::powerOld(User_pet::UserFightPower() - 10);
    TipPort::ViewOpenFunc(New<TipOpenFuncVO>(true, Functions(3)));
    client.Pass(0.4);
    Tap(0.1); // too early, so it has no effect
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(told, 0);
        EXPECT_FALSE(client.ui->Find("TipPowerUpV2"));
        EXPECT_EQ(client.ui->TextOf("textName"), Functions(3)[size_t(i)]->name2);
        client.Pass(1.2);
        Tap(0.2);
    }
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(client.ui->Find("TipPowerUpV2")) << "it waited for the notice";
    client.Pass(5);
    ExpectNothingLeft();
}

TEST_F(Notices, FunctionsThatOpenMeanwhileAreToldAfterwards)
{
    const auto functions = Functions(3);
    TipPort::ViewOpenFunc(New<TipOpenFuncVO>(true, std::vector { functions[0], functions[1] }));
    client.Pass(1.6);
    TipPort::ViewOpenFunc(New<TipOpenFuncVO>(true, std::vector { functions[2] }));
    client.Pass(0.2);
    for (const auto& function : functions) {
        EXPECT_EQ(client.ui->TextOf("textName"), function->name2);
        Tap(1.6);
    }
    client.Pass(5);
    ExpectNothingLeft();
}

TEST_F(Notices, ThePreviewOfAFunctionIsOnlyClosed)
{
    int told = 0;
    TipOpenFunc::lvUpCallBack = [&] { ++told; };
    TipPort::ViewOpenFunc(New<TipOpenFuncVO>(false, Functions(1)));
    client.Pass(0.4);
    Tap();
    TipPort::ViewOpenFunc(New<TipOpenFuncVO>(true, Functions(0))); // nothing to announce, so there must be no empty window
    client.Pass(0.6);
    EXPECT_EQ(told, 0);
    ExpectNothingLeft();
}

TEST_F(Notices, AwardsDropAndFlyToTheirCounters)
{
    const auto icons = [&] { return client.ui->object->FindAll<AwardDrop>().size(); };
    TipAwardsDropVO drop;
    drop.awards = "spar:10,action:5,i_1012:2,p_1004:1"; // heroes don't drop
    TipPort::ViewAwardsDrop(New<TipAwardsDropVO>(drop));
    client.Pass(0.1);
    EXPECT_TRUE(icons() == 3 || icons() == 4);
    client.Pass(1);
    const size_t first = icons();
    drop.awards = "gold:100"; // while the others are still lying there
    TipPort::ViewAwardsDrop(New<TipAwardsDropVO>(drop));
    client.Pass(0.1);
    EXPECT_TRUE(icons() - first == 3 || icons() - first == 4);
    client.Pass(1.9);
    EXPECT_TRUE(UIViewManager::FindPanel("TipAwardsDrop")) << "the second batch is still on its way";
    client.Pass(4);
    ExpectNothingLeft();
    drop.awards = "";
    TipPort::ViewAwardsDrop(New<TipAwardsDropVO>(drop));
    client.Pass(0.2);
    ExpectNothingLeft();
}

TEST_F(Notices, ANewLevelIsToldToTheServerAndBringsItsNews)
{
    EXPECT_FALSE(Tip_TeamLvUp::CheckOldLvUp());
    int told = 0;
    DataPort::user->data->lv = 14;
    DataPort::isFirstLoginImpulse = false; // otherwise the gift for the first recharge may come first
    DataPort::user->data->teachID = 99;
    EXPECT_TRUE(Tip_TeamLvUp::CheckOldLvUp([&] { ++told; }));
    client.Pass(0.5);
    EXPECT_EQ(client.ui->TextOf("txt_lvNew"), "14");
    int32_t action = 0;
    for (const auto& row : Rows<Base_exp>().All())
        action += row->lv == 13 || row->lv == 14 ? row->addAction : 0;
    EXPECT_EQ(client.ui->TextOf("txt_newAction"), fmt::format("+{}", action));
    for (int i = 0; i < 30 && told == 0; ++i) {
        client.Pass(1);
        Tap(0.2);
    }
    EXPECT_EQ(told, 1);
    client.Pass(5);
    EXPECT_FALSE(world.Get<Attention>().IsTaken());
}

TEST_F(Notices, ABriefTipStandsInsideTheScreenForAsLongAsTheFingerStays)
{
    const auto brief = [&] { return client.ui->Find("TipBrief"); };
    TipPort::ViewBriefShow(New<TipBriefVO>("One", "A few words about it.", glm::vec2(1270, 20)));
    client.Pass(0.3);
    TipPort::ViewBriefShow(New<TipBriefVO>("Two", "Others", glm::vec2(200, 300)));
    client.Pass(0.3);
    EXPECT_EQ(client.ui->TextOf("TipBrief/txtTitle"), "One");
    const layout::Rect place = brief()->OnScreen();
    EXPECT_LE(place.x + place.w, 1280.5f);
    EXPECT_GE(place.y, -0.5f);
    TipPort::ViewBriefHide();
    client.Pass(0.1);
    ExpectNothingLeft();
}

/// Each window that covers the screen must close when the player taps beside it, and with the back key.
TEST_F(Notices, EveryWindowCanBeClosed)
{
    const std::string awards = "gold:5,i_1012:1";
    const std::vector<std::function<void()>> windows {
        [&] { TipAwardBox::Show(awards, "Ten tasks"); },
        [&] { TipMonsterAward::Show(awards); },
        [&] { MainController::OpenUI("TipEggAwards", { .data = awards }); },
        [&] { ShowGetEffect("gold:1,e_30106:1"); },
        [&] { TipPort::ViewExplain(12); },
        [&] { TipPort::ShowPreviewLook(New<RankingCompetitionTipVo>("First", "func/gift", awards)); },
        [&] { TipSuperEquip::Show(); },
    };
    for (const auto& open : windows) {
        open();
        client.Pass(1.5);
        EXPECT_NE(Leftovers(client), before_) << "nothing opened";
        Tap(3);
        ExpectNothingLeft();
        open();
        client.Pass(1.5);
        client.ui->back();
        client.Pass(3);
        ExpectNothingLeft();
    }
}

/// The rows of the table come from many folders. If two had the same number, one could never be opened.
TEST_F(Notices, EachExplanationHasANumberOfItsOwn)
{
    std::set<int32_t> numbers;
    for (const auto& row : DBH().SelectDB<Base_explain>("base_explain"))
        EXPECT_TRUE(numbers.insert(row->eid).second) << row->eid << ": " << row->name;
}

TEST_F(Notices, ExplanationsAndRulesHaveTheirNumbers)
{
    const std::string exchange = TipExplain::FormatData("#num1$ give #exchange1$, #num99$", 12);
    EXPECT_EQ(exchange.find("#num1$"), std::string::npos);
    EXPECT_NE(exchange.find("#num99$"), std::string::npos);
    EXPECT_EQ(TipExplain::FormatData("#num1$", 3), "#num1$");
    EXPECT_NE(Rule::createInfo(DisplayType::SoulStone).find("%"), std::string::npos);
    EXPECT_EQ(Rule::createInfo(DisplayType::Equip), "");
}

namespace {

/// Records the signals that small parts of screens emit.
class Ear : public Component {
public:
    void Down() { told += "down "; }
    void Up() { told += "up "; }
    void Click() { told += "click "; }
    void Esc() { told += "out "; }
    void Long() { told += "long "; }

    std::string told;
};

}

DESCRIBE(Ear, Down, Up, Click, Esc, Long)

class Parts : public Notices {
protected:
    template <class T> Ref<T> Open(const std::string& xml)
    {
        const std::string name = "Test" + std::string(Class::Of<T>().name);
        templates.LoadText(name, fmt::format("<Box name='{}' at='center' w='600' h='400'>{}</Box>", name, xml));
        const auto made = templates.Make(name, world, UIController::CanvasFront());
        client.Pass(0.1);
        return made->FindAll<T>(Look::Everywhere).at(0);
    }
};

TEST_F(Parts, APressThatLeavesIsNoClick)
{
    const auto ear = Open<Ear>("<Ear/><Image id='thing' at='center' size='80' src='ui/star'>"
                               "<BtnDownUpEsc Down='Down' Up='Up' Click='Click' Esc='Esc' LongDown='Long' isScale='true'/></Image>");
    client.ui->Click("thing");
    EXPECT_EQ(std::exchange(ear->told, ""), "down up click ");
    client.ui->LongPress("thing", 1.2);
    EXPECT_EQ(std::exchange(ear->told, ""), "down long up click ");
    client.ui->Down(0, client.ui->Find("thing")->OnScreen().Middle());
    client.Pass(0.1);
    EXPECT_FLOAT_EQ(client.ui->Find("thing")->scale.x, 0.95f);
    client.ui->Move(0, { 30, 30 });
    client.Pass(0.7);
    client.ui->Up(0, { 30, 30 });
    client.Pass(0.1);
    EXPECT_EQ(ear->told, "down out up ");
    EXPECT_FLOAT_EQ(client.ui->Find("thing")->scale.x, 1);
}

TEST_F(Parts, TabsWithAFilterRunWithoutBeingChosen)
{
    const auto row = Open<Row>("<Row gap='10'><Button id='a' w='90'><Box id='enabled'/><Box id='disabled'/></Button>"
                               "<Button id='b' w='90'><Box id='enabled'/><Box id='disabled'/></Button></Row>");
    std::string ran;
    BtnArrSwitch tabs({ row->transform->Child(0), row->transform->Child(1) }, { [&] { ran += "a"; }, [&] { ran += "b"; } }, { 2 });
    tabs.initSelect(1);
    client.ui->Click("b");
    client.ui->Click("a");
    EXPECT_EQ(ran, "ab");
    EXPECT_EQ(tabs.currID(), 0);
    tabs.ClearFilterIDs({ 2 });
    client.ui->Click("b");
    EXPECT_EQ(tabs.currID(), 1);
    EXPECT_FALSE(row->transform->Find("a/enabled")->Active());
    tabs.initSelect(0);
    EXPECT_EQ(tabs.currID(), -1);
    EXPECT_EQ(ran, "abb");
}

TEST_F(Parts, StarsFollowTheTableOfGrowth)
{
    const auto stars = Open<StarImage>("<StarImage starSizeW='52' Grow='3'/>");
    EXPECT_EQ(stars->Star(), 3);
    EXPECT_EQ(stars->Wanted(), glm::vec2(156, 52));
    stars->Grow(99'999); // there is no such level, so nothing changes
    EXPECT_EQ(stars->Star(), 3);
}

TEST_F(Parts, PhotosTakeTurnsAndBeginAnew)
{
    const auto photos = Open<PhotoViewController>(
        "<PhotoViewController w='120' h='120' clip='true'>"
        "<CommonCell id='cells' w='120' h='120'/><CommonCell id='cells' w='120' h='120'/></PhotoViewController>");
    const auto vo = New<PhotoViewVo>();
    vo->dataList = { "gold:1", "spar:1", "i_1012:1" };
    vo->startPosition = 3; // beyond the last one
    photos->SetData(vo);
    photos->Reset();
    photos->Play();
    std::string seen;
    for (int i = 0; i < 4; ++i) {
        seen += std::to_string(photos->Position());
        client.Pass(3.65);
    }
    EXPECT_EQ(seen, "0120");
}

TEST_F(Parts, APlaceForAPrizeIsFilledAgainAndAgain)
{
    const auto place = Open<AwardCell>("<AwardCell w='84' h='84'/>");
    for (const char* award : { "gold:5", "i_1012:3" }) {
        place->SetData(New<CommonCellData>(award));
        client.Pass(0.1);
        EXPECT_EQ(place->commonCell()->Place().w, 84);
        place->ClearData();
        EXPECT_FALSE(place->commonCellData());
    }
}

TEST_F(Parts, EntriesThatAreScrolledIntoSightAreToldToo)
{
    const auto list = Open<CellItemList>("<CellItemList flow='row' w='300' h='84'/>");
    std::set<int32_t> told;
    list->OnUpdateCommonCell = [&](int32_t index, Ref<CommonCell>) { told.insert(index); };
    list->setData(std::vector<std::string>(30, "i_1012"));
    client.Pass(0.2);
    EXPECT_TRUE(told.contains(0));
    EXPECT_FALSE(told.contains(29));
    list->Offset(list->Longest());
    client.Pass(0.2);
    EXPECT_TRUE(told.contains(29));
}

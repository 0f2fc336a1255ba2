#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/heroes/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/things/getwayport.h"
#include "data/unlocks/openfunc.h"
#include "platform/ui/templatefile.h"
#include "platform/ui/templates.h"
#include "testing/ports.h"
#include "testing/screentexts.h"
#include "testing/tourwords.h"
#include "tools/pack/viewnames.h"
#include "ui/common/awards/power.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewpipeline.h"

#include <iterator>
#include <set>
#include <sstream>

using namespace GetWayToName;

namespace {

/// The main screen of the player "known".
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

    /// Returns the name of the topmost screen.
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
    const std::set<std::string> silent { "TipAwardsDrop", "TipSys", "TipUp" }; // these close at once when they have nothing to show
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

/// Without its feature, a screen that tables and templates name is "not open yet". So the build only warns of such a name.
TEST_F(AllScreensTest, TablesAndTemplatesNameScreensThatExist)
{
    EXPECT_EQ(WrongViewNames(), std::vector<std::string>());
    for (const auto& rule : OpenFunc::baseList())
        EXPECT_EQ(OpenFunc::isOpenServer(rule->typeID), -1) << rule->name << " is switched off, as it has no screen";
}

/// Players with another version of the game get the main screen of their host. They can't open the town if it has a class or an operation
/// that their version doesn't know, or lacks the widget for a member that their version describes. So such names stay, also those that only
/// earlier versions need.
TEST_F(AllScreensTest, OtherVersionsCanOpenTheMainScreen)
{
    std::istringstream words(R"(
Backdrop BackKey Bar Box Breathe BtnFuncCell Button ChatMain ChatMain.chatContent ChatMain.hint ChatWorldScroll
ChatWorldScroll.txtContent ChatWorldScroll.txtName ChatWorldScroll.window ClickAddAction ClickAddGold ClickSortAll ClickSortLv
ClickSortQuality ClickSpar Column CommonCell CommonCell.back CommonCell.border CommonCell.chosen CommonCell.heroQuality CommonCell.icon
CommonCell.imgVip CommonCell.mark CommonCell.markPiece CommonCell.markSoul CommonCell.txtLv CommonCell.txtNum CommonCell.txtPhase
Countdown DropDown FreeBoxBtn FreeBoxBtn.FreeBox FreeBoxBtn.obj_eff FreeBoxBtn.txt_number FreeBoxBtn.txt_time FuncTrailerBtn Glow Grid
GuildFightBtnEnter GuildFightBtnEnter.txtObj GuildFightBtnEnter.txtTime HeroSkillReNew Image Label List MainActivityBtn MainBarShowHide
MainBarShowHide.bar_Floor MainBarShowHide.bar_Main MainBarShowHide.bar_Menu MainBarShowHide.bar_Top MainBarShowHide.chatMain
MainBarShowHide.commonBg MainBarShowHide.topBtnsObj MainBarShowHide.topBtnsSortObj MainBarShowHide.townCover MainBtnAnimCtrl
MainBtnAnimCtrl.btnDown MainBtnAnimCtrl.btnRight MainBtnAnimCtrl.mainBtn MainController MainController.activBtnList
MainController.m_ContainerFarm MainController.m_ContainerFrontTop MainController.m_ContainerMiddle MainController.m_ContainerNormal
MainController.m_ContainerTop MainController.obj_limitgift_btn MainController.objBtnRankCharge MainController.objBtnRankUse
MainFuncTrailer MainFuncTrailer.txt_name MainHeroIcon MainMenuList MainMenuList.btnYueCard MainMenuList.ContParent MainMenuNpcTalkBtn
MainMiddleBtn MainMiddleBtn.particles MainMissionBtn MainMissionBtn.boxMission MainMissionBtn.imgTan MainMissionBtn.imgWen
MainMissionBtn.txt MainTop MainTop.action MainTop.actionP MainTop.btn_FirstRecharge MainTop.gold MainTop.goldP MainTop.img_Bg
MainTop.img_exp MainTop.lvLabs MainTop.qulaityDropdown MainTop.spar MainTop.sparP MainTop.tabSort MainTop.txt_exp MainTop.txt_lv
MainTop.txt_name MainTop.txt_power MainTop.txt_vipLv MainTop.txtServerTime MainTopBtn MainTopBtn.btnHelp MainTopBtn.txtTitle
MissionMainListController Note Note.txtMain NoteUIController OnChoice OnClick onClick OnClickActivBtn OnClickBack OnClickBtn
OnClickChargeBtn OnClickChat onClickCity OnClickCloseUI OnClickHelp onClickMain OnClickMainMission onClickNpcTalk OnClickOpenUI
OnClickPlan OnClikShowRankCharge OnOver Open Purse Purse.icon Purse.plus Purse.txtCount QualityDropDown QualityDropDown.choice RedNode
RedNodeController Row ShowAll Space Tabs TimelimitDressBtn TipGetNewItem TipGetNewItem.btn TipGetNewItem.cell TipGetNewItem.txt_name
Town::TownStick Town::TownStick.base Town::TownStick.rotateRectTransform Town::TownStick.thumb TownNames UIView)");
    const std::set<std::string> known(std::istream_iterator<std::string>(words), {});
    std::set<std::string> needed, ids;
    const auto usual = std::exchange(onTemplateMade, [&](const GameObject&, const TemplateElement& element) {
        ids.insert(element.id);
        for (const TemplateElement::Part& part : element.parts) {
            needed.emplace(part.type->name);
            for (const TemplateElement::Handler& handler : part.handlers)
                needed.insert(handler.operation);
            for (const Field* field : part.mustBeFilled)
                needed.insert(fmt::format("{}.{}", part.type->name, field->name));
        }
    });
    templates.Make("Main", *ui)->Destroy(When::Now);
    onTemplateMade = usual;
    for (const std::string& name : needed)
        EXPECT_TRUE(known.contains(name)) << "other versions don't have " << name;
    for (const std::string& name : known)
        EXPECT_TRUE(needed.contains(name) || ids.contains(name.substr(name.find('.') + 1))) << "other versions need " << name;
}

/// Whatever a press opens must be in front of everything. Closing a window shows the screens that were there before, while a page replaces
/// them.
TEST_F(AllScreensTest, EachOpensOnTop)
{
    const std::string below = "VIP"; // a screen in the highest layer of the main screen
    const std::set<std::string> others { "Main", "GulfTreasure", "TipUp", "TipSys", "TipAwardsDrop", "TipGoto",
        below }; // notices, and screens with a scene of their own
    size_t tried = 0;
    for (const std::string& name : templates.NamesOf<UIView>()) {
        if (others.contains(name) || name.starts_with("Test"))
            continue;
        MainController::Reopen(below, {});
        client.Pass(0.5);
        ASSERT_EQ(Top(), below) << "before " << name;
        ui->pressEnded(*ui, true);
        const bool isReveal = name == "TipAwardNew"; // touches are blocked until all prizes are revealed
        MainController::Reopen(name, { .data = name == "TipExplain" ? Any(1) : isReveal ? Any("gold:1") : Any() });
        client.Pass(isReveal ? 3 : 0.5);
        const auto panel = UIViewManager::FindPanel(name);
        if (panel && panel->object->ActiveInScene()) { // some screens need data, or a higher level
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

/// A page fades out for a moment while the next one is in its place already. What belongs to the first one must not lie over the next. But
/// a page that stays until a window stands keeps its bars until then.
TEST_F(AllScreensTest, BarsChangeTogetherWithThePage)
{
    const auto expectBarsOf = [&](const std::string& name) {
        const Ref<Widget> chat = ui->Find("chatMain");
        EXPECT_EQ(bool(ui->Find("tabSort")), name == "HeroPet") << name;
        EXPECT_EQ(chat && chat->transform->Parent() == MainController::ContainerTop(), name == "GuildMember") << name;
    };
    const auto expectOnceItStands = [&](const std::string& name, const std::string& bars) {
        client.PassUntil([&] { return bool(UIViewManager::FindStanding(name)); }, 1);
        expectBarsOf(bars);
        client.Pass(0.5);
    };
    for (const std::string name : { "HeroPet", "GuildMember" }) {
        Open(name);
        expectBarsOf(name);
        MainController::OpenUI("GuildBoss");
        expectOnceItStands("GuildBoss", "GuildBoss");
        MainTopBtn::instance()->OnClickBack();
        expectOnceItStands(name, name);
        MainController::CloseUI(name);
        MainController::OpenUI("Options");
        expectOnceItStands("Options", name);
        expectBarsOf("Options");
        MainController::CloseUI("Options");
        client.Pass(0.5);
    }
}

TEST_F(AllScreensTest, GrownPowerLeavesTheFiltersFree)
{
    Open("HeroPet");
    UpDatePower::powerOld(User_pet::UserFightPower() - 10);
    TipPort::ViewPowerUp();
    client.Pass(0.5);
    const auto tip = ui->Find("TipPowerUpV2")->OnScreen();
    EXPECT_LT(tip.x + tip.w, ui->Find("tabSort")->OnScreen().x);
}

/// The hall for newcomers closes at once if nothing is on there. Whoever came from another page is there again.
TEST_F(AllScreensTest, AnEmptyHallLeadsBack)
{
    const Ptr<Base_activity> bank = DataPort::activity->baseActivList.Find(3); // the id in base_activity
    DataPort::activity->baseActivList.Clear();
    DataPort::activity->baseActivList.Add(bank);
    DataPort::activity->bankTime = 0; // there was a bank, but it is closed
    for (const std::string from : { "Main", "HeroPet", "FormationV2" }) {
        if (from != "Main")
            Open(from);
        Open("Activity");
        client.Pass(0.5);
        EXPECT_EQ(Top(), from);
        MainTopBtn::instance()->OnClickBack();
        client.Pass(0.5);
        EXPECT_EQ(Top(), "Main") << "from " << from;
    }
}

/// If a page opens another one, "back" must return to the first.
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
            tried += !UIViewManager::HasPanelActiv(name); // pages in higher layers stay open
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

/// The button "Go" must open a screen, or show a notice that says why not. It appears at missions, and in the list of places where a thing
/// can be got.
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
            client.Pass(3); // until the last notice has disappeared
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

namespace {

/// Changes the player's records on the server, and compares the texts of an open screen with those of one that is opened anew.
class OpenScreensTest : public AllScreensTest {
protected:
    /// The tabs that are pressed one after the other. Each has the index of its row of tabs among the visible ones, and its index in that
    /// row.
    using Way = std::vector<std::pair<size_t, int32_t>>;

    static std::vector<Ref<Tabs>> TabsOf(const std::string& screen)
    {
        const auto view = UIViewManager::FindPanel(screen);
        return view ? view->object->FindAll<Tabs>() : std::vector<Ref<Tabs>>();
    }

    static std::vector<Widget*> ButtonsOf(const Tabs& tabs)
    {
        std::vector<Widget*> buttons;
        std::ranges::copy_if(
            tabs.Kids(), std::back_inserter(buttons), [](Widget* kid) { return dynamic_cast<Button*>(kid) && kid->Shown(); });
        return buttons;
    }

    /// Opens a screen and presses these tabs. Returns whether that was possible. `fresh` gets the rows of tabs that have appeared after the
    /// last press.
    bool OpenAt(const std::string& line, const Way& way, std::vector<size_t>* fresh = nullptr)
    {
        const std::vector<std::string> words = tour::ReadLine(line);
        MainController::Reopen(words[0], { .data = tour::DataOf(words, 1) });
        client.Pass(1, 0.05);
        std::vector<Ref<Tabs>> before;
        for (const auto& [row, tab] : way) {
            before = TabsOf(words[0]);
            if (row >= before.size())
                return false;
            const auto pages = before[row]->object->Find<TabController>();
            pages ? pages->Press(tab) : before[row]->Chosen(tab);
            client.Pass(0.5, 0.05);
            if (!before[row] || before[row]->Chosen() != tab) // it is locked
                return false;
        }
        const auto now = TabsOf(words[0]);
        for (size_t i = 0; fresh && i < now.size(); ++i)
            if (std::ranges::find(before, now[i]) == before.end())
                fresh->push_back(i);
        return bool(ui->Find(words[0]));
    }

    void Close(const std::string& line)
    {
        MainController::CloseUI(tour::ReadLine(line)[0]);
        client.Pass(0.2, 0.05);
        UICache::ClearCache();
    }

    /// Sets the player's records. The levels are low until the screen is open, and rise then. What the player can spend alternates between
    /// little and much.
    void SetRecords(bool hasRisen)
    {
        server::Player& player = client.game.Find("known");
        json::object& user = player.Record("user");
        user["lv"] = hasRisen ? 43 : 42;
        user["vip"] = hasRisen ? 6 : 1;
        for (const char* money : { "gold", "spar", "action", "badge", "consCoin", "soul", "honor", "point" })
            user[money] = isRich_ ? 7'654'321 : 12;
        for (const char* kind : { "user_item", "user_gem", "user_equip_chip", "user_rune", "user_ride_chip" })
            for (json::value& thing : player.Rows(kind))
                if (json::value* count = thing.as_object().if_contains("num"))
                    *count = isRich_ ? 777 : 1;
        for (json::value& row : player.Rows("user_pet")) {
            json::object& hero = row.as_object();
            hero["card"] = isRich_ ? 300 : 2;
            if (hero["lv"] != 0)
                hero["lv"] = hasRisen ? 42 : 41;
        }
        SocketController::api("Main.socket_hold_link", {}, [](const json::object&) { }, {}, Curtain::Hide);
        client.Pass(0.1, 0.05);
    }

    /// Compares a page, and then the pages behind each of its tabs.
    void Compare(const std::string& line, const Way& way = {}, const std::string& page = {})
    {
        const std::string screen = tour::ReadLine(line)[0];
        SetRecords(false);
        std::vector<size_t> fresh;
        const bool isThere = OpenAt(line, way, &fresh);
        std::vector<std::pair<Way, std::string>> further;
        for (const size_t row : fresh) {
            const Tabs& tabs = *TabsOf(screen)[row];
            const auto buttons = ButtonsOf(tabs);
            for (int32_t tab = 0; tab < std::ssize(buttons); ++tab)
                if (tab != tabs.Chosen()) {
                    further.emplace_back(way, fmt::format("{} > {}", page.empty() ? line : page, NameOf(*buttons[size_t(tab)], tab)));
                    further.back().first.emplace_back(row, tab);
                }
        }
        if (isThere) {
            isRich_ = !isRich_;
            SetRecords(true);
            UIView::HideEvent()("VIP"); // acts as if a window in front, from which the change came, had closed
            client.Pass(2, 0.04);
            const auto before = ui->Find(screen) ? TextsOf(*ui, screen) : std::vector<std::string>(); // notices have disappeared by now
            Close(line);
            if (OpenAt(line, way) && !before.empty())
                Check(page.empty() ? line : page, before, screen);
        }
        Close(line);
        for (const auto& [next, name] : further)
            Compare(line, next, name);
    }

    void Check(const std::string& page, const std::vector<std::string>& before, const std::string& screen)
    {
        // These pages differ when they are opened again, because of other players, of chance, or of what the player has read or chosen
        // before.
        const std::set<std::string> others { "Activity 5", "Bag > Materials", "CardDraw", "Chat > Whispers", "GuildMember",
            "GulfTreasureRank", "Ladder", "LadderCompetition", "Mail", "Ranking > Level", "Social > New faces", "Social > Notices",
            "WorldBossHelp" };
        client.Pass(1, 0.05);
        const std::string difference = ui->Find(screen) && !others.contains(page) ? CompareTexts(before, TextsOf(*ui, screen)) : "";
        EXPECT_TRUE(difference.empty()) << page << ": " << difference;
        ++compared_;
    }

    static std::string NameOf(const Widget& button, int32_t tab)
    {
        const std::string text = dynamic_cast<const Button&>(button).text;
        return text.empty() ? std::to_string(tab) : text;
    }

    bool isRich_ = false; // changes with each comparison
    size_t compared_ = 0;
};

}

TEST_F(OpenScreensTest, EachFollowsThePlayersRecords)
{
    std::vector<std::string> lines { "TipItem thing 1012", "TipSellItem thing 1012", "TipUseGet thing 1012", "HeroSpriteTip hero 1013",
        "HeroPanel ownhero 1002", "GetWayTo i_1000:1", "GetWayTo pf_3000:1", "DressUp 1", "TipSeletNum count i_1012",
        "FormationV2 lineup 1", "HeroPet mercenary now", "TipRole uid 200002" };
    for (const std::string& name : templates.NamesOf<UIView>())
        if (name != "Main" && !name.starts_with("Test") && name != "GulfTreasure" && name != "TipExplain")
            lines.push_back(name);
    for (int32_t activity = 1; activity <= 10; ++activity)
        lines.push_back(fmt::format("Activity {}", activity));
    for (const auto& plan : DataPort::activity->listPlan.All())
        lines.push_back(fmt::format("ActivityYY {}", plan->id));
    for (const std::string& line : lines) {
        Compare(line);
        UIController::instance()->Clear();
        client.Pass(0.1);
        UIViewSwitcher::LoadToState(UIController::Canvas(), "Main", ViewState::Show);
        client.Pass(0.3);
    }
    EXPECT_GT(compared_, 200u);
}

#include "ui/framework/main/mainbarshowhide.h"

#include "core/above/town.h"
#include "data/tutorials/teachstepmanage.h"
#include "game/uiviewname.h"
#include "platform/stage/set.h"
#include "ui/framework/main/maincontroller.h"

#include <set>

DESCRIBE(MainBarShowHide, bar_Main, bar_Menu, bar_Floor, bar_Top, commonBg, townCover, topBtnsObj, topBtnsSortObj)

namespace {

Ref<MainBarShowHide> running;

/// What a screen wants of the main screen while it is open.
enum Wish : uint32_t {
    TitleBar = 1 << 0, // in place of the main bar
    NoTown = 1 << 1, // the town isn't drawn, as the screen covers it
    SamePlace = 1 << 2, // the player's figure is at the same place when the town is drawn again
    NoWalking = 1 << 3,
    NoOthers = 1 << 4, // the other players in town are hidden, as the screen shows a large hero
    NoBars = 1 << 5, // neither the title bar nor the main bar, nor the joystick
    NoFloor = 1 << 6, // no bottom bar
    NoMenu = 1 << 7, // no menu in the bottom bar
    NoFloorButton = 1 << 8, // the button of the screen in the bottom bar can't be pressed
    NoCurrencies = 1 << 9, // none in the title bar
    Sorting = 1 << 10, // buttons for sorting heroes in place of the currencies
    ChatAbove = 1 << 11, // the chat lies above the screen
    NoChat = 1 << 12, // the chat lies below, as the screen opens over one with ChatAbove and leaves no room for it
};

/// Which screens have which wishes. `WishesOf` adds those of all pages.
const std::map<Wish, std::set<std::string_view>> screens {
    { NoTown, { "Options", "TowerRankList" } },
    { SamePlace, { "CopySelectV2" } },
    { NoWalking,
        { "GoldPointing", "ActivityPanelTreasure", "MonThCardharge", "TimelimitDressTip", "TipBuyAction", "ActivityRankRecharge",
            "TipOpenFunc", "TipTeamLvUp", "ActivityFirstImpulse", "Charge", "VIP" } },
    { NoOthers, { "HeroPet", "HeroUpgradeMainRole", "SuperEquip" } },
    { NoBars, { "NpcTalkV2", "SelectProfession", "CallHero", "CardCollectionEff" } },
    { NoFloor, { "HeroPet", "HeroPanel", "FormationV2", "NpcTalkV2", "GuildBossReadyFight" } },
    { NoMenu, { "GulfTreasure" } },
    { NoFloorButton, { "SuperEquip", "RideDressUpV2", "HeroUpgradeMainRole", "HeroPet" } },
    { NoCurrencies, { "GuildFight" } },
    { Sorting, { "HeroPet", "FormationV2" } },
    { ChatAbove, { "GuildFight", "TeamBoss", "GuildMember" } },
    { NoChat, { "GuildBoss", "GameGuess", "Manito", "FormationV2" } },
};

/// Returns what a screen wants. `isPage`: whether it has the title bar. Such a screen covers the whole town.
uint32_t WishesOf(const std::string& viewName, bool isPage)
{
    uint32_t wishes = isPage ? TitleBar | NoTown : 0;
    for (const auto& [wish, names] : screens)
        if (names.contains(viewName))
            wishes |= wish;
    return wishes;
}

void Show(const Ref<Widget>& part, bool isShown)
{
    if (part && part->object->Active() != isShown)
        part->Shown(isShown);
}

}

Ref<MainBarShowHide> MainBarShowHide::instance() { return running; }
void MainBarShowHide::OnCreate() { running = *this; }

void MainBarShowHide::OnStart()
{
    if (const Ref<GameObject> chat = bar_Menu->transform->Find("chatMain"))
        chatMain = chat->Find<Widget>();
    updateUI();
}

void MainBarShowHide::OnDestroy() { running = nullptr; }

void MainBarShowHide::SetStatus(const std::string& viewName, bool isAwake, bool isBack)
{
    if (running)
        running->Note(viewName, isAwake, WishesOf(viewName, isBack));
}

void MainBarShowHide::SetStatusScene(const std::string& viewName, bool isAwake, bool isBack)
{
    if (running)
        running->Note(viewName, isAwake, WishesOf(viewName, isBack) & (NoTown | SamePlace | NoWalking));
}

/// Adds wishes of a screen, or removes them, and fulfils those that are left. Views that want nothing, such as notices, change nothing: a
/// draw may have hidden the title bar while they open and close.
void MainBarShowHide::Note(const std::string& viewName, bool isAwake, uint32_t wishes)
{
    if (wishes == 0)
        return;
    uint32_t& noted = open_[viewName];
    noted = isAwake ? noted | wishes : noted & ~wishes;
    if (noted == 0)
        open_.erase(viewName);
    if (wishes & NoOthers)
        isAwake ? above::town->HideOthers(viewName) : above::town->ShowOthers(viewName);
    if (wishes & NoTown)
        upDataSceneCTRL();
    updateUI();
}

/// Returns whether an open screen has one of these wishes. Once a page stands, screens that are about to close don't count any more, as it
/// has taken their place.
bool MainBarShowHide::Wants(uint32_t any) const
{
    uint32_t all = 0, standing = 0;
    for (const auto& [name, wishes] : open_) {
        all |= wishes;
        if (UIViewManager::FindStanding(name))
            standing |= wishes;
    }
    return any & (standing & TitleBar ? standing : all);
}

bool MainBarShowHide::IsTownHidden() const { return Wants(NoTown); }
bool MainBarShowHide::HasOpenPage() const { return Wants(TitleBar); }
bool MainBarShowHide::HasSorting() const { return Wants(Sorting); }

bool MainBarShowHide::floorBtnStatus(const std::string& viewName) const
{
    const auto noted = open_.find(viewName);
    return noted == open_.end() || !(noted->second & NoFloorButton);
}

void MainBarShowHide::updateUI()
{
    TopBarShowHide(true);
    Show(bar_Main, !Wants(TitleBar | NoBars));
    Show(topBtnsObj, !Wants(NoCurrencies | Sorting));
    Show(topBtnsSortObj, Wants(Sorting));
    Show(bar_Floor, !Wants(NoFloor));
    Show(bar_Menu, !Wants(NoMenu));
    PlaceChat();
    above::town->ShowJoystick(!Wants(NoWalking | NoTown | NoBars));
}

/// Moves the chat above the screens of guilds and rooms, and back to the main screen afterwards, where an open chat closes.
void MainBarShowHide::PlaceChat()
{
    const bool isLifted = Wants(ChatAbove) && !Wants(NoChat) && !TeachStepManage::IsTeach();
    if (!chatMain || isLifted == bool(chatHome_))
        return;
    const auto place = isLifted ? MainController::ContainerTop() : chatHome_;
    chatHome_ = isLifted ? chatMain->transform->Parent() : nullptr;
    chatMain->transform->Parent(place, Placement::KeepLocal);
    if (!isLifted && UIViewManager::HasPanelActiv(UIViewName::CHAT))
        MainController::CloseUI(UIViewName::CHAT);
}

/// Lets the background of a page fade in over the town's last picture. It appears at once if the town wasn't visible, such as after a
/// fight.
void MainBarShowHide::FadeCoverIn()
{
    world.tweens.Kill(*townCover);
    townCover->alpha = 1;
    const Ref<stage::Set> town = world.Find<stage::Set>();
    if (!town || !town->WasDrawn())
        return;
    townCover->alpha = 0.4f; // from 0, the town would look brighter for a moment, because the dark bars of the main screen are gone already
    world.tweens.To(*townCover, &Widget::alpha, 1.f, 0.07).With(Ease::Linear).Real();
}

void MainBarShowHide::upDataSceneCTRL()
{
    if (townCover && IsTownHidden() && !townCover->object->Active())
        FadeCoverIn();
    Show(townCover, IsTownHidden());
    above::town->Show(!IsTownHidden(), Wants(SamePlace));
}

void MainBarShowHide::SetBarMainShowHide(bool isShow) { Show(bar_Main, isShow); }
// The screen that hid the bar may be closed by now, so only the screens that are open decide whether it appears again.
void MainBarShowHide::TopBarShowHide(bool isShow) { Show(bar_Top, isShow && Wants(TitleBar) && !Wants(NoBars)); }

void MainBarShowHide::SetBgPosition(const std::string&, bool isShow, Ref<GameObject> bg, Ref<GameObject> oldParent)
{
    if (!bg || !running || !running->commonBg)
        return;
    if (isShow)
        bg->transform->Parent(running->commonBg->object, Placement::KeepLocal);
    else if (!oldParent || !Guard(bg.Get(), "giving a background back", [&] {
                 bg->transform->Parent(oldParent, Placement::KeepLocal);
                 bg->transform->Index(0);
             }))
        bg->Destroy();
}

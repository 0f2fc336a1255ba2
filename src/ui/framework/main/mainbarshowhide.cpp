#include "ui/framework/main/mainbarshowhide.h"

#include "features/town/model/controllernode.h"
#include "features/town/model/controllerscene.h"
#include "features/town/model/towncontroller.h"
#include "features/tutorials/model/teachstepmanage.h"
#include "platform/stage/set.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(MainBarShowHide, bar_Main, bar_Menu, bar_Floor, bar_Top, commonBg, townCover, topBtnsObj, topBtnsSortObj, chatMain)

using Quorl2::Walk::ControllerNode;

namespace {

Ref<MainBarShowHide> running;

using Screens = std::set<std::string_view>;

const Screens hideAllBars { "NpcTalkV2", "SelectProfession", "CallHero", "CardCollectionEff" };
const Screens hideFloor { "HeroPet", "HeroPanel", "FormationV2", "NpcTalkV2", "GuildBossReadyFight" }; // they hide the bottom bar
const Screens sortButtons { "HeroPet", "FormationV2" };
const Screens liftChat { "GuildFight", "TeamBoss", "GuildMember" };
/// Screens that open over one of `liftChat` and leave no room for the chat.
const Screens lowerChat { "GuildBoss", "GameGuess", "Manito", "FormationV2" };
const Screens ofFloorButtons { "SuperEquip", "RideDressUpV2", "MaidLive2D", "HeroUpgradeMainRole", "HeroPet" };
/// Screens that cover the whole town, so that it needn't be drawn.
const Screens hideTown { "DressUp", "Mission", "SuperEquip", "MonsterPuzzle", "TeamBoss", "EquipSystem", "Options", "MonsterCard", "Ladder",
    "ChouCard", "SignDayPanel", "EquipsRefine", "NetBattleEntrance", "TowerPanel", "HeroSprite", "HeroPanel", "CopySelectV2", "ActivityYY",
    "RideDressUpV2", "RankingCompetition", "DigGems", "GuildMember", "EquipsStrengthen", "Bag", "HeroUpgradeMainRole", "TowerRankList",
    "EquipsStone", "MaidLive2D", "HeroPet", "WorldBoss", "Tower" };
/// Screens with a large hero, behind which the other players in town are hidden.
const Screens overTown { "HeroPet", "HeroUpgradeMainRole", "SuperEquip" };
const Screens stopWalking { "GoldPointing", "ActivityPanelTreasure", "MonThCardharge", "TimelimitDressTip", "TipBuyAction",
    "ActivityRankRecharge", "TipOpenFunc", "TipTeamLvUp", "ActivityFirstImpulse", "Charge", "VIP" };

/// Adds the name of a screen to a set, or removes it.
void Note(std::set<std::string>& names, const std::string& name, bool isThere)
{
    if (isThere)
        names.insert(name);
    else
        names.erase(name);
}

/// Returns whether one of these screens is open. A page that fades out doesn't count, as the next one is in its place already.
bool HasStanding(const std::set<std::string>& names)
{
    return std::ranges::any_of(names, [](const auto& name) { return bool(UIViewManager::FindStanding(name)); });
}

void Show(const Ref<Widget>& part, bool isShown)
{
    if (part && part->object->Active() != isShown)
        part->Shown(isShown);
}

}

Ref<MainBarShowHide> MainBarShowHide::instance() { return running; }
void MainBarShowHide::OnCreate() { running = *this; }
void MainBarShowHide::OnDestroy() { running = nullptr; }

/// Called when a screen opens (`isAwake`) or closes. `isBack` says whether the screen has the title bar.
void MainBarShowHide::SetStatus(const std::string& viewName, bool isAwake, bool isBack)
{
    if (!running)
        return;
    running->setStatus(viewName, isAwake, isBack);
    if (isAwake)
        SetStatusScene(viewName, /*isAwake=*/true, isBack);
}

/// Like SetStatus, but updates only whether the town is drawn and whether the player can walk.
void MainBarShowHide::SetStatusScene(const std::string& viewName, bool isAwake, bool isBack)
{
    if (running)
        running->setStatusScene(viewName, isAwake, isBack);
}

/// Called when a screen opens (`isAwake`) or closes: shows and hides the bars as that screen demands. Views that demand nothing, such as
/// notices, change nothing: a draw may have hidden the title bar while they open and close.
void MainBarShowHide::setStatus(const std::string& viewName, bool isAwake, bool isBack)
{
    bool hasDemands = isBack;
    const auto note = [&](const Screens& screens, Names& names) {
        if (!screens.contains(viewName))
            return;
        Note(names, viewName, isAwake);
        hasDemands = true;
    };
    note({ "GuildFight" }, dictTopBtns);
    note(ofFloorButtons, dictBtnFloors);
    note(liftChat, dictChat);
    note(lowerChat, dictNoChat);
    note(hideFloor, dictFloor);
    if (isBack)
        Note(dictTop, viewName, isAwake);
    if (overTown.contains(viewName))
        isAwake ? ControllerNode::onOpenUI(viewName) : ControllerNode::onCloseUI(viewName);
    note({ "GulfTreasure" }, dictMenu);
    note(hideAllBars, dictAll);
    note(hideAllBars, dictDirCtrl);
    note(sortButtons, dictTopBtnsSort);
    if (hasDemands)
        updateUI();
}

/// Called when a screen opens (`isAwake`) or closes: some screens hide the town or stop the player from walking.
void MainBarShowHide::setStatusScene(const std::string& viewName, bool isAwake, bool isBack)
{
    const bool hidesTown = isBack || hideTown.contains(viewName);
    if (hidesTown) {
        Note(dictScene, viewName, isAwake);
        upDataSceneCTRL();
    }
    if (hidesTown || stopWalking.contains(viewName)) {
        Note(dictDirCtrl, viewName, isAwake);
        updateUI();
    }
}

/// Shows the bars that no open screen hides.
void MainBarShowHide::updateUI()
{
    const bool isScreenOpen = !dictTop.empty();
    const bool isSorted = HasStanding(dictTopBtnsSort);
    Show(bar_Top, isScreenOpen && dictAll.empty());
    Show(bar_Main, !isScreenOpen && dictAll.empty());
    Show(topBtnsObj, dictTopBtns.empty() && !isSorted);
    Show(topBtnsSortObj, isSorted);
    Show(bar_Floor, dictFloor.empty());
    Show(bar_Menu, dictMenu.empty());
    PlaceChat();
    Town::Town_Controller::SetJoystickActive(dictDirCtrl.empty());
}

/// Moves the chat above the screens of guilds and rooms, and back to the main screen afterwards, where an open chat closes.
void MainBarShowHide::PlaceChat()
{
    const bool isLifted = HasStanding(dictChat) && dictNoChat.empty() && !TeachStepManage::IsTeach();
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

/// Draws the town only while no open screen covers it.
void MainBarShowHide::upDataSceneCTRL()
{
    if (townCover && IsTownHidden() && !townCover->object->Active())
        FadeCoverIn();
    Show(townCover, IsTownHidden());
    const bool comesBack = dictScene.contains("ReadyFightV2") || dictScene.contains("CopySelectV2") || dictScene.contains("ChapterList");
    if (const auto town = ControllerScene::instance())
        town->setShowHideScene(!IsTownHidden(), comesBack);
}

void MainBarShowHide::SetBarMainShowHide(bool isShow) { Show(bar_Main, isShow); }
/// Shows the title bar only if a screen needs it, as the one that hid it may be closed by now.
void MainBarShowHide::TopBarShowHide(bool isShow) { Show(bar_Top, isShow && !dictTop.empty() && dictAll.empty()); }

/// Moves a screen's background to the common container behind all screens, or back.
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

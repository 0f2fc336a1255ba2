#include "features/team-boss/screens/robots/tbrobotfive.h"

#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/player/port.h"
#include "data/team-boss/teambosses.h"
#include "data/texts/language.h"
#include "features/team-boss/screens/robots/tbrobotplayer.h"
#include "game/singleton.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/challengehub.h"

DESCRIBE(TBRobotSelectCell, loadBG, textName, textTip, selectEff)
DESCRIBE(TBRobotSelectView, ColdCD, txtTitle, txtInfo, txtColdTip, listCell, list, btnIn, OnPick, updateTime)
DESCRIBE(TBRobotFive, viewSelect, playersPanel, onClickIn, OnBackKey)

using M::Language;

namespace {

int32_t Now() { return Singleton::Instance()->curServerTime(); }
std::string AreaPrefs() { return fmt::format("TBRobotArea{}", DataPort::user->Uid()); } // the area that was chosen last
std::string WaitPrefs() { return fmt::format("CDPiPei{}", DataPort::user->Uid()); } // when the waiting time ends
bool IsOpen(const Base_teamboss_robot& area) { return area.openlv > 0 && DataPort::user->Lv() >= area.openlv; }

/// Returns the text that says why an area is closed.
std::string Closed(const Base_teamboss_robot& area)
{
    return area.openlv < 1 ? Language::DebugGet(14024) : Language::DebugGet(78, { area.openlv }); // "Coming soon", "Opens at level {0}."
}

}

// ---- The areas ----

void TBRobotSelectCell::UpdateUI()
{
    const Base_teamboss_robot& area = *Data()->vo;
    const bool isOpen = IsOpen(area);
    selectEff->Shown(Data()->isSelect);
    textName->text = area.name;
    loadBG->src = "icon/teambossrobot/TBR_" + area.urlindex;
    textTip->text = isOpen ? "" : Closed(area);
    textTip->Shown(!isOpen);
    grey = !isOpen;
    tweenTo(Data()->isSelect ? 22 : 0); // the selected row stands a little to the right
}

void TBRobotSelectCell::tweenTo(int32_t x)
{
    world.tweens.Kill(*this);
    world.tweens.To(*this, &Widget::shift, glm::vec2(x, 0), 0.3);
}

void TBRobotSelectView::OnCreate()
{
    txtColdTip->text = "";
    coldCD = std::min(Prefs().Get(WaitPrefs(), 0), Now() + ColdCD);
}

void TBRobotSelectView::OnStart()
{
    for (const auto& row : Rows<Base_teamboss_robot>().All())
        dataList.push_back(New<TBRobotSelectCellVO>(TBRobotSelectCellVO { row }));
    const auto last = std::ranges::find(dataList, Prefs().Get(AreaPrefs(), 0), [](const auto& each) { return each->vo->id; });
    if (!dataList.empty())
        updateSelect(last == dataList.end() ? dataList.front() : *last);
    Repeat(0, 1, "updateTime");
}

/// Selects an area, and stores the choice for the next time.
void TBRobotSelectView::updateSelect(const Ptr<TBRobotSelectCellVO>& choice)
{
    currObj = choice;
    Prefs().Set(AreaPrefs(), choice->vo->id);
    for (const auto& each : dataList)
        each->isSelect = each == choice;
    const Base_teamboss_robot& area = *choice->vo;
    list->Rows(dataList);
    listCell->setData(area.award);
    txtInfo->text = area.info;
    txtTitle->text = area.name;
    updateTime();
}

void TBRobotSelectView::OnPick(int32_t row)
{
    const Ptr<TBRobotSelectCellVO> choice = dataList.at(size_t(row));
    const Base_teamboss_robot& area = *choice->vo;
    if (!IsOpen(area))
        TipPort::ViewSys(Closed(area));
    if (area.openlv >= 1 && !choice->isSelect) // The player may look at a closed area, but not enter it.
        updateSelect(choice);
}

bool TBRobotSelectView::MayEnter() const
{
    if (!currObj)
        return false;
    const bool isOpen = IsOpen(*currObj->vo), isWaiting = coldCD >= Now();
    if (!isOpen || isWaiting)
        TipPort::ViewSys(isOpen ? Language::DebugGet("rooms/mustwait") : Closed(*currObj->vo));
    if (!isOpen || isWaiting)
        return false;
    const auto boss = TeamBosses::OfArea(currObj->vo->id);
    return !boss || TeamBosses::HasAttempt(*boss); // Checked here already, so that nobody searches for a team without an attempt left.
}

void TBRobotSelectView::setCodeTime()
{
    coldCD = Now() + ColdCD;
    Prefs().Set(WaitPrefs(), coldCD);
    updateTime();
}

/// Called each second: shows the waiting time, or how many fights are left.
void TBRobotSelectView::updateTime()
{
    const int32_t left = coldCD - Now();
    const auto boss = currObj && IsOpen(*currObj->vo) ? TeamBosses::OfArea(currObj->vo->id) : nullptr;
    txtColdTip->text = left >= 0 ? Language::DebugGet("rooms/waitleft", { left }) : boss ? TeamBosses::FightsLeft(*boss, boss->num) : "";
    btnIn->grey = left >= 0 || !currObj || !IsOpen(*currObj->vo);
}

// ---- The screen ----

void TBRobotFive::OnCreate()
{
    UIViewController::OnCreate();
    if (const Ref<GameObject> top = MainController::ContainerFrontTop())
        playersPanel->transform->Parent(top, Placement::KeepLocal);
    playersPanel->cancelled.Add(*this, &TBRobotFive::OutRoom);
}

void TBRobotFive::OnStart() { ChallengeHub::Enter(*this); }

/// The team's panel isn't a child of this screen, so it has to be destroyed separately.
void TBRobotFive::OnDestroy()
{
    if (playersPanel)
        playersPanel->object->Destroy();
}

void TBRobotFive::onClickIn()
{
    if (!viewSelect->MayEnter())
        return;
    viewSelect->setBtnShowHide(false);
    playersPanel->show(viewSelect->Chosen()->vo);
}

void TBRobotFive::OutRoom(bool tooLate)
{
    viewSelect->setBtnShowHide(true);
    playersPanel->object->Active(false);
    if (!tooLate)
        return;
    viewSelect->setCodeTime();
    TipPort::ViewSys(Language::DebugGet("rooms/notready"));
}

void TBRobotFive::OnBackKey()
{
    if (playersPanel->object->Active())
        playersPanel->onClickCancel();
    else
        UIViewController::OnBackKey();
}

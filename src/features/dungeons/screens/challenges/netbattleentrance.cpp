#include "features/dungeons/screens/challenges/netbattleentrance.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/dungeons/challengerows.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "game/singleton.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(NetBattleEntranceCell, txtName, txtInfo, txtInfo2, txtTip, loadBG, emblem, BgTxtInfo2, redNode, helpNode, towerNode, arenaNode,
    ShowOpen)
DESCRIBE(ChallengeList)
DESCRIBE(NetBattleEntrance, modes, OnClickMode, OnClickOpenUI)

namespace {

/// Returns the node of a mode's red dot, by the column `sign_red`, or an empty text.
std::string NewsOf(int32_t mark)
{
    switch (mark) {
    case 3: return "root/strengthen/ladderCompetition";
    case 7: return "root/strengthen/rankingCompetition";
    case 11: return "root/strengthen/outcast";
    default: return "";
    }
}

/// Returns whether a locked mode is left out of the list. Other locked modes are listed as such.
bool IsSecret(const Base_exercise& mode)
{
    constexpr int32_t hidden = 3;
    const auto& rules = OpenFunc::baseList();
    const auto rule = std::ranges::find_if(rules, [&](const auto& each) { return !each->viewName.empty() && each->viewName == mode.jump; });
    return rule != rules.end() && (*rule)->beforState == hidden && !OpenFunc::IsOpen((*rule)->typeID);
}

}

/// Shows a mode of the game with its picture and its red dots. Modes that can't be entered are grey.
void NetBattleEntranceCell::UpdateUI()
{
    const Base_exercise& mode = *Data();
    txtName->text = mode.name;
    txtInfo->text = mode.info;
    txtInfo2->text = mode.info2;
    BgTxtInfo2->Shown(!mode.info2.empty());
    loadBG->src = "ExerciseList_" + mode.url;
    emblem->src = "icon/pvp/ExerciseList_" + mode.url;
    ShowOpen();
    txtTip->text = "";
    redNode->SetNodeName(NewsOf(mode.sign_red));
    helpNode->UpdateNew(mode.jump == "WorldBoss");
    towerNode->UpdateNew(mode.jump == "Tower");
    arenaNode->UpdateNew(mode.jump == "Ladder");
}

/// Updates whether the mode is grey. It can open or close while the list is shown.
void NetBattleEntranceCell::ShowOpen()
{
    if (Data())
        grey = !Data()->isOpen(/*isTip=*/false);
}

std::vector<Ptr<Base_exercise>> NetBattleEntrance::Modes()
{
    std::vector<Ptr<Base_exercise>> rows;
    for (const Ptr<Base_exercise>& mode : Base_exercise::baseList()) {
        if (mode->show == 1 && !IsSecret(*mode))
            rows.push_back(mode);
    }
    std::ranges::stable_sort(rows, {}, [](const auto& mode) { return std::pair(!mode->isOpen(/*isTip=*/false), mode->sort); });
    return rows;
}

void NetBattleEntrance::OnStart()
{
    rows_ = Modes();
    modes->isMovable = !TeachStepManage::IsTeach(); // the list can't be scrolled during a tutorial
    modes->Rows(rows_);
    if (const int32_t row = RowToShow(); row >= 0)
        modes->BeginAt(row);
    DataPort::redV2->UpdateAllNode("root/strengthen");
    Teach::StepNext("OpenLiLian");
}

/// Returns the row of the mode that the player has just left, or -1.
int32_t NetBattleEntrance::RowToShow() const
{
    const auto left = values::Split(Prefs().Get("BackLiLian", std::string_view())); // the mode's view name, and when it was left
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!modes->isMovable || left.size() < 2 || (left[1] != std::to_string(now) && left[1] != std::to_string(now - 1)))
        return -1;
    // Searched from the back, so that the index is -1 if the mode isn't in the list.
    const auto found = std::ranges::find(rows_.rbegin(), rows_.rend(), left[0], [](const auto& mode) { return mode->jump; });
    return int32_t(rows_.rend() - found) - 1;
}

void NetBattleEntrance::OnClickMode(int32_t row)
{
    const Ptr<Base_exercise> mode = rows_.at(size_t(row));
    if (!mode->isOpen(/*isTip=*/true))
        return;
    Teach::StepNext("NetOpen" + mode->jump);
    WeakTip::onClickBtnNext(object, "NetOpen" + mode->jump); // an event that tutorials may wait for
    MainController::OpenUI(mode->jump);
}

void NetBattleEntrance::OnClickOpenUI(const std::string& viewName) { MainController::OpenUI(viewName); }

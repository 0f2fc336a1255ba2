#include "data/activities/chestport.h"
#include "data/activities/gamerecords.h"
#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/sidestoriesport.h"
#include "data/dungeons/starboxport.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/unlocks/btnfunccelltype.h"
#include "features/dungeons/model/worldboss.h"

// The conditions under which the red dots of stages, side stories, the tower, the chest hunt and the world boss are shown.

using namespace RedMessage;

namespace {

/// Returns whether the player can open a box of a side story's stage. The numbers of the node are the chapter and the stage.
bool HasSideStoryBox(const Node_Red& node)
{
    constexpr int32_t sideStories = 11; // the mark of the side stories in the hall of challenges
    const auto& modes = Base_exercise::baseList();
    const auto mode = std::ranges::find(modes, sideStories, [](const auto& row) { return row->sign_red; });
    const bool isRunning = mode == modes.end() || ((*mode)->isOpen(/*isTip=*/false) && (*mode)->isOpenTime() && (*mode)->isOpenWeek());
    return isRunning && DataPort::copySwordsman->GetStagePrizeCanGetNum(node.Id(0), node.Id(1)) > 0;
}

const bool nodes = CheckNode("Node_CopyPrizeGet",
                       { c闯关, [](const Node_Red& node) { return DataPort::starBox->HasGetStarBox(node.Id(0), node.Id(1)); } })
    && CheckNode("Node_OutCast", { l历练 }) && CheckNode("Node_OutCastGetPrize", { l历练, HasSideStoryBox });

/// Returns whether the player can sweep the tower: he has sweeps left today and has come beyond the first five floors.
bool CanSweepTower()
{
    const auto tower = DataPort::tower->GetMainTower();
    const auto highest = DataPort::tower->getCurrLayer();
    return tower && highest && tower->oldpart >= 1 && tower->num >= 1 && highest->layer > 5;
}

/// Returns whether the player can claim the chests for his place in the tower's weekly ranking.
bool HasTowerBox()
{
    const auto tower = DataPort::tower->GetMainTower();
    return tower && tower->box >= 1 && tower->isget == 0;
}

/// Returns whether the player has found fewer chests in the chest hunt today than he may.
bool HasChestLeft()
{
    const auto& hunt = DataPort::chest->userChest;
    return hunt && hunt->num < User_chest::mostADay;
}

const bool keys = CheckKey("copyAct", { .isKept = false }, [] { return IsRedBelow("copyAct/"); })
    && CheckKey("copyAct/tower", {}, [] { return IsRedBelow("copyAct/tower/"); }) && CheckKey("copyAct/tower/sweep", {}, CanSweepTower)
    && CheckKey("copyAct/tower/getWeek", {}, [] { return IsRedBelow("copyAct/tower/getWeek/"); })
    && CheckKey("copyAct/tower/getWeek/awards", {}, HasTowerBox) && CheckKey("copyAct/chest", {}, HasChestLeft)
    && CheckKey("copyAct/worldBoss", {}, [] { return IsRedBelow("copyAct/worldBoss/"); })
    && CheckKey("copyAct/worldBoss/apply", { l历练世界首领 }, [] { return IsRedBelow("copyAct/worldBoss/apply/"); })
    && CheckKey("copyAct/worldBoss/apply/battle", { l历练世界首领 }, IsListed<RedType::WorldBossInvite>)
    && CheckKey("copyAct/worldBoss/apply/record", { l历练世界首领 }, [] { return DataPort::redMessage->isWorldBossAccepted; });

}

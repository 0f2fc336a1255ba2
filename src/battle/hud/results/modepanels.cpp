#include "battle/hud/results/modepanels.h"

#include "battle/flow/gameinfo.h"
#include "battle/hud/panels/pause.h"
#include "battle/hud/results/panels.h"
#include "battle/hud/results/resultitems.h"
#include "core/application.h"
#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/towerport.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/things/cellitemlist.h"

#include <fmt/format.h>

DESCRIBE(M::Battle::FEVictory, animeAward)
DESCRIBE(M::Battle::FEVictoryArena, starCtrl, iconSpar, textBestRank, textCurRank, textBadge, textSpar)
DESCRIBE(M::Battle::FEVictoryBossWorld, starCtrl, itemCtrl, rankRow, rankText, damageText)
DESCRIBE(M::Battle::FEVictoryLadder, starCtrl, scoreUp, scoreTotal)
DESCRIBE(M::Battle::FEVictoryNetRank, starCtrl, score1, score2, coin)
DESCRIBE(M::Battle::FEVictoryNetBoss, starCtrl, itemCtrl, headImg, coinText, coin2Text, scoreText, playerPlanes)
DESCRIBE(M::Battle::FEVictoryReward, starCtrl, iconImg, goldText)
DESCRIBE(M::Battle::FEVictoryTower, countDown, itemCtrl, partObj, infoCenter, coinText, foodText, infoTip)
DESCRIBE(M::Battle::FEFailureCampaign, animePass, missionCtrl)

namespace M::Battle {

namespace {

std::string Times(int32_t number) { return fmt::format("x{}", number); }

/// Returns the name of a ranked level, such as "Bosun 1", as the ranking shows it. For an unknown level, only its number.
std::string RankedLevel(int32_t id)
{
    const auto row = Rows<Base_matching>().First([id](const Base_matching& each) { return each.lvId == id; });
    return row ? Language::DebugGet(13541, { row->LvName + std::to_string(row->Lv) }) : Language::DebugGet(7053, { id });
}

/// Shows the rewards, or hides the list if there are none.
void ShowAwards(CellItemList& list, const std::string& awards)
{
    list.Shown(!awards.empty());
    if (!awards.empty())
        list.setData(awards);
}

}

/// Shows the rewards, the new rank, and by how many places it has changed.
void FEVictoryArena::ViewAwake(const FightEndArenaVo& record)
{
    starCtrl->SetData(record.star);
    textBadge->text = Times(record.honor);
    iconSpar->Shown(record.spar != 0);
    textSpar->text = record.spar != 0 ? Times(record.spar) : "";
    if (record.curRank == -1) // the server's reply contains no rank
        return;
    textBestRank->text = Language::DebugGet(7048, { record.bestRank }); // "Best rank: {0}"
    textCurRank->text = Language::DebugGet(7049, { record.curRank }); // "Rank: {0}"
    const int32_t climbed = record.rankBefore > 0 ? record.rankBefore - record.curRank : 0;
    if (climbed != 0)
        textCurRank->text
            += fmt::format("(<color={}>{}{}</color>)", climbed > 0 ? "#FFD800FF" : "#FF5A00FF", climbed > 0 ? "↑" : "↓", std::abs(climbed));
}

/// Shows the damage, the rewards, and the rank if there is one.
void FEVictoryBossWorld::ViewAwake(const FightEndBossWorldVo& record)
{
    starCtrl->SetData(3); // always all stars
    ShowAwards(*itemCtrl, record.awards);
    rankRow->Shown(record.rank > 0); // 0: no damage was dealt, or the boss belongs to somebody else
    rankText->text = std::to_string(record.rank);
    damageText->text = std::to_string(record.damage);
    // The title is the first label of the number's row. It isn't a member, as the screen wouldn't open then on servers of versions before
    // 2027-01-01: their templates lack its id. They also lack this text.
    const std::string ofDay = record.isOfDay ? Language::DebugGet("battle/damagetoday", {}) : "";
    if (!ofDay.empty())
        damageText->Parent()->object->FindAll<Label>(Look::Everywhere).front()->text = ofDay;
}

/// Shows the points of this match, and the player's total.
void FEVictoryLadder::ViewAwake(const FightEndLadderVo& record)
{
    starCtrl->SetData(3); // always all stars
    scoreUp->text = PointsOf(record);
    scoreTotal->text = Language::DebugGet(7051, { record.totalscore }); // "Total points: {0}"
}

/// Shows the points, and the progress to the next level.
void FEVictoryNetRank::ViewAwake(const FightEndVo_Rank& record)
{
    starCtrl->SetData(3); // always all stars
    score1->text = PointsOf(record);
    const auto next = Rows<Base_matching>().First([&record](const Base_matching& each) { return each.lvId == record.data + 1; });
    const bool isTop = record.data != 0 && !next; // the highest level needs no more points
    const std::string points
        = isTop ? fmt::format("({})", record.currentScore) : fmt::format("({}/{})", record.currentScore, record.scoreMax);
    score2->text = record.data != 0 ? RankedLevel(record.data) + " " + points : points;
    const auto awards = ReadAwards(record.award);
    coin->text = Times(awards.empty() ? 0 : awards.front().count);
}

/// Shows the rewards, all players with their values, and the points.
void FEVictoryNetBoss::ViewAwake(const FightEndVo_Boss& record)
{
    starCtrl->SetData(3); // always all stars
    itemCtrl->OnUpdateCommonCell = [self = Ref<FEVictoryNetBoss>(*this)](int32_t index, Ref<CommonCell> cell) {
        if (self)
            self->SetCellTip(index, cell);
    };
    ShowAwards(*itemCtrl, record.award);
    for (size_t i = 0; i < playerPlanes.size(); ++i) {
        playerPlanes[i]->Shown(i < record.playerList.size());
        if (i >= record.playerList.size())
            continue;
        const FightEndVo_Boss::PlayerInfo& player = record.playerList[i];
        templates.Make<FEInfoItem>("FEInfoItem", *playerPlanes[i])
            ->SetData(player.icon, player.name, Language::DebugGet(11022, { "", record.valueNazme, player.value }), // "{0}{1}: {2}"
                "", player.isMPV ? Language::DebugGet(7052) : "");
    }
    headImg->src = record.funIcon.empty() ? "" : "icon/func/" + record.funIcon;
    // A negative number means that this reward isn't given.
    for (const auto& [label, number] : { std::pair(coinText, record.gold), std::pair(coin2Text, record.gold2) }) {
        label->Parent()->Shown(number >= 0);
        label->text = Times(number);
    }
    scoreText->Shown(record.points != 0);
    scoreText->text = PointsOf(record);
    // Without any reward, the panel would be an empty frame.
    headImg->Parent()->Shown(record.gold >= 0 || record.gold2 >= 0 || record.points != 0 || !record.award.empty());
}

/// Adds a label to the rewards for the best player, and to the extra ones.
void FEVictoryNetBoss::SetCellTip(int32_t index, const Ref<CommonCell>& cell) const
{
    const auto own = vo.As<const FightEndVo_Boss>();
    if (!own || !cell)
        return;
    const Ref<GameObject> found = cell->transform->Find("TopLeftTip");
    const Ref<Label> tip = found ? found->Find<Label>() : templates.Make<Label>("TopLeftTip", *cell);
    tip->transform->Index(SIZE_MAX);
    const bool isBest = own->mvpStartIndex > 0 && index < own->mvpStartIndex;
    const bool isExtra = own->extraStartIndex > 0 && index >= own->mvpStartIndex && index < own->extraStartIndex;
    tip->text = isBest ? Language::DebugGet(7052) : isExtra ? Language::DebugGet(18404) : ""; // "Best fighter", "Extra"
}

void FEVictoryNetBoss::Close() { itemCtrl->OnUpdateCommonCell = nullptr; }

void FEVictoryReward::ViewAwake(const FightEndRewardVo& record)
{
    starCtrl->SetData(3); // always all stars
    iconImg->src = record.iconUrl.empty() ? "" : "icon/head/" + record.iconUrl;
    goldText->text = std::to_string(record.gold);
}

/// Shows the rewards, and a countdown to the next layer of the tower if there is one.
void FEVictoryTower::ViewAwake(const FightEndTowerVo& record)
{
    partObj->Shown(record.isBoss);
    ShowAwards(*itemCtrl, record.awards);
    for (const auto& [label, number] : { std::pair(coinText, record.gold), std::pair(foodText, record.food) }) {
        label->Parent()->Shown(number > 0);
        label->text = Times(number);
    }
    for (size_t i = 0; i < std::min(record.icons.size(), record.values.size()); ++i)
        templates.Make<FEInfoItem>("FEInfoItem", *infoCenter)->SetData(record.icons[i], "", record.values[i]);
    run_ = record.win && !record.allDead && DataPort::tower->HasNextLayer();
    infoTip->Shown(run_);
    if (run_)
        ShowCount();
}

void FEVictoryTower::ShowCount() { infoTip->text = Language::DebugGet(17024, { countDown }); } // "The next floor begins in {0} s"

/// Returns whether a finger is on one of the buttons of the result panel.
bool FEVictoryTower::IsButtonPressed() const { return std::ranges::any_of(frBase->object->FindAll<Button>(), &Button::IsPressed); }

/// Counts down the seconds, and then starts the battle on the next floor.
void FEVictoryTower::OnFrame()
{
    // if the player controls the hero, the countdown waits until the window has the focus
    if (!run_ || (IsSteered() && !world.Get<Application>().hasFocus))
        return;
    deltaTime_ += world.clock.Delta();
    if (deltaTime_ <= 1 || IsButtonPressed()) // the next floor would cover a button before its click
        return;
    deltaTime_ = 0;
    --countDown;
    ShowCount();
    run_ = countDown > 0;
    if (!run_)
        DataPort::tower->OnNextFight();
}

void FEFailureCampaign::Init(Ptr<const FightEndVo> record)
{
    FRContent::Init(record);
    animePass->Shown(false);
}

/// Called when the server has answered. Shows which star missions were passed.
void FEFailureCampaign::Reset(Ptr<const FightEndVo> record)
{
    FRContent::Reset(record);
    const auto campaign = record.As<const FightEndCampaignVo>();
    if (!campaign)
        return;
    animePass->Shown(true);
    missionCtrl->SetData(GameInfo::Started().listStarMission, campaign->starStr);
}

}

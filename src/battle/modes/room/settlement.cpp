#include "battle/modes/room/settlement.h"

#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightresult.h"
#include "battle/hud/results/tips.h"
#include "battle/net/utility.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/things/cellitemlist.h"

DESCRIBE(M::Battle::ResultColumns, killTimes, helpTimes, takeTimes, HurtScore, Grade)
DESCRIBE(M::Battle::ResultInfo1, SelfFX, icon, userName, petName, mvpTitle)
DESCRIBE(M::Battle::ResultInfo2, SelfFX, userName, killTimes, skilledTimes, score, infos, icon, petName)
DESCRIBE(M::Battle::SettlementUIAward, heroModule, doubled, imgCountry, cellTitle, contKill, contTechnology, contHart, contMvp,
    contLastKill, txtKill, txtTechnology, txtHart, txtLastKill, cellList, ClickNext, ClickESC)
DESCRIBE(M::Battle::SettlementUIController, teams, duel, leftResultInfo2, rightResultInfo2, root, heads, others, victoryFX, failureFx,
    leftResultInfo1, rightResultInfo1, OpenAwardUI, OnClickClose)
DESCRIBE(M::Battle::SettlementButton, OnClickOpen)

namespace M::Battle {

namespace {

int32_t Percent(float share) { return ::values::ToWhole(share * 100); }

}

void ResultColumns::ShowCounts(bool isShown) const
{
    for (const Ref<Label>& count : { killTimes, helpTimes, takeTimes, HurtScore })
        count->Shown(isShown);
}

// Rows of players

void ResultInfo1::Show(const NetInGameManager& battle, const NetPlayerInfo& info, bool isBest)
{
    SelfFX->Shown(info.actorNumber == NetInGameManager::MyNumber());
    icon->src = info.heroURL.empty() ? "" : "icon/head/" + info.heroURL.front();
    userName->text = Escaped(info.playerName);
    petName->text = info.heroName.empty() ? "" : Escaped(info.heroName.front());
    mvpTitle->Shown(isBest);
    killTimes->text = std::to_string(info.killTimes);
    helpTimes->text = std::to_string(info.helpTimes);
    takeTimes->text = std::to_string(info.diedTimes);
    HurtScore->text = fmt::format("{}%", Percent(battle.GetHurt(info.actorNumber)));
    Grade->text = info.skillScoreStr();
}

void ResultInfo2::Show(const NetPlayerInfo& info)
{
    SelfFX->Shown(info.actorNumber == NetInGameManager::MyNumber());
    userName->text = Escaped(info.playerName);
    killTimes->text = std::to_string(info.killTimes);
    skilledTimes->text = std::to_string(info.skillScore);
    score->text = info.skillScoreStr();
    const size_t heroes = std::min(info.heroURL.size(), info.heroName.size());
    for (size_t i = 0; i < infos.size(); ++i) {
        infos[i]->Shown(i < heroes);
        if (i >= heroes)
            continue;
        icon[i]->src = "icon/head/" + info.heroURL[i];
        petName[i]->text = Escaped(info.heroName[i]);
    }
}

// SettlementUIController: the scoreboard

void SettlementUIController::ShowResult(bool isWin)
{
    const Ref<NetInGameManager> battle = NetInGameManager::I();
    const NetInGameManager::Info me = battle ? battle->myNetPlayerInfo() : nullptr;
    if (!me)
        return;
    root->Shown(true);
    victoryFX->Shown(isWin);
    failureFx->Shown(!isWin);
    const bool hasOpponents = !NetInGameManager::Kind().IsTogether();
    others->Shown(hasOpponents);
    for (const Ref<ResultColumns>& head : heads)
        head->ShowCounts(hasOpponents);
    std::vector<NetInGameManager::Info> players = battle->netPlayerInfo;
    std::ranges::stable_sort(players, {}, [](const auto& info) { return info->m_station; });
    const int32_t best = battle->GetMVP(/*ofOpponents=*/false);
    const auto fill = [&](std::vector<Ref<ResultInfo1>>& rows, bool isOwn) {
        const int32_t bestThere = isOwn ? best : battle->GetMVP(/*ofOpponents=*/true);
        size_t count = 0;
        for (const auto& info : players) {
            if ((info->m_camp == me->m_camp) == isOwn && count < rows.size())
                rows[count++]->Show(*battle, *info, info->actorNumber == bestThere);
        }
        for (size_t i = 0; i < rows.size(); ++i) {
            rows[i]->ShowCounts(hasOpponents);
            rows[i]->object->Active(i < count);
        }
    };
    fill(leftResultInfo1, /*isOwn=*/true);
    fill(rightResultInfo1, /*isOwn=*/false);
    const auto other = std::ranges::find_if(players, [&me](const auto& info) { return info->m_camp != me->m_camp; });
    const bool isDuel = players.size() == 2 && other != players.end();
    teams->Shown(!isDuel);
    duel->Shown(isDuel);
    if (isDuel) {
        leftResultInfo2->Show(*me);
        rightResultInfo2->Show(**other);
    }

    _VO->awards = awards;
    _VO->technology = me->skillScoreStr();
    _VO->hartPer = Percent(battle->GetHurt(me->actorNumber));
    _VO->killNum = me->killTimes;
    _VO->isMvp = me->actorNumber == best;
    _VO->figthType = NetInGameManager::netBattleType;
    _VO->isLastKill = battle->lastKillerID == me->actorNumber;
    _VO->pet = GameInfo::LeaderOf(me->actorNumber);
    _VO->lastExpSum = _VO->pet ? _VO->pet->exp : 0;
}

void SettlementUIController::OpenAwardUI()
{
    const auto show = [root = root](bool isShown) {
        return [root, isShown] {
            if (root)
                root->Shown(isShown);
        };
    };
    _VO->EventShow = show(/*isShown=*/false);
    _VO->EventBack = show(/*isShown=*/true);
    SettlementUIAward::Show(object->Find<Widget>(), _VO);
}

void SettlementButton::OnClickOpen()
{
    Ref<FightResultCommon> result;
    for (Ref<GameObject> around = object; around && !result; around = around->transform->Parent())
        result = around->Find<FightResultCommon>();
    if (!result)
        return;
    const Ref<SettlementUIController> board = templates.Make("SettlementUI", world, result->object)->Find<SettlementUIController>();
    const Ptr<const FightEndVo> record = result->vo;
    board->awards = !record ? "" : record->allAwards.empty() ? record->award : record->allAwards;
    board->ShowResult(result->vo && result->vo->win);
}

// SettlementUIAward: the rewards

void SettlementUIAward::Show(const Ref<Widget>& parent, Ptr<SettlementUIAwardVO> data)
{
    const auto known = parent->object->FindAll<SettlementUIAward>(Look::Everywhere);
    const Ref<SettlementUIAward> screen
        = known.empty() ? templates.Make("SettlementAward", *parent)->Find<SettlementUIAward>() : known.front();
    screen->object->Active(true);
    screen->SetData(std::move(data));
}

void SettlementUIAward::SetData(Ptr<SettlementUIAwardVO> data)
{
    vo = std::move(data);
    if (vo->EventShow)
        vo->EventShow();
    UpdataUI();
}

void SettlementUIAward::OnDisable()
{
    if (heroModule)
        heroModule->Data(nullptr);
}

/// Shows the rewards and the parts of the result that this kind of battle has.
void SettlementUIAward::UpdataUI()
{
    const RoomBattleKind& kind = RoomBattleKind::Of(vo->figthType);
    const bool isTeam = kind.IsTeamBattle();
    contKill->Shown(isTeam);
    contHart->Shown(isTeam);
    contTechnology->Shown(vo->figthType != NetBattleType::None);
    contMvp->Shown(isTeam && vo->isMvp);
    const Ptr<Base_pet> hero = vo->pet ? vo->pet->BasePet() : nullptr;
    imgCountry->Shown(hero && hero->nation > 0);
    imgCountry->src = fmt::format("ui/nation{}", hero ? hero->nation : 0);
    contLastKill->Shown(kind.IsTogether() && vo->isLastKill && vo->lvAdd > 0);
    txtKill->text = std::to_string(vo->killNum);
    txtTechnology->text = vo->technology;
    txtHart->text = fmt::format("{}%", vo->hartPer);
    txtLastKill->text = Language::DebugGet(22009, { vo->lvAdd }); // "Final blow: +{0} levels"
    std::vector<std::string> shown = ::values::Split(vo->awards);
    std::erase_if(shown, [](const std::string& entry) { return entry.find("pexp") != std::string::npos; });
    cellList->setData(::values::Join(shown));
    cellList->Parent()->Shown(!shown.empty());
    doubled->Shown(kind.type == NetBattleType::PVP3 && vo->isMvp && !shown.empty());
    heroModule->Data(vo->pet);
    cellTitle->object->Active(bool(vo->pet));
    if (vo->pet)
        cellTitle->setData(vo->pet, vo->lastExpSum);
}

void SettlementUIAward::ClickNext() { GameInfo::NetCloseBattleScene(/*isToTown=*/true); }

void SettlementUIAward::ClickESC()
{
    if (vo && vo->EventBack)
        vo->EventBack();
    object->Active(false);
}

}

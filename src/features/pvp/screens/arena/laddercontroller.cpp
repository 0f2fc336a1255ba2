#include "features/pvp/screens/arena/laddercontroller.h"

#include "battle/flow/gameinfo.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/heroes/otherheroes.h"
#include "data/heroes/records.h"
#include "data/player/namesport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/pvp/ladderport.h"
#include "data/pvp/opponent.h"
#include "data/pvp/records.h"
#include "data/pvp/rows.h"
#include "data/shop/afford.h"
#include "data/shop/openshop.h"
#include "data/shop/vipport.h"
#include "data/social/ranktype.h"
#include "data/texts/language.h"
#include "features/pvp/screens/arena/ladderfightrecord.h"
#include "features/pvp/screens/arena/ladderinstruction.h"
#include "game/eachday.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/heroes/formation.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/challengehub.h"

DESCRIBE(LadderHeroIcon, cell)
DESCRIBE(LadderPlayerChallenge, playerName, rankingData, battleData, selectBG, buttonSweep, playerIcon, itemList, OnClickCard, OnClickSweep)
DESCRIBE(LadderController, myRanking, myLastChallengeTimes, txtCareer, txtName, txtLv, tabCtrl, challengeGroup, btnsCont, contListFight,
    canFight, buyButton, btnFight, btnSweep, contListHistory, heroModel, formationConts, OnClickSelect, OnClickFight, OnClickSweep,
    OnClickChangeChallenge, OnClickBtnAddChangeChallenge, OnClickBtnShop, OnClickBtnRule, OnClickBtnRankList, OnClickTab, StopWaitRefresh)

using M::Language;
using M::Battle::GameInfo;

namespace {

Ref<LadderController> running; // the open arena screen, for the cells in its list

int32_t Now() { return Singleton::Instance()->curServerTime(); }
const Ptr<User_ladder>& Mine() { return DataPort::ladder->userLadder; }

}

// ---- One opponent ----

void LadderHeroIcon::UpdateUI() { cell->Data(New<CommonCellData>(Any(Data()))); }

/// Shows an opponent. If he is weak (`isLowChallenge`), the player may win without a fight.
void LadderPlayerChallenge::UpdateUI()
{
    const LadderPlayerChallengeVo& opponent = *Data();
    selectBG->Shown(opponent.isSelect);
    playerName->text = Escaped(opponent.name);
    rankingData->text = opponent.isLowChallenge ? "----" : Language::DebugGet(16018, { opponent.rank }); // "Rank {0}"
    battleData->text = std::to_string(opponent.fight);
    buttonSweep->Shown(opponent.isLowChallenge);
    playerIcon->Shown(!opponent.pets.empty());
    if (!opponent.pets.empty())
        playerIcon->Data(opponent.pets.front()->BasePet());
    itemList->Rows(opponent.pets);
}

void LadderPlayerChallenge::OnClickCard()
{
    if (running && Data())
        running->OnClickCell(*Data());
}

void LadderPlayerChallenge::OnClickSweep()
{
    if (running && Data())
        running->ToSweep(Data()->uid);
}

// ---- The screen ----

void LadderController::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    for (const Ref<Label>& label : { txtName, txtLv, txtCareer, myLastChallengeTimes, myRanking })
        label->text = "";
    contListHistory->Shown(false);
    btnSweep->Shown(false); // until an opponent is chosen who is weak enough
    DataPort::ladder->onUpdateBaseInfo.Add(*this, &LadderController::UIUpdateBaseInfo);
    DataPort::pet->onUpdateUserFightPower.Add(*this, &LadderController::CallToUpdateFight);
}

void LadderController::OnStart()
{
    ChallengeHub::Enter(*this);
    heroModel->Data(DataPort::pet->GetRoleMain());
    formationConts->actionClose = [screen = Ref<LadderController>(*this)] {
        if (screen)
            WeakTip::onClickBtnNext(screen->object, "LadderCloseFormation"); // a guide may wait for this
    };
    Init();
    EachDay::Call(*this, [screen = Ref<LadderController>(*this)] { screen->Init(); });
}

void LadderController::OnBeforeHide()
{
    CancelLater("StopWaitRefresh");
    _isWaiting = false;
}

/// Requests the player's place and the opponents, and shows them.
void LadderController::Init() { Request("Ladder.InitLadder").Send(*this, &LadderController::CallBackInit); }

/// Called when the player's place and the opponents have arrived.
void LadderController::CallBackInit()
{
    UIUpdateBaseInfo();
    CallToUpdateFight();
    UpdateUIChangllePlayers();
    WeakTip::onClickBtnNext(object, "LadderPanel");
    DataPort::redMessage->UpdateMessageByName("ladder/record");
}

void LadderController::UIUpdateBaseInfo()
{
    const auto role = DataPort::pet->GetRoleMain();
    txtLv->text = Language::DebugGet(340, { role ? role->lv : 0 }); // "Lv. {0}"
    txtName->text = Escaped(DataPort::user->data->name);
    txtCareer->text = role ? DataPort::num2str->GetData(ENumber2String::CAREER_NAME, role->curCareer()) : "";
    if (!Mine())
        return;
    myRanking->text = std::to_string(Mine()->rank);
    myLastChallengeTimes->text = Language::DebugGet(13520, { Mine()->count }); // "Fights left: {0}"
    canFight->Shown(Mine()->count >= 1);
    buyButton->Shown(Mine()->count < 1); // The button stays visible when no more fights can be bought, as it then shows the reason.
}

/// Sends the power of the player's team to the server, which shows it to other players in the arena.
void LadderController::CallToUpdateFight()
{
    const int32_t power = User_pet::UserLadderPower();
    if (std::exchange(DataPort::ladder->fightLadder, power) != power)
        Request("Fight.UpdateLadderFight", { { "lf", std::to_string(power) } }).Quietly().Send(*this);
}

/// Lists the opponents by their rank, and keeps the selection.
void LadderController::UpdateUIChangllePlayers()
{
    if (!Mine())
        return;
    auto opponents = Mine()->listLadderPlayerInfoVo;
    std::ranges::stable_sort(opponents, {}, [](const auto& each) { return each->rank; });
    const auto before = std::ranges::find_if(opponents, [&](const auto& each) { return currSelectVo && each->uid == currSelectVo->uid; });
    currSelectVo = before != opponents.end() ? *before : opponents.empty() ? nullptr : opponents.front();
    for (const auto& each : opponents)
        each->isSelect = each == currSelectVo;
    challengeGroup->Rows(opponents);
    btnFight->grey = !currSelectVo;
    btnSweep->Shown(currSelectVo && currSelectVo->isLowChallenge);
}

void LadderController::OnClickSelect(int32_t row)
{
    const auto opponent = challengeGroup->Rows().at(size_t(row)).Record<LadderPlayerChallengeVo>();
    WeakTip::onClickBtnNext(object, "SelectLadderCell");
    if (opponent == currSelectVo)
        return;
    currSelectVo = opponent;
    for (const Any& each : challengeGroup->Rows()) {
        const auto other = each.Record<LadderPlayerChallengeVo>();
        other->isSelect = other == opponent;
    }
    challengeGroup->Refresh();
    btnSweep->Shown(opponent->isLowChallenge);
}

void LadderController::OnClickCell(const LadderPlayerChallengeVo& opponent)
{
    if (Now() - cardOpenedAt < 1)
        return;
    cardOpenedAt = Now();
    TipPort::ViewUserInfoCity(opponent.uid);
}

// ---- Fighting ----

bool LadderController::IsTeamEmpty()
{
    return std::ranges::all_of(
        values::Split(DataPort::user->data->challengeFormation), [](const std::string& hero) { return hero == "0"; });
}

void LadderController::OnClickFight()
{
    if (currSelectVo)
        ToFight(*currSelectVo);
}

void LadderController::OnClickSweep()
{
    if (currSelectVo)
        ToSweep(currSelectVo->uid);
}

/// Challenges an opponent, if the player has a fight left today and a line-up for the arena.
void LadderController::ToFight(const LadderPlayerChallengeVo& opponent)
{
    if (Now() - lastRequest < 1 || GameInfo::isLoadFight()) // ignores a second press within a second
        return;
    lastRequest = Now();
    if (!DataPort::ladder->isCanChanglle())
        return TipPort::ViewSys(Language::DebugGet(16010)); // "No fights left today."
    if (IsTeamEmpty())
        return TipPort::ViewSys(Language::DebugGet(16009)); // "There is nobody in your arena line-up."
    enemyFight_ = opponent.fight;
    Request("Ladder.ReadyFight", { { "puid", opponent.uid } })
        // The request fails if another player has taken the opponent's place. Init loads the list again.
        .Send(*this, &LadderController::StartFight, &LadderController::Init);
}

/// Loads the opponent's heroes from the server's reply, and sends the same request again. The fight begins with the second reply.
void LadderController::StartFight(const json::object& reply)
{
    PetPort::Heroes heroes;
    for (const json::value& player : reply.at("players").as_array())
        heroes = FightPlayerVO(player.as_object()).listUserPets;
    GameInfo::netUserPet.erase(0); // in a fight of the arena, 0 is the opponent's number
    for (size_t i = 0; i < heroes.size(); ++i)
        GameInfo::SetNetUserPet(/*actorNumber=*/0, int32_t(i), heroes[i]);
    if (heroes.empty())
        return;
    // Some game servers send only the heroes in the first reply, and the fight's number ("FT") in the second one.
    Request("Ladder.ReadyFight", { { "puid", heroes.front()->uid } }).Send(*this, [](LadderController& screen, const json::object& ticket) {
        const auto start = New<FightStartArena>();
        const auto rules = DBH().SelectFirstDB<Base_ladder>("base_ladder");
        start->ft = values::ParsedInt(ticket.at("FT"));
        start->enemyFight = screen.enemyFight_;
        start->time = rules ? rules->passTime : 90;
        start->mRank = Mine() ? Mine()->rank : 0;
        GameInfo::LoadArenaBattleScene(start);
    });
}

void LadderController::ToSweep(const std::string& uid)
{
    if (!DataPort::ladder->isCanChanglle())
        return TipPort::ViewSys(Language::DebugGet(16010)); // "No fights left today."
    if (IsTeamEmpty())
        return TipPort::ViewSys(Language::DebugGet(16009)); // "There is nobody in your arena line-up."
    Request("Ladder.fightEnd", { { "puid", uid }, { "isWin", 1 }, { "isRaids", 1 } })
        .Send(
            *this,
            [](LadderController& screen, const json::object& reply) {
                TipPort::ShowAwards(reply);
                screen.Init();
            },
            &LadderController::Init); // The request fails if another player has taken the opponent's place. Init loads the list again.
}

void LadderController::OnClickChangeChallenge()
{
    constexpr double pause = 3;
    if (_isWaiting)
        return TipPort::ViewSys(Language::DebugGet(16011)); // "You can refresh again in a moment."
    if (!DataPort::ladder->isCanChanglle())
        return TipPort::ViewSys(Language::DebugGet(16010)); // "No fights left today."
    _isWaiting = true;
    Later(pause, "StopWaitRefresh");
    Request("Ladder.RefreshPlayer").Send(*this, [](LadderController& screen, const json::object& reply) {
        screen.currSelectVo = nullptr;
        DataPort::ladder->refreshPlayers(reply);
        screen.UpdateUIChangllePlayers();
    });
}

// ---- Buying fights ----

void LadderController::OnClickBtnAddChangeChallenge()
{
    if (DataPort::ladder->isCanChanglle() || !Mine())
        return;
    const int32_t vip = DataPort::user->data->vip;
    if (!DataPort::ladder->isCanAddCountChanglle()) {
        if (!DataPort::vip->SelectFirstBase(vip + 1))
            return TipPort::ViewSys(Language::DebugGet(14029)); // "No more fights can be bought."
        // "More fights can be bought with a higher VIP level.", "Raise VIP"
        return TipPort::ViewDialog(
            { .content = Language::DebugGet(16012), .isAnswer = true, .enterBtnName = Language::DebugGet(401), .onEnter = [] {
                 MainController::OpenUI("VIP");
             } });
    }
    const auto step = Base_cost_get::GetBase(Base_cost_get::ArenaFights, Mine()->buyCount);
    const int32_t cost = step ? step->cost : Mine()->addCountPrice;
    const auto limits = DataPort::vip->SelectFirstBase(vip);
    // "Buy {0} more fight? Available today: {1}."
    TipPort::ViewDialog({ .content = Language::DebugGet(16013, { 1, limits ? limits->ladder_num - Mine()->buyCount : 1 }),
        .isAnswer = true,
        .onEnter =
            [screen = Ref<LadderController>(*this), cost] {
                if (screen)
                    screen->BuyCount(cost);
            },
        .type = TipDialogVoType::RICH,
        .enterContent = Language::DebugGet(1), // "OK"
        .icon = "spar",
        .num = std::to_string(cost) });
}

void LadderController::BuyCount(int32_t cost)
{
    if (!Afford("spar", cost))
        return;
    Request("Ladder.BuyCount").Send(*this, [](LadderController& screen, const json::object& reply) {
        Mine()->SetData(reply);
        screen.UIUpdateBaseInfo();
        DataPort::redMessage->UpdateMessageByName("copyAct/ladder");
        DataPort::redMessage->UpdateMessageByName("copyAct");
    });
}

// ---- Other pages ----

void LadderController::OnClickTab(int32_t tab)
{
    const bool isHistory = tab == 1;
    if (isHistory && Now() - lastRequest < 1)
        return tabCtrl->Chosen(contListHistory->Shown() ? 1 : 0);
    btnsCont->Shown(!isHistory);
    contListFight->Shown(!isHistory);
    contListHistory->Shown(isHistory);
    if (!isHistory)
        return;
    lastRequest = Now();
    contListHistory->Wait();
    Request("Ladder.getRecord").Send(*this, [](LadderController& screen, const json::object& reply) {
        screen.contListHistory->Fill(reply);
    });
}

void LadderController::OnClickBtnShop()
{
    MainController::OpenUI("Exchange", { .data = New<ExchangeOpenVO>(ExchangeOpenVO { "ladder", /*typeCloseToMain=*/false }) });
}

void LadderController::OnClickBtnRule()
{
    if (Mine())
        MainController::OpenUI(
            "LadderInstruction", { .data = New<LadderInstructionVo>(LadderInstructionVo { Mine()->rank, Mine()->oldMaxRank }) });
}

void LadderController::OnClickBtnRankList() { MainController::OpenUI("Ranking", { .data = Rank::RankType::Pk }); }

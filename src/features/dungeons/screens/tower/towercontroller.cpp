#include "features/dungeons/screens/tower/towercontroller.h"

#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/dungeons/towerport.h"
#include "data/dungeons/towerrecords.h"
#include "data/heroes/formationvo.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "features/dungeons/model/towerrules.h"
#include "features/dungeons/screens/tower/tiptowerinfo.h"
#include "features/dungeons/screens/tower/towerlayers.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/formationtowercell.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(TowerCell, txt_layer, txt_rfight, img_bg, spr_box, obj_award, obj_nextSelect, obj_nonpass, obj_pass, obj_cur, cellItemList,
    OnClickBtnAward)
DESCRIBE(TowerPetHPCell, obj_none, obj_have, slider, cell)
DESCRIBE(TowerController, txt_time, txt_fight, txt_ranking, txt_layer, txt_sweep, layers, formationConts, progress, btn_sweep, btn_fight,
    OnClickFight, OnClickOpenFormation, OnClickOneKeySweep, OnClickOpenRank, OnClickQuestion, OnClickUnlocks, UpdateTime)

using M::Language;

namespace {

/// Returns the number of the highest floor that the player has won, or 0.
int32_t Cleared()
{
    const auto mine = DataPort::tower->GetMainTower();
    return mine ? mine->layer : 0;
}

/// Returns the number of the tower's highest floor.
int32_t Top()
{
    const auto top = DataPort::tower->BaseMaxTower();
    return top ? top->layer : 0;
}

}

// ---- A floor ----

/// Shows a floor with its awards. The next one to fight is highlighted.
void TowerCell::UpdateUI()
{
    const Base_copyActivityTower& floor = *Data();
    const int32_t cleared = Cleared();
    const bool isNext = floor.layer == cleared + 1;
    img_bg->src = floor.isBoss ? "ui/boss" : "func/tower";
    txt_layer->text = Language::DebugGet(16505, { floor.layer }); // "Floor {0}"
    cellItemList->setData(floor.awardShow, /*isShowNum=*/false);
    obj_award->Shown(floor.isBoss);
    obj_pass->Shown(floor.layer <= cleared);
    obj_cur->Shown(isNext);
    txt_rfight->Shown(isNext);
    txt_rfight->text = Language::DebugGet(16513, { floor.fightAdvice }); // "Recommended {0}"
    obj_nonpass->Shown(floor.layer > cleared + 1);
    obj_nextSelect->Shown(isNext || (floor.layer == Top() && cleared == floor.layer));
}

void TowerCell::OnClickBtnAward()
{
    if (!Data() || !Data()->isBoss)
        return;
    const auto preview = New<RankingCompetitionTipVo>();
    preview->name = Language::DebugGet(16510); // "What is inside"
    preview->sprite = spr_box->src;
    preview->award = Data()->intervalAward;
    TipPort::ShowPreviewLook(preview);
}

// ---- A hero ----

void TowerPetHPCell::SetData(const std::string& pid)
{
    const auto hero = pid == "0" ? nullptr : DataPort::pet->GetUserPetPID(values::ParseInt(pid));
    obj_none->Shown(!hero);
    obj_have->Shown(bool(hero));
    slider->Shown(bool(hero));
    if (!hero)
        return;
    slider->value = float(hero->blood) / 100; // the health is stored in percent
    slider->fill = FillOfLife(slider->value);
    cell->Data(New<CommonCellData>(Any(hero)));
    cell->setGrey(hero->blood <= 0);
}

// ---- The screen ----

void TowerController::OnCreate()
{
    UIViewController::OnCreate();
    for (const Ref<Label>& label : { txt_layer, txt_ranking, txt_sweep, txt_time, txt_fight })
        label->text = "";
    DataPort::user->OnValueChanged.Add(*this, &TowerController::OnFormationChange);
    DataPort::pet->onUpdateUserFightPower.Add(*this, &TowerController::UpdateFormation);
    Repeat(1, 1, "UpdateTime");
}

void TowerController::OnStart() { ChallengeHub::Enter(*this); }

void TowerController::OnBeforeShow()
{
    _isClosing = false;
    UpdateUI(); // shows the data that the client has already
    txt_ranking->alpha = DataPort::tower->awardTime != -1; // the first reply contains the rank, too
    Ask("Tower.Open");
}

/// Sends a request whose reply contains the current state of the tower.
void TowerController::Ask(const char* request)
{
    _isToJava = true; // until the reply arrives
    Request(request).Send(*this, &TowerController::DataReturn, [](TowerController& screen) { screen._isToJava = false; });
}

void TowerController::DataReturn(const json::object& reply)
{
    _isToJava = false;
    DataPort::tower->LoadTime(reply);
    DataPort::redMessage->UpdateMessageByName("copyAct/tower/getWeek/awards");
    txt_ranking->alpha = 1;
    UpdateUI();
}

/// Updates the whole screen from the player's record.
void TowerController::UpdateUI()
{
    const auto mine = DataPort::tower->GetMainTower();
    SetLayer();
    txt_layer->text = Language::DebugGet(16505, { std::min(Cleared() + 1, Top()) }); // "Floor {0}"
    UpdateTextTime();
    UpdateTextFight();
    const std::string rank = mine && mine->rank > 0 ? std::to_string(mine->rank) : Language::DebugGet(16506); // "Unranked"
    txt_ranking->text = Language::DebugGet(16507, { rank }); // "Your rank: {0}"
    UpdateFormation();
    UpdateSweep();
    btn_fight->grey = !DataPort::tower->HasNextLayer();
}

/// Shows the floors around the next fight. If the list contains them already, it keeps its position.
void TowerController::SetLayer()
{
    const auto shown = TowerRules::Window(DataPort::tower->ListBaseCopyActivity(), Cleared());
    const bool isSame = layers->Rows().size() == shown.size() && !shown.empty()
        && layers->Rows().front().Record<Base_copyActivityTower>() == shown.front();
    if (isSame) {
        layers->Refresh();
    } else {
        layers->Rows(shown);
        const auto marked = std::ranges::find(shown, std::min(Cleared() + 1, Top()), [](const auto& floor) { return floor->layer; });
        layers->BeginAt(int32_t(marked - shown.begin()));
    }
    progress->CurLayer(std::min(Cleared() + 1, Top()));
}

void TowerController::UpdateTextFight() { txt_fight->text = Language::DebugGet(16504, { User_pet::UserFightPowerTower() }); } // "Power {0}"

void TowerController::UpdateFormation()
{
    const auto heroes = values::Split(DataPort::user->data->towerFormation);
    for (size_t i = 0; i < formationConts.size(); ++i)
        formationConts[i]->SetData(i < heroes.size() ? heroes[i] : "0");
}

/// Called when the player's record changes. Only a change of the tower's line-up matters here.
void TowerController::OnFormationChange(Ptr<User>, json::value changed)
{
    const json::object* row = changed.if_object();
    if (!row || !row->contains("towerFormation"))
        return;
    UpdateFormation();
    UpdateTextFight();
}

// ---- Countdowns ----

void TowerController::UpdateTextTime()
{
    if (DataPort::tower->awardTime == -1) // not loaded yet
        return;
    constexpr int32_t hour = 3600;
    const int32_t left = std::max(0, DataPort::tower->awardTime - Singleton::Instance()->curServerTime());
    const std::string time = fmt::format("<color={}>{}</color>", left >= hour ? "#79E54FFF" : "red",
        Func::dateFormat("d/h/m/s", left, /*onlyShowDay=*/false, /*showBefor=*/false));
    txt_time->text = Language::DebugGet(9085, { time }); // "Time left: {0}"
}

/// Updates the countdowns. When awards or the daily reset are due, the data is requested again, at most once a minute.
void TowerController::UpdateTime()
{
    if (_isClosing)
        return;
    UpdateTextTime();
    const int32_t now = Singleton::Instance()->curServerTime();
    const auto isDue = [now](int32_t time, int32_t after) { return time != -1 && now >= time + after; };
    // late, restTime: seconds to wait, since the server's clock may be a moment behind
    constexpr int32_t pause = 60, late = 1, restTime = 5;
    const char* request = isDue(DataPort::tower->awardTime, late) ? "Tower.Open"
        : isDue(DataPort::tower->dayreset, restTime)              ? "Tower.Reset"
                                                                  : nullptr;
    if (!request || _isToJava || (_toJavaTime != -1 && now - _toJavaTime < pause))
        return;
    _toJavaTime = now;
    Ask(request);
}

// ---- Sweeping ----

/// Updates the button that sweeps the tower, and the text about the floors and the sweeps that are left.
void TowerController::UpdateSweep()
{
    const auto mine = DataPort::tower->GetMainTower();
    const int32_t target = TowerRules::SweepTarget(DataPort::tower->ListBaseCopyActivity(), Cleared());
    sweepStatus = target == 0 ? Sweep::Nothing : mine->num < 1 ? Sweep::UsedUp : Sweep::Ready;
    // "Clear floor 10 to sweep the tower.", "Sweep to floor {0}. Left today: {1}"
    txt_sweep->text = target == 0 ? Language::DebugGet(16508) : Language::DebugGet(16509, { target, mine->num, 1 });
    btn_sweep->grey = sweepStatus != Sweep::Ready;
}

void TowerController::OnClickOneKeySweep()
{
    if (sweepStatus != Sweep::Ready)
        return TipPort::ViewSys(Language::DebugGet(sweepStatus == Sweep::Nothing ? 16519 : 16518)); // "There is…", "No sweeps…"
    TipPort::ViewAnswer(Language::DebugGet(16520), [screen = Ref<TowerController>(*this)] { // "Sweep all the floors that you can?"
        if (screen)
            screen->ToApiSweep();
    });
}

/// Sweeps all parts of the tower that the player has completed, and shows the awards.
void TowerController::ToApiSweep()
{
    Request("Tower.Raids").Send(*this, [](TowerController& screen, const json::object& reply) {
        screen.UpdateUI();
        if (const json::value* award = reply.if_contains("boxaward"))
            TipPort::ViewAwardList(values::Text(*award));
    });
}

// ---- Buttons to other screens ----

void TowerController::OnClickFight()
{
    if (M::Battle::GameInfo::isLoadFight() || !DataPort::tower->HasNextLayer())
        return;
    if (DataPort::pet->GetUserPetsInPosition(FormationType::TOWER).empty())
        return OnClickOpenFormation();
    DataPort::tower->OnFight();
}

void TowerController::OnClickOpenFormation()
{
    const auto lineUp = New<FormationV2VO>();
    lineUp->type = FormationType::TOWER;
    lineUp->fujiangShow = false; // without a place for a lieutenant
    if (DataPort::tower->HasNextLayer())
        lineUp->fightBtnCallBack = [] { DataPort::tower->OnFight(); };
    MainController::OpenUI("FormationV2", { .data = lineUp });
}

void TowerController::OnClickOpenRank() { MainController::OpenUI("TowerRankList"); }

void TowerController::OnClickQuestion()
{
    constexpr int32_t rules = 37; // the id of the rules in the table of explanations
    const auto tip = New<TipTowerInfoVo>();
    tip->SetRules(rules);
    for (const auto& floor : DataPort::tower->ListBaseCopyActivity()) {
        if (!floor->intervalAward.empty())
            tip->listAward.push_back(New<AwardListCellVo>(*floor));
    }
    MainController::OpenUI("TipTowerInfo", { .data = tip });
}

void TowerController::OnClickUnlocks() { MainController::OpenUI("TipTowerUnLock"); }

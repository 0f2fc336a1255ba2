#include "features/activities/screens/games/turndisc.h"

#include "core/prefs.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "features/activities/model/planbetting.h"
#include "features/activities/screens/games/turntable.h"
#include "features/activities/screens/panels.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewswitcher.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(ActivCellTurnDiscQuality)
DESCRIBE(ActivCellTurnDisc, selectNormal, selectStone, effNormal, effStone, cellParent, quality, onClick)
DESCRIBE(ActivTurnDisc, txtTime, txtRefresh, txtActiv, txtFree, txtTiupInfo, txtTipSeverInfo, listDiscCell, point, noClickObj, tipDialog,
    LoseTip, finger, tipInfo, run, btnFree, btnSpar, toggle, faces, lightManage, soundRun, soundLose, soundWin, Countdown, onClickAction,
    onClickRefResh, onClickHelp, onClickAwardList, onClickTipEnter, onClickTipClose, onClickisTip, onClickLoseTip, onClickClose)

using M::Language;

static bool OpenDisc(const PlanCall& call)
{
    return MainController::Reopen(UIViewName::ACTIV_DISC, { .data = New<ActivTurnDiscVo>(call.plan, call.onClosed) });
}
static const bool registered = PlanView(PlanType::P13_SpinGame, { .view = UIViewName::ACTIV_DISC, .open = OpenDisc });

namespace {

/// Reads or stores a setting of this player on this device. It is on by default.
bool Setting(std::string_view name) { return Prefs().Get(fmt::format("{}{}", DataPort::user->data->uid, name), 1) == 1; }
void Setting(std::string_view name, bool isOn) { Prefs().Set(fmt::format("{}{}", DataPort::user->data->uid, name), isOn ? 1 : 0); }

}

// ---- A slot of the disc ----

void ActivCellTurnDiscQuality::setQuality(int32_t quality)
{
    Shown(quality >= 0);
    if (quality >= 1)
        tint = theme::Color::Read(fmt::format("q{}", std::min(quality, 6)));
}

void ActivCellTurnDisc::OnCreate()
{
    for (const Ref<Widget>& light : { selectNormal, selectStone, effNormal, effStone })
        light->Shown(false);
    quality->setQuality(-1); // -1: none yet
}

void ActivCellTurnDisc::setData(const std::string& given, int32_t givenQuality, int32_t slot, ClickCB click)
{
    award = given;
    effQuality = givenQuality;
    index = slot;
    clickCB = std::move(click);
    if (!cell) {
        cell = CommonCell::Create(*cellParent);
        cell->onPointerClick = [self = Ref<ActivCellTurnDisc>(*this)](const Ref<CommonCell>&) {
            if (self)
                self->onClick();
        };
    }
    cell->Data(New<CommonCellData>(award));
    UpdateUI();
}

void ActivCellTurnDisc::UpdateUI()
{
    const auto user = DataPort::planBetting->GetUser();
    _isSelectOld = user && std::ranges::find(user->area, std::to_string(index)) != user->area.end();
    const bool isHero = award.starts_with("pf_"), isMarked = _isSelect || _isSelectOld;
    effNormal->Shown(effQuality > 2 && !isHero);
    effStone->Shown(effQuality > 2 && isHero);
    effNormal->tint = effStone->tint = theme::Color::Read(fmt::format("q{}*1.3", std::clamp(effQuality, 0, 6)));
    selectNormal->Shown(isMarked && !isHero);
    selectStone->Shown(isMarked && isHero);
    quality->setQuality(isMarked ? 5 : -1); // a chosen slot has the frame of the best prizes
}

void ActivCellTurnDisc::IsSelect(bool isSelect)
{
    _isSelect = isSelect;
    UpdateUI();
}

/// Chooses the slot or cancels the choice, unless the player has bet on this slot already.
void ActivCellTurnDisc::onClick()
{
    if (_isSelectOld || !clickCB)
        return;
    IsSelect(!_isSelect);
    clickCB(*this);
}

// ---- The screen ----

void ActivTurnDisc::OnCreate()
{
    UIViewController::OnCreate();
    btnFree->Shown(false);
    txtActiv->text = "0";
    toggle->On(Setting("DiscTip"));
    for (const Ref<Widget>& box : { noClickObj, tipDialog, LoseTip, tipInfo })
        box->Shown(false);
    txtTime->text = Language::Get(48079) + ": --:--:--"; // "New round in"
    txtRefresh->text = "10";
    btnSpar->alpha = txtRefresh->alpha = 0; // until the prices are known
    ShowFace(Idle);
    DataPort::planBetting->OnValueChange.Add(*this, &ActivTurnDisc::updataUI);
}

void ActivTurnDisc::OnBeforeShow()
{
    UIViewController::OnBeforeShow();
    if (!data)
        return;
    OnClose = data->callBack;
    Request("Plan.initBetting", { { "id", data->bp->id } }).Send(*this, &ActivTurnDisc::Take, [](ActivTurnDisc& screen) {
        screen.btnSpar->alpha = screen.txtRefresh->alpha = 1;
    });
}

void ActivTurnDisc::OnStart() { Repeat(0, 1, "Countdown"); }

void ActivTurnDisc::OnFrame()
{
    if (run->IsTurning())
        point->turn = run->ShownAngle();
}

/// Loads the time of the next round, the prices of the bets, and all possible prizes, if the reply contains them.
void ActivTurnDisc::Take(const json::object& reply)
{
    if (const json::value* next = reply.if_contains("bettingFreshTime"))
        time = values::ParsedInt(*next) + 10; // a little late, when the server surely has the new prizes
    if (const json::value* prices = reply.if_contains("base_plan_betting"))
        DataPort::planBetting->LoadBase(*prices);
    if (const json::value* prizes = reply.if_contains("prize"))
        allAward = values::TextForm(*prizes);
    updataUI();
}

/// Shows the prizes on the disc. The entries of the record begin with the award and end with its quality.
void ActivTurnDisc::updataUI()
{
    const auto user = DataPort::planBetting->GetUser();
    if (!isRefresh || !user) // the disc keeps its prizes while it turns
        return;
    userData = user;
    btnSpar->alpha = txtRefresh->alpha = 1;
    for (size_t slot = 0; slot < std::min(listDiscCell.size(), user->award.size()); ++slot) {
        const std::vector<std::string> pieces = values::Split(user->award[slot], '|');
        if (pieces.size() < 3)
            continue;
        listDiscCell[slot]->setData(
            pieces[0], values::ParseInt(pieces[2]), int32_t(slot), [self = Ref<ActivTurnDisc>(*this)](const Ref<ActivCellTurnDisc>& cell) {
                if (self)
                    self->onClickCell(cell);
            });
    }
    for (const auto& cell : listDiscCell)
        cell->IsSelect(false);
    ShowButtons();
    if (const auto price = Base_cost_get::GetBase(Base_cost_get::DiscRefreshes, user->num))
        refreshBaseData = price;
    if (refreshBaseData)
        txtRefresh->text = std::to_string(refreshBaseData->cost);
}

/// Returns the slot that the player has chosen for the next bet, or null.
Ref<ActivCellTurnDisc> ActivTurnDisc::Chosen() const
{
    const auto chosen = std::ranges::find_if(listDiscCell, [](const auto& cell) { return cell->IsSelect(); });
    return chosen == listDiscCell.end() ? nullptr : *chosen;
}

/// Updates the buttons. The first bet of a round needs a chosen slot, unless the bet is free.
void ActivTurnDisc::ShowButtons()
{
    const bool isFree = userData->free > 0;
    const Ref<ActivCellTurnDisc> chosen = Chosen();
    btnSpar->Shown(!isFree);
    btnFree->Shown(isFree);
    txtFree->text = std::to_string(userData->free);
    ShowFace(chosen ? Ready : Idle);
    std::vector<int32_t> lit;
    for (int32_t slot = 0; slot < std::ssize(listDiscCell); ++slot)
        if (listDiscCell[slot]->IsSelect() || listDiscCell[slot]->IsSelectOld())
            lit.push_back(slot);
    lightManage->setLightBuyIndexs(lit);

    const int32_t bet = std::max(1, userData->areaOld() + (chosen ? 1 : 0));
    const auto& prices = DataPort::planBetting->ListBase();
    const auto price = std::ranges::find_if(prices, [bet](const auto& row) { return row->num == bet; });
    activBaseData = price == prices.end() ? nullptr : *price;
    txtActiv->text = activBaseData ? std::to_string(activBaseData->cost) : "0";
    const bool canBet = activBaseData && (chosen || userData->areaOld() > 0);
    btnSpar->grey = !canBet;
    btnSpar->touch = canBet ? Touchable::On : Touchable::Off;
}

/// Shows one of the four faces, which tell whether the player can bet, has won or has lost.
void ActivTurnDisc::ShowFace(Face face)
{
    for (int32_t i = 0; i < std::ssize(faces); ++i)
        faces[i]->Shown(i == face);
    const Ref<Widget> shown = faces.at(size_t(face));
    if (face != Idle) {
        shown->scale = glm::vec2(0.7f);
        world.tweens.To(*shown, &Widget::scale, glm::vec2(1), 0.35).With(Ease::BackOut);
    }
}

/// Called when the player has chosen a slot, or has cancelled the choice. Only one slot can be chosen; its light blinks.
void ActivTurnDisc::onClickCell(const Ref<ActivCellTurnDisc>& chosen)
{
    for (const auto& cell : listDiscCell)
        if (cell != chosen)
            cell->IsSelect(false);
    ShowButtons();
    if (chosen->IsSelect())
        lightManage->StartFlashOneBuyIndex(chosen->Index(), /*times=*/0);
    else
        lightManage->StopFlashOne();
}

// ---- The next round ----

/// Called each second: updates the countdown to the next round, and requests that round when it is due. When the event is over, the screen
/// closes.
void ActivTurnDisc::Countdown()
{
    if (data && isRefresh && values::ParseInt(data->bp->time_e) < Singleton::Instance()->curServerTime())
        return onClickClose(); // the event is over, and the menu below shows those that run now
    const std::string head = Language::Get(48079) + ": "; // "New round in"
    if (time == -1) {
        txtTime->text = "--:--:--";
        return;
    }
    const int32_t left = time - Singleton::Instance()->curServerTime();
    txtTime->text = head + (left < 1 ? "00:00:00" : Func::dateFormat("xx:xx:xx", left));
    if (left < 0) // the server's clock may be a moment behind
        Reset();
}

/// Requests the new round when the old one is over. If the server has none yet, the request is repeated once a minute.
void ActivTurnDisc::Reset()
{
    constexpr int32_t pause = 60; // seconds
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!isRefresh || !data || now - refreshTimeCurrTime < pause)
        return;
    refreshTimeCurrTime = now;
    Request("Plan.resetBetting", { { "id", data->bp->id } }).Send(*this, [](ActivTurnDisc& screen, const json::object& reply) {
        if (const json::value* next = reply.if_contains("bettingFreshTime"))
            screen.time = values::ParsedInt(*next);
        screen.onClickTipClose(); // the open question was about the prizes of the old round
        screen.lightManage->StopFlashOne();
        screen.updataUI();
    });
}

/// Pays for new prizes on the disc.
void ActivTurnDisc::onClickRefResh()
{
    if (!userData || !refreshBaseData || !Afford("spar", refreshBaseData->cost))
        return;
    const auto renewed = [](ActivTurnDisc& screen) {
        screen.lightManage->StopFlashOne();
        screen.updataUI();
    };
    Request("Plan.refreshBetting", { { "id", data->bp->id } }).Send(*this, renewed);
}

// ---- Betting ----

/// Turns the disc for a bet on the chosen slot. A bet that costs pearls, or for which no slot is chosen, must be confirmed first.
void ActivTurnDisc::onClickAction()
{
    if (!userData || !isRefresh)
        return;
    const bool isFree = userData->free > 0;
    if (!isFree && (!activBaseData || !Afford("spar", activBaseData->cost)))
        return;
    json::object parameters { { "id", data->bp->id } };
    if (const Ref<ActivCellTurnDisc> chosen = Chosen()) {
        parameters["index"] = chosen->Index();
        return isFree ? SendLottery(std::move(parameters)) : Ask(std::move(parameters));
    }
    if (isFree)
        // "You haven't chosen a slot. Let luck choose one?", "Spin"
        return TipPort::ViewAnswerGo(Language::Get(48083), Language::Get(48077), [self = Ref<ActivTurnDisc>(*this)] {
            if (self)
                self->BetWithFree();
        });
    // Only slots from earlier bets can win now. With the toggle on, the player is warned of that first.
    if (!toggle->On())
        return Ask(std::move(parameters));
    // "You haven't chosen a new slot. Only those you have bet on already can…", "Spin"
    TipPort::ViewAnswerGo(Language::Get(48082), Language::Get(48077), [self = Ref<ActivTurnDisc>(*this), parameters] {
        if (self)
            self->Ask(parameters);
    });
}

/// Places a free bet for which the player hasn't chosen a slot, on a random one of the remaining slots.
void ActivTurnDisc::BetWithFree()
{
    std::vector<Ref<ActivCellTurnDisc>> left;
    for (const auto& cell : listDiscCell)
        if (!cell->IsSelect() && !cell->IsSelectOld())
            left.push_back(cell);
    json::object parameters { { "id", data->bp->id } };
    if (!left.empty()) {
        const auto& any = left[world.random.Below(left.size())];
        any->IsSelect(true);
        parameters["index"] = any->Index();
    }
    SendLottery(std::move(parameters));
}

/// Asks whether to pay for the bet. SendLottery() follows if the player agrees.
void ActivTurnDisc::Ask(json::object parameters)
{
    txtTiupInfo->text = Language::Get(48081, { activBaseData ? std::to_string(activBaseData->cost) : "0" }); // "Bet # pearls on this turn?"
    tipDialogCB = [self = Ref<ActivTurnDisc>(*this), parameters = std::move(parameters)] {
        if (self)
            self->SendLottery(parameters);
    };
    tipDialog->Shown(true);
}

/// Called when the player confirms the price of a bet.
void ActivTurnDisc::onClickTipEnter()
{
    const auto enter = std::exchange(tipDialogCB, {});
    onClickTipClose();
    if (enter)
        enter();
}

void ActivTurnDisc::onClickTipClose()
{
    tipDialog->Shown(false);
    tipDialogCB = {};
}

/// Sends a bet. If the server refuses it, the player can continue as before.
void ActivTurnDisc::SendLottery(json::object parameters)
{
    tipInfo->Shown(false);
    isRefresh = false;
    Request("Plan.lottery", std::move(parameters)).Send(*this, &ActivTurnDisc::OnLottery, &ActivTurnDisc::GoOn);
}

/// Turns the pointer to the slot that the server has drawn.
void ActivTurnDisc::OnLottery(const json::object& reply)
{
    PlansChanged();
    lightManage->StopFlashOne();
    if (const json::value* stop = reply.if_contains("index")) {
        ShowFace(Ready);
        return Spin(reply, values::ParsedInt(*stop));
    }
    GoOn();
    ShowFace(Ready);
}

/// Turns the pointer to the slot `stop`. A light follows the pointer, and a click sounds at each slot.
void ActivTurnDisc::Spin(const json::object& reply, int32_t stop)
{
    noClickObj->Shown(true);
    TipPort::ViewBlock(*this);
    lightSlot_ = 0;
    const Ref<ActivTurnDisc> self(*this);
    const auto step = [self](float angle) {
        const int32_t slot = self->lightManage->setLightBuyAngle(angle);
        if (std::exchange(self->lightSlot_, slot) != slot && !self->soundRun.empty())
            self->world.Get<audio::Mixer>().Play(self->soundRun);
    };
    run->setData(point->turn, DiscLightManage::Slots, 0, stop, step, [self, reply, stop] { // 0: the usual number of full turns
        self->point->turn = float(stop % DiscLightManage::Slots * (360 / DiscLightManage::Slots));
        self->OnStopped(reply);
    });
}

/// Shows whether the player has won, and what the server has to say about it.
void ActivTurnDisc::OnStopped(const json::object& reply)
{
    if (const json::value* info = reply.if_contains("info")) {
        txtTipSeverInfo->text = values::TextForm(*info);
        tipInfo->Shown(!txtTipSeverInfo->text.empty());
    }
    const json::value* awards = reply.if_contains("addWards");
    awards ? Win(values::TextForm(*awards)) : Lose();
    ShowFace(awards ? Won : Lost);
}

/// Lets all lights flash and shows the prize.
void ActivTurnDisc::Win(const std::string& awards)
{
    world.Get<audio::Mixer>().Play(soundWin);
    const Ref<ActivTurnDisc> self(*this);
    const auto goOn = [self] {
        if (!self)
            return;
        self->lightManage->StopFlashAll();
        self->GoOn();
    };
    lightManage->StartFlashAll(7, [self, awards, goOn] { // 7: at the seventh change of the lights
        TipPort::ViewUnblock(self);
        UIViewSwitcher::LoadToState(
            UIController::CanvasFront(), UIViewName::TIP_EGG_AWARDS, ViewState::Show, awards, { .additional = true });
        WhenClosed(UIViewName::TIP_EGG_AWARDS, goOn);
    });
}

/// Shows that the player has won nothing. The first time, a hand points at another slot, to explain that the player can bet again.
void ActivTurnDisc::Lose()
{
    world.Get<audio::Mixer>().Play(soundLose);
    lightManage->StartFlashOneBuyAngle(point->turn, /*times=*/3, [self = Ref<ActivTurnDisc>(*this)] {
        if (self)
            self->GoOn();
    });
    if (!Setting("DiscLoseTip"))
        return;
    Setting("DiscLoseTip", /*isOn=*/false);
    const auto user = DataPort::planBetting->GetUser();
    const bool isTaken = user && std::ranges::find(user->area, "5") != user->area.end();
    const auto& next = listDiscCell.at(isTaken ? 4 : 5); // one on which the player has rarely bet yet
    finger->x = next->x + 20;
    finger->y = next->y + 44;
    LoseTip->Shown(true);
}

/// Shows the player's current record again, and allows the next bet.
void ActivTurnDisc::GoOn()
{
    noClickObj->Shown(false);
    lightManage->StopFlashOne(); // after the update no slot is chosen
    TipPort::ViewUnblock(*this);
    isRefresh = true;
    updataUI();
}

// ---- Other buttons ----

void ActivTurnDisc::onClickHelp() { TipPort::ViewExplain(15); }

void ActivTurnDisc::onClickAwardList()
{
    MainController::OpenUI(UIViewName::TURNDISC_LIST, { .parent = MainController::ContainerFrontTop(), .data = allAward });
}

void ActivTurnDisc::onClickisTip(bool isOn) { Setting("DiscTip", isOn); }
void ActivTurnDisc::onClickLoseTip() { LoseTip->Shown(false); }
void ActivTurnDisc::onClickClose() { MainController::CloseUI(UIViewName::ACTIV_DISC); }

/// Closes the open dialog or the screen, but not while the pointer turns.
void ActivTurnDisc::OnBackKey()
{
    if (tipDialog->Shown())
        return onClickTipClose();
    if (isRefresh)
        UIViewController::OnBackKey();
}

void ActivTurnDisc::OnAfterHide()
{
    if (const auto closed = std::exchange(OnClose, {}))
        closed();
}

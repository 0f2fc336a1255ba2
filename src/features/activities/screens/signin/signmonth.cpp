#include "features/activities/screens/signin/signmonth.h"

#include "data/activities/rows.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/afford.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "game/eachday.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ActivCellSignMth, txt_Name, txt_Vip, cell, fxSelect, imgComplete)
DESCRIBE(ActivSignMthBoxs, boxs, onClickBox)
DESCRIBE(ActivityPanelSignMth, tbView, btn_sign, btn_signB, btn_call, txt_singSpar, txt_signMonthNum, txt_DayNumber, txt_info,
    txt_icon_name, txt_icon_number, obj_hero, obj_cards, cardCell, _HeroModel, img_quality, _StarImageV2, img_slider, onClickSign,
    onClickBSignSpar, OnClickOpenHelp, OnClickCallHero)
DESCRIBE(SignMthPanel, currPanel)

using M::Language;

static const bool registered = HallPanel(ActivityType::SignDays, "ActivityPanelSignMth")
    && PlanView(PlanType::P6_DaySign,
        { .view = "ActivityYYPanelSignMth", .open = [](const PlanCall&) { return MainController::OpenUI("ActivityYYPanelSignMth"); } });

/// The publisher's codes for the events that Report() sends. Events with an empty code aren't sent.
struct SignEvents {
    std::string first, seventh, thirtieth, each;
};
DESCRIBE(SignEvents, first, seventh, thirtieth, each)

namespace {

bool HasSignedToday() { return DataPort::sign->data->daysTime >= Port_sign::Today(); }
DateTime Date() { return Func::GetTime(Singleton::Instance()->curServerTime()); }

/// Returns whether this month has the row's day. The table has prizes for the 29th of February, which most years lack.
bool IsOfThisMonth(const Ptr<Base_sign>& row)
{
    const DateTime today = Date();
    return row->month == today.month && DateTime::FromSeconds(DateTime { today.year, row->month, row->day }.Seconds()).month == today.month;
}

/// The number of missed days that the player may still sign this month, and the number allowed in a month.
struct Allowance {
    Allowance()
    {
        const auto vip = DataPort::vip->SelectFirstBase(DataPort::user->GetUser()->vip);
        all = vip ? vip->signNum : 0;
        left = std::max(0, all - DataPort::sign->data->signNum);
    }
    int32_t left = 0, all = 0;
};

enum class SignKind : uint8_t { Normal, MadeUp, Fetched };

/// Reports sign-ins to the publisher: each one on its own day, and the first, seventh and thirtieth of a month. `before` is the number of
/// earlier sign-ins this month.
void Report(SignKind kind, int32_t before)
{
    const auto events = templates.Data<SignEvents>("SignEvents");
    const std::string milestone = before == 0 ? events->first : before == 6 ? events->seventh : before == 29 ? events->thirtieth : "";
    if (kind != SignKind::Fetched && !milestone.empty())
        VessikarSDK::submitLogin(milestone);
    if (kind == SignKind::Normal && !events->each.empty())
        VessikarSDK::submitLogin(events->each);
}

/// Returns the number of days in this month, including today, for which the player hasn't signed in.
int32_t Gap() { return Date().day - DataPort::sign->data->mthSignNum; }

}

// ---- One day ----

bool ActivCellSignMth::IsNext() const
{
    if (data->day != DataPort::sign->data->mthSignNum + 1)
        return false;
    return !HasSignedToday() || (Allowance().left > 0 && Gap() >= 1); // after today's check-in, missed days can be made up for
}

/// Shows the day's award. If the row's `property` names a better award for a VIP level, such as "spar:20,1" for level 1, that one is shown
/// with the level.
void ActivCellSignMth::UpdateUI()
{
    const int32_t status = DataPort::sign->data->GetStatusDaysBuyMth(data->day);
    const std::vector<std::string> better = values::Split(data->property);
    const bool hasVip = better.size() > 1, isDone = status == 1 || status == 4; // 4: signed afterwards, and claimed
    txt_Name->text = Language::DebugGet(9025, { data->day }); // "Day {0}"
    txt_Vip->Shown(hasVip);
    if (hasVip)
        txt_Vip->text = Language::DebugGet(9100, { better[1] }); // "VIP {0}"
    cell->Show(Any(hasVip ? better.front() : data->prize));
    cell->setGrey(isDone, /*isBorderGrey=*/true);
    imgComplete->Shown(isDone);
    fxSelect->Shown(status == 0 && IsNext());
    frame = status == 0 && IsNext() ? "cardon" : "card";
    dot = status == 3; // signed afterwards, but not claimed yet
}

// ---- The boxes ----

void ActivSignMthBoxs::OnCreate()
{
    DataPort::sign->onValueChanged.Add(*this, &ActivSignMthBoxs::setData);
    setData();
}

/// Shows the boxes that the player gets after certain numbers of signed days.
void ActivSignMthBoxs::setData()
{
    const auto& sign = DataPort::sign->data;
    if (!sign)
        return;
    std::vector<BoxOfBar> boxes;
    const auto rows = DataPort::sign->BaseSignMthBox();
    for (size_t i = 0; i < std::min(rows.size(), sign->addUpStatus.size()); ++i) {
        using enum BoxOfBar::State;
        const std::string& entry = sign->addUpStatus[i]; // "0" is a closed box, "1" an opened one
        const bool isReached = entry == "0" && sign->mthSignNum >= rows[i]->day;
        // "For {0} check-ins this month", "It can be opened until the month ends."
        boxes.push_back({ rows[i]->prize, rows[i]->day,
            isReached          ? Claimable
                : entry == "1" ? Claimed
                               : Unfinished,
            fmt::format("{}\n{}", Language::DebugGet(9154, { rows[i]->day }), Language::DebugGet(9155)) });
    }
    boxs->SetData(std::move(boxes), sign->mthSignNum);
}

void ActivSignMthBoxs::onClickBox(int32_t index)
{
    if (!guard_.Takes())
        return;
    Request("Sign.GetAddupAward", { { "index", index } })
        .Send(
            *this, [](ActivSignMthBoxs&, const json::object& reply) { TipPort::ShowAwards(reply); },
            [](ActivSignMthBoxs& self) {
                self.guard_.Reset();
                self.setData();
            });
}

// ---- The month ----

void ActivityPanelSignMth::OnCreate()
{
    DataPort::sign->onValueChanged.Add(*this, &ActivityPanelSignMth::callback);
    world.Get<PlayerNews>().changed.Add(*this, &ActivityPanelSignMth::OnRecordsChanged);
    _HeroModel->onLoadModelComplete.Add(*this, &ActivityPanelSignMth::onLoadModelComplete);
}

void ActivityPanelSignMth::OnStart()
{
    EachDay::Call(*this, [panel = Ref<ActivityPanelSignMth>(*this)] { panel->setData(); });
}

void ActivityPanelSignMth::setData()
{
    callback();
    Request("Sign.resetData").Quietly().Locks(btn_sign).Locks(btn_signB).Send(*this, &ActivityPanelSignMth::callback);
}

/// Redraws the panel. Missed days beyond the end of the price table cost its last price.
void ActivityPanelSignMth::callback()
{
    const auto& sign = DataPort::sign->data;
    if (!sign)
        return;
    const auto& prices = Rows<Base_sign_price, "num">().All();
    const auto price = std::ranges::find(prices, sign->signNum + 1, [](const auto& each) { return each->num; });
    signBsparVo = price != prices.end() ? *price : prices.empty() ? nullptr : prices.back();
    dataList.clear();
    std::ranges::copy_if(DataPort::sign->BaseMonthSignList(), std::back_inserter(dataList), IsOfThisMonth);
    updataUI();
    tbView->Rows(dataList);
    tbView->ReloadData(std::exchange(isaWake, false) ? BeginRow() : -2);
    UpdateHeroChip();
}

/// Called when any record of the player has changed, as that may bring cards of the hero or a higher VIP level.
void ActivityPanelSignMth::OnRecordsChanged()
{
    if (!DataPort::sign->data)
        return;
    updataUI();
    UpdateHeroChip();
}

/// Returns the row that the list begins with: the first one or, from the last day of the third row on, that of the next day to sign.
int32_t ActivityPanelSignMth::BeginRow() const
{
    const int32_t next = DataPort::sign->data->mthSignNum + 1, columns = std::max(1, tbView->cols), row = next / columns;
    return row < 3 ? 0 : next % columns == 0 ? row - 1 : row;
}

/// Updates the buttons. After the sign-in of today, the first button claims what is left of earlier prizes.
void ActivityPanelSignMth::updataUI()
{
    isSignToday = HasSignedToday();
    const bool hasMissed = isSignToday && DataPort::sign->data->GetHasBuLingBuyMth();
    btn_sign->text = Language::DebugGet(hasMissed ? 9124 : 9095); // "Claim late", "Check in"
    btn_sign->grey = isSignToday && !hasMissed;
    updataSignB();
}

/// Updates the button with which the player makes up for missed days.
void ActivityPanelSignMth::updataSignB()
{
    const Allowance allowance;
    const int32_t gap = Gap();
    noBuQian = gap > 1 || (gap == 1 && isSignToday); // whether the player has missed a day; today isn't one
    btn_signB->grey = allowance.left <= 0 || !noBuQian;
    txt_signMonthNum->text = Language::DebugGet(9125, { fmt::format("{}/{}", allowance.left, allowance.all) }); // "Late check-ins left…"
    txt_singSpar->Shown(bool(signBsparVo));
    if (signBsparVo)
        txt_singSpar->text = std::to_string(signBsparVo->spar);
}

/// Signs in for today. If that is done, claims what is left of earlier prizes.
void ActivityPanelSignMth::onClickSign()
{
    if (!isSignToday)
        Sign("Sign.signMonthDays", { { "addSign", false } });
    else if (DataPort::sign->data->GetHasBuLingBuyMth())
        Sign("Sign.suppleSignMonth", {});
}

/// Signs in for a missed day. If the player has done so too often this month, offers a higher VIP level.
void ActivityPanelSignMth::onClickBSignSpar()
{
    if (!noBuQian)
        return TipPort::ViewSys(Language::DebugGet(9126)); // "You haven't missed a day."
    if (Allowance().left >= 1) {
        if ((!signBsparVo || Afford("spar", signBsparVo->spar)) && guard_.Takes())
            Sign("Sign.signMonthDays", { { "addSign", true } });
        return;
    }
    constexpr int32_t highestLevel = 14;
    if (DataPort::user->GetUser()->vip > highestLevel)
        return TipPort::ViewSys(Language::DebugGet(9129)); // "You can't check in late any more this month."
    // "You can't check in late any more this month. A higher VIP level allows more.", "See VIP"
    TipPort::ViewAnswerGo(Language::DebugGet(9127), Language::DebugGet(9128), [] { MainController::OpenUI("VIP"); });
}

/// Sends one of the requests for a sign-in, and reports a successful one to the publisher.
void ActivityPanelSignMth::Sign(const char* request, json::object parameters)
{
    const json::value* isMissed = parameters.if_contains("addSign"); // absent in the request that claims the rest of earlier prizes
    const SignKind kind = !isMissed ? SignKind::Fetched : *isMissed == true ? SignKind::MadeUp : SignKind::Normal;
    Request(request, std::move(parameters))
        .Send(
            *this,
            [kind, before = DataPort::sign->data->mthSignNum](ActivityPanelSignMth& panel, const json::object& reply) {
                panel.callbackSign(reply);
                Report(kind, before);
            },
            [](ActivityPanelSignMth& panel) { panel.guard_.Reset(); });
}

/// Unlocks the buttons after a reply with awards. Signing a missed day brings none at first, so the lock stays for its usual time. Thus a
/// double click by mistake pays for only one day.
void ActivityPanelSignMth::callbackSign(const json::object& reply)
{
    if (reply.contains("addWards"))
        guard_.Reset();
    TipPort::ShowAwards(reply);
}

void ActivityPanelSignMth::OnClickOpenHelp()
{
    constexpr int32_t monthlySignIn = 50;
    TipPort::ViewExplain(monthlySignIn);
}

// ---- The hero among the prizes ----

/// Shows the hero among the month's prizes: the first one that is a hero ("p_1008") or a hero's cards ("pf_1008:5").
void ActivityPanelSignMth::UpdateHeroChip()
{
    const int32_t signedDays = DataPort::sign->data->mthSignNum;
    txt_DayNumber->text = Language::DebugGet(9123, { signedDays }); // "Days checked in: {0}"
    for (size_t i = 0; i < dataList.size(); ++i) {
        const std::string_view award = values::Entry(values::Entry(dataList[i]->prize, 0), 0, ':');
        const std::string_view type = values::Entry(award, 0, '_');
        if (type != "p" && type != "pf")
            continue;
        hero_ = DataPort::pet->SelectFirstBase(values::ParseInt(values::Entry(award, 1, '_')));
        if (!hero_)
            continue;
        ShowHero(hero_->id);
        txt_icon_name->text = hero_->name;
        txt_info->Shown(type == "p" && signedDays < int32_t(i) + 1);
        txt_info->text = Language::DebugGet(9122, { int64_t(i) + 1 - signedDays, hero_->name }); // "Days until {1} joins you: {0}"
        obj_cards->Shown(type == "pf");
        cardCell->Show(Any(hero_));
        return ShowCards(*hero_);
    }
    obj_hero->Shown(false);
}

void ActivityPanelSignMth::ShowHero(int32_t pid)
{
    obj_hero->Shown(true);
    const auto shown = _HeroModel->Data();
    if (shown && shown->pid == pid)
        return;
    const auto hero = New<User_pet>();
    hero->SetEmptyData(pid);
    img_quality->tint = theme::Color::Read(fmt::format("q{}@60", hero_->quality));
    _HeroModel->Data(hero);
}

/// Shows how many of the hero's cards the player has, and how many are needed to summon the hero or for the hero's next star.
void ActivityPanelSignMth::ShowCards(const Base_pet& hero)
{
    const auto own = DataPort::pet->GetUserPetPID(hero.id);
    const bool isSummoned = own && own->lv > 0;
    const PetPort::RiseCost next = isSummoned ? PetPort::CostOfRise(*own) : PetPort::RiseCost {};
    const int32_t cards = own ? own->card : 0, need = !isSummoned ? hero.need : next.isLast ? 0 : next.cards;
    _StarImageV2->Grow(isSummoned ? own->grow : hero.grow);
    txt_icon_number->text = need > 0 ? fmt::format("{}/{}", cards, need) : std::to_string(cards);
    img_slider->value = need > 0 ? std::min(1.f, float(cards) / float(need)) : 1;
    btn_call->Shown(!isSummoned);
    btn_call->grey = cards < need;
}

/// Summons the hero, if the player has enough cards.
void ActivityPanelSignMth::OnClickCallHero()
{
    const auto own = hero_ ? DataPort::pet->GetUserPetPID(hero_->id) : nullptr;
    if (!own || own->card < hero_->need || !HeroPetCard::Summon(hero_))
        TipPort::ViewSys(Language::DebugGet("activities/fewcards"));
}

/// Plays the voice of a hero who is shown for the first time.
void ActivityPanelSignMth::onLoadModelComplete(Ref<HeroModel> model)
{
    const auto hero = model->Data();
    if (hero && model->person && std::exchange(soundPid, hero->pid) != hero->pid)
        model->person->PlayPetWinSound();
}

// ---- The same panel as a screen of its own ----

void SignMthPanel::OnBeforeShow() { currPanel->setData(); }

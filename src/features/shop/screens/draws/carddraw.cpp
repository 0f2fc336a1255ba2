#include "features/shop/screens/draws/carddraw.h"

#include "assets/packs/assetbundletrack.h"
#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessage.h"
#include "data/dress/rows.h"
#include "data/fights/property.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/shop/afford.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "data/shop/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipproperty.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(CardDrawButtonController, OnClickButton, buttonGroup, OnClickButtonAction)
DESCRIBE(CardDrawBoxController, cell, txt_name, OnAnimationStart)
DESCRIBE(CardDrawTenCell, cell, txtName, obj_translate)
DESCRIBE(CardDrawController, contentContainer, reveal, result, objFree, objWait, objSpar, btnSkip, btnOn, rowEnd, btnAgain, cdbc,
    buttonSpar, buttonLove, txt_freeOneTime, txtCard, txt_Cost, txt_spar, cellCard, rays, burst, listResult, SetFreeText, OnClickBtnSpar,
    OnClickBtnFriend, OnClickSkip, OnClickReturn, OnClickAgain, OnClickBack, OnPickResult)
DESCRIBE(TipDrawInfoController, modelHero, cell, txt_title, txt_info, txt_skillInfo, heroSkillIcon, tipProperty, objSkillPanel)

using M::Language;

namespace {

/// The button beside the friendship points in the title bar explains how the player gets more.
const bool isExplained = MainTop::OnAdd(MainTop::LOVE, [] { TipPort::ViewDialog(Language::DebugGet("shop/friendpoints")); });
/// Those beside the items 1218 and 1219, the tokens that pay for draws, offer more of them.
const bool areOffered
    = MainTop::OnAdd(1218, [] { BoxBag::ClickBuyPump(1218); }) && MainTop::OnAdd(1219, [] { BoxBag::ClickBuyPump(1219); });

const bool arrives = MainController::OnArrival("FreeDraws", [] { Request("BoxFree.init").Send(*MainController::instance()); });

/// Returns the text of a button with its price.
std::string PriceText(const char* key, const char* currency, int32_t price)
{
    return fmt::format(
        "{} {}", Language::DebugGet(key, {}), Func::MoneyItemToIcon(fmt::format("{}:{}", currency, price), 24, "", /*isChangeNum=*/false));
}

/// Returns the colour of the light behind a card, which is that of its quality.
theme::Color ColorOf(const CommonCellData& card) { return theme::Color::Read(fmt::format("q{}", std::clamp(card.quality, 0, 6))); }

}

// ---- Parts of the panel ----

void CardDrawButtonController::SetData(const std::string& one, const std::string& ten)
{
    buttonGroup.at(0)->text = one;
    buttonGroup.at(1)->text = ten;
}

void CardDrawButtonController::OnClickButtonAction(int32_t value)
{
    if (value == index)
        return OnClickButton(value);
    index = value;
    ChangeState();
}

/// Makes the button in front opaque and large, and the other one pale and smaller.
void CardDrawButtonController::ChangeState()
{
    for (int32_t i = 0; i < std::ssize(buttonGroup); ++i) {
        const bool isFront = i == index;
        world.tweens.To(*buttonGroup[i], &Widget::alpha, isFront ? 1.f : 0.55f, 0.2);
        world.tweens.To(*buttonGroup[i], &Widget::scale, glm::vec2(isFront ? 1.f : 0.9f), 0.2);
    }
}

void CardDrawBoxController::SetData(std::vector<std::string> awards)
{
    dataList = std::move(awards);
    currentPosition = 0;
    CancelLater("OnAnimationStart");
    Repeat(0, 1.8, "OnAnimationStart"); // shows the next prize
}

/// Called every 1.8 seconds: shows the next possible prize.
void CardDrawBoxController::OnAnimationStart()
{
    if (dataList.empty())
        return;
    currentPosition = (currentPosition + 1) % dataList.size();
    const auto content = New<CommonCellData>(dataList[currentPosition]);
    content->hideLv = content->hideNum = true;
    cell->Data(content);
    txt_name->text = Func::ColorQuality(content->name, content->quality);
    cell->scale = glm::vec2(0.7f);
    world.tweens.To(*cell, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
}

void CardDrawTenCell::Show(const Any& given)
{
    const auto vo = given.Record<CardDrawTenCellVo>();
    const auto content = New<CommonCellData>(vo->Drawn());
    cell->Data(content);
    cell->onPointerClick = [](Ref<CommonCell>) { }; // a tap doesn't open the tip
    cell->grey = vo->IsConverted();
    txtName->text = Func::ColorQuality(content->name, content->quality);
    obj_translate->Shown(vo->IsConverted());
}

// ---- The panel ----

void CardDrawController::OnCreate()
{
    UIViewController::OnCreate();
    std::vector<std::string> prizes;
    for (const auto& row : DBH().SelectDB<Base_box_pokedex>("base_box_pokedex", "pitNum > 0 or lastNum > 0"))
        prizes.push_back(row->award);
    cdbc->SetData(std::move(prizes));
    oneTimeLove = AmountOf(DataPort::BaseInit->pokeLove);
    oneTimeSpar = AmountOf(DataPort::BaseInit->pokeSpar);
    tenTimeSpar = AmountOf(DataPort::BaseInit->pokeSparTen);
    buttonSpar->SetData(PriceText("shop/one", "spar", oneTimeSpar), PriceText("shop/ten", "spar", tenTimeSpar));
    buttonLove->SetData(PriceText("shop/one", "love", oneTimeLove), PriceText("shop/ten", "love", 10 * oneTimeLove));
}

void CardDrawController::OnBeforeShow()
{
    OnClickBack(); // begins with the page on which the player chooses a draw
    CancelLater("SetFreeText");
    Repeat(0, 1, "SetFreeText");
}

/// If the player leaves before the result is shown, notices tell what he got.
void CardDrawController::OnDisable()
{
    CancelLater("SetFreeText");
    TipPort::ViewAwardList(std::exchange(untold_, ""));
}

/// Called each second: shows whether a draw is free, or how long the player has to wait for the next free one.
void CardDrawController::SetFreeText()
{
    const auto& record = DataPort::box->GetUser();
    if (!record)
        return;
    const bool isFree = record->pokedexET < 1; // the countdown to the next free draw has ended
    objFree->Shown(isFree);
    objWait->Shown(!isFree);
    // "Free"
    buttonSpar->SetData(
        isFree ? Language::DebugGet(9073) : PriceText("shop/one", "spar", oneTimeSpar), PriceText("shop/ten", "spar", tenTimeSpar));
    txt_freeOneTime->text = Language::DebugGet(9079, { Func::dateFormat("xx:xx:xx", record->pokedexET) }); // "Free in {0}"
}

/// Draws one or ten cards for the collection, which cost pearls or friendship points.
void CardDrawController::Draw(bool isSpar, bool isTen)
{
    if (!guard_.Takes())
        return;
    const auto& record = DataPort::box->GetUser();
    const bool isFree = isSpar && !isTen && record && record->pokedexET < 1;
    const int32_t price = isSpar ? (isTen ? tenTimeSpar : oneTimeSpar) : oneTimeLove * (isTen ? 10 : 1);
    if (!isFree && !Afford(isSpar ? "spar" : "love", price))
        return;
    json::object wish { { "type", isSpar ? 1 : 0 } };
    if (isTen)
        wish["ten"] = 1;
    if (isFree)
        wish["free"] = 1; // if the draw isn't free yet, the server then refuses it instead of taking the price
    Request("Box.pokedexCard", std::move(wish)).Send(*this, &CardDrawController::OnDrawn);
}

/// Starts to reveal the drawn cards. "allAward" lists what the player gets. If he already had a card, "sameAward" names it; otherwise it
/// contains a 0 at this place.
void CardDrawController::OnDrawn(const json::object& reply)
{
    if (const json::value* extra = reply.if_contains("awards_extra"))
        TipPort::ViewAwardList(values::TextForm(*extra));
    const json::value *all = reply.if_contains("allAward"), *same = reply.if_contains("sameAward");
    if (!all)
        return;
    untold_ = values::TextForm(*all);
    const std::vector<std::string> awards = values::Split(untold_);
    const std::vector<std::string> converted = same ? values::Split(values::TextForm(*same)) : std::vector<std::string>();
    cards_.clear();
    for (size_t i = 0; i < awards.size(); ++i)
        cards_.push_back(New<CardDrawTenCellVo>(awards[i], i < converted.size() ? converted[i] : "0"));
    DataPort::redMessage->UpdateMessageByName("card/draw");
    contentContainer->Shown(false);
    result->Shown(false);
    reveal->Shown(true);
    Start(Reveal(cards_));
}

/// Waits for some seconds, or until the player skips the animation.
Wait CardDrawController::Pause(double seconds)
{
    return Until([this, until = world.clock.Now() + seconds] { return isSkipped_ || world.clock.Now() >= until; });
}

Routine CardDrawController::Reveal(std::vector<Ptr<CardDrawTenCellVo>> cards)
{
    isSkipped_ = false;
    btnSkip->Shown(true);
    btnOn->Shown(false);
    rowEnd->Shown(false);
    txt_Cost->text = "";
    for (const auto& card : cards) {
        const auto content = New<CommonCellData>(card->Drawn());
        content->hideLv = true;
        cellCard->Data(content);
        cellCard->grey = false;
        txtCard->text = Func::ColorQuality(content->name, content->quality);
        rays->tint = burst->tint = ColorOf(*content);
        cellCard->scale = rays->scale = glm::vec2(0.2f);
        world.tweens.To(*cellCard, &Widget::scale, glm::vec2(1), 0.35).With(Ease::BackOut);
        world.tweens.To(*rays, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
        burst->Burst(content->quality >= 4 ? 50 : 20);
        world.Get<audio::Mixer>().Play(content->quality >= 4 ? "AwardFine" : "AwardLand");
        co_await Pause(content->quality >= 4 ? 1.8 : 1);
        if (isSkipped_)
            break;
    }
    isSkipped_ = false;
    const auto last = std::ranges::find_if(cards.rbegin(), cards.rend(), [](const auto& card) { return card->IsConverted(); });
    for (const auto& card : cards) {
        if (!card->IsConverted() || isSkipped_)
            continue;
        co_await SellOff(card);
        if (cards.size() == 1 || card != *last || isSkipped_)
            continue;
        btnSkip->Shown(false); // after the last converted card, the player must press a button to continue
        btnOn->Shown(true);
        co_await Until([this] { return isSkipped_; });
    }
    btnOn->Shown(false);
    ShowResult(std::move(cards));
}

/// Shows that the player already had a card: it becomes grey, and what he gets instead is counted up.
Routine CardDrawController::SellOff(Ptr<CardDrawTenCellVo> card)
{
    const auto content = New<CommonCellData>(card->Drawn());
    cellCard->Data(content);
    cellCard->grey = false;
    txtCard->text = content->name;
    rays->tint = ColorOf(*content);
    txt_Cost->text = "";
    co_await Pause(0.5);
    cellCard->grey = true;
    const std::string currency = card->awards.substr(0, card->awards.find(':'));
    const auto show = [this, currency](float value) {
        txt_Cost->text = currency.find('_') == currency.npos
            ? Func::MoneyItemToIcon(fmt::format("{}:{:.0f}", currency, value), 40, " ", /*isChangeNum=*/false)
            : fmt::format("{} x{:.0f}", New<CommonCellData>(currency + ":1")->name, value);
    };
    const auto amount = float(AmountOf(card->awards));
    world.tweens.Value(*txt_Cost, 0, amount, 1, show);
    co_await Pause(1.6);
    world.tweens.Kill(*txt_Cost); // after a skipped pause, the counting would go on below the next card
    show(amount);
}

/// Shows the result. Several cards are shown as a list; a single one is still visible.
void CardDrawController::ShowResult(std::vector<Ptr<CardDrawTenCellVo>> cards)
{
    const bool isTen = cards.size() > 1;
    untold_.clear();
    btnSkip->Shown(false);
    for (const auto& button : btnAgain)
        button->text = PriceText("shop/again", "spar", isTen ? tenTimeSpar : oneTimeSpar);
    rowEnd->Shown(!isTen);
    if (!isTen)
        return;
    int32_t pearls = 0;
    for (const auto& card : cards)
        pearls += card->awards.starts_with("spar:") ? AmountOf(card->awards) : 0;
    std::ranges::stable_sort(cards, std::greater(), [](const auto& card) { return New<CommonCellData>(card->Drawn())->quality; });
    cards_ = cards;
    reveal->Shown(false);
    result->Shown(true);
    listResult->Rows(cards);
    objSpar->Shown(pearls > 0);
    txt_spar->text = std::to_string(pearls);
}

/// Repeats the last draw, one card or ten. It always costs pearls.
void CardDrawController::OnClickAgain() { Draw(/*isSpar=*/true, cards_.size() > 1); }

/// Goes back from the result to the page on which the player chooses a draw.
void CardDrawController::OnClickBack()
{
    reveal->Shown(false);
    result->Shown(false);
    contentContainer->Shown(true);
    DataPort::redMessage->UpdateMessageByName("all");
}

/// Shows the details of a card that was tapped in the result.
void CardDrawController::OnPickResult(int32_t index)
{
    const std::string& drawn = cards_.at(size_t(index))->Drawn();
    listResult->Chosen(-1); // -1: none
    const auto things = { "d_", "ds_", "r_" }; // costumes and mounts, which are shown on the figure of the player's main role
    if (std::ranges::any_of(things, [&drawn](const char* code) { return drawn.starts_with(code); }))
        MainController::OpenUI("TipDrawInfo", { .data = drawn });
    else
        TipPort::ViewData(New<CommonCellData>(drawn)->originData);
}

// ---- A mount or a costume ----

/// Shows the drawn mount or costume on the player's main hero.
void TipDrawInfoController::UpdateUI()
{
    const auto content = New<CommonCellData>(data);
    content->hideNum = true;
    cell->Data(content);
    cell->onPointerClick = [](Ref<CommonCell>) { }; // a tap doesn't open the tip
    modelHero->Data(DataPort::user->Role());
    const auto mount = content->originData.Record<Base_ride>();
    const auto costume = content->originData.Record<Base_dress>();
    objSkillPanel->Shown(bool(mount));
    txt_title->text = content->name;
    txt_info->text = content->info;
    if (mount || costume) {
        const auto vo = New<TipPropertyVo>();
        vo->propData.InitValueFromJson(mount ? mount->property : costume->property);
        tipProperty->Data(vo);
    }
    if (mount) {
        modelHero->SetRideByBaseRide(mount);
        const auto skill = New<User_skill>(/*lv=*/1, DataPort::user->data->roleId, mount->skillId, /*equip=*/0);
        const auto row = skill->BSkill();
        heroSkillIcon->Shown(bool(row));
        if (row)
            AssetBundleTrack::GetSetImageSprite(heroSkillIcon, "icon/skill", row->urlPic);
        txt_skillInfo->text = skill->Info();
        objSkillPanel->Shown(!txt_skillInfo->text.empty());
    } else if (costume) {
        modelHero->SetDress(costume);
    }
}

#include "features/shop/screens/draws/equipdraw.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/port.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/settings.h"
#include "data/shop/drawport.h"
#include "data/shop/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/awards/tipawardnew.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/showmodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/mainscreen/maintop.h"

DESCRIBE(DrawCardHeroEffect, head, model, txt_item_name, txt_property1, txt_suit, txtHero, obj_awake, obj_no_awake, img_quality)
DESCRIBE(LotteryDrawCard, pageKind, pageNumber, pageAward, purseEquip, purseHero, load, txt_equip_number, txt_hero_number, txt_explain_info,
    txtKind, txt_price_one, txt_price_ten, txt_tip1_number, txt_tip2_number, imgKind, imgTokenOne, imgTokenTen, tip1Cell, tip2Cell, grid,
    btns, objShow, objIcon, btn_again, eff_img_icon, eff_txt_icon, rays, sparks, equipTrans, cardHeroEffect, OnClickSelectType,
    OnClickSelectNumber, OnClickAgainChou, OnClickReturnObj_two, OnClickReturnMain, OnClickJumpPetStarShow, ShowAwardHandle)

using M::Language;

namespace {

constexpr int32_t special = 3; // from this quality on, a card is presented before the next one is revealed

/// The differences between the two kinds of draws; the index is DrawCardType. `token` is the item that pays for a draw, and `request` the
/// type that the request names. `explain` is the number of the text "Also in each draw: {0}".
struct Kind {
    int32_t token, request, explain;
    const char *picture, *title;
};
constexpr std::array<Kind, 2> kinds { Kind { 1218, 1, 6016, "func/forge", "shop/drawequip" },
    Kind { 1219, 2, 6017, "func/star", "shop/drawstars" } };

/// Returns the quality of equipment, items and star parts, or 0 for other awards, which are never presented.
int32_t QualityOf(const CommonCellData& card)
{
    if (const auto equip = card.originData.Record<Base_equip>())
        return equip->quality;
    if (const auto item = card.originData.Record<Base_item>())
        return item->quality;
    const auto part = card.originData.Record<Base_pet_star_item>();
    return part ? part->quality : 0;
}

/// Returns how many tickets a draw costs. The `index` is 0 for a single draw and 1 for ten.
int32_t PriceOf(LotteryDrawCard::DrawCardType type, int32_t index)
{
    const Base_init& init = *DataPort::BaseInit;
    return type == LotteryDrawCard::Equip ? AmountOf(index != 0 ? init.cardTenEquip : init.cardOneEquip)
                                          : AmountOf(index != 0 ? init.cardTenHero : init.cardOneHero);
}

}

// ---- The presentation of a star part ----

void DrawCardHeroEffect::SetData(const Ptr<CommonCellData>& vo)
{
    head->Data(vo);
    txt_item_name->text = Func::ColorQuality(vo->name, vo->quality);
    const auto part = vo->originData.Record<Base_pet_star_item>();
    const auto hero = part ? part->basePet() : nullptr;
    model->Shown(bool(hero));
    txtHero->text = hero ? hero->name : "";
    img_quality->Quality(hero ? hero->quality : -1);
    obj_awake->Shown(hero && hero->callpet != -1); // callpet: the number of star parts that summon the hero, or -1
    obj_no_awake->Shown(hero && hero->callpet == -1);
    std::vector<std::string> sets;
    if (hero)
        for (const auto& [parts, effect] :
            { std::pair(2, hero->twosuit_info), std::pair(4, hero->foursuit_info), std::pair(6, hero->sixsuit_info) })
            if (!effect.empty())
                sets.push_back(Language::DebugGet("shop/setparts", { parts, effect }));
    txt_suit->text = values::Join(sets, "\n");
    txt_property1->text = part ? values::Join(PetStarPort::subJs(part->PropertyBase(), StarProperty::Add).ToStringArray(" +"), "\n") : "";
    if (hero)
        model->ShowHero(hero->id);
}

// ---- Pages ----

void LotteryDrawCard::OnCreate()
{
    objShow->Shown(false);
    OnClickReturnMain();
}

/// If the player leaves before all cards are revealed, the others are shown in notices.
void LotteryDrawCard::OnDisable()
{
    objShow->Shown(false);
    DrawCardEnd();
    TipPort::ViewAwardList(values::Join(std::exchange(covered_, {})));
}

/// Shows one of the three pages, and how many tickets the player has for the chosen kind of draws.
void LotteryDrawCard::Open(const Ref<Widget>& page)
{
    for (const auto& each : { pageKind, pageNumber, pageAward })
        each->Shown(each == page);
    load->Shown(false);
    purseEquip->Shown(page != pageKind && _DrawCardType == Equip);
    purseHero->Shown(page != pageKind && _DrawCardType == Hero);
}

void LotteryDrawCard::OnClickReturnMain()
{
    ShowCounts();
    Open(pageKind);
}

/// Goes back to the choice of one or ten draws. While cards are being revealed, it skips the rest of them instead.
void LotteryDrawCard::OnClickReturnObj_two()
{
    if (!pageAward->Shown() || btns->Shown())
        return Open(pageNumber);
    isHurried_ = isSkipped_ = true;
}

void LotteryDrawCard::ShowCounts()
{
    const auto& record = DataPort::box->GetUser();
    txt_equip_number->text = Language::DebugGet(6014, { int64_t(record ? record->equipNum : 0) }); // "Equipment drawn so far: {0}"
    txt_hero_number->text = Language::DebugGet(6015, { int64_t(record ? record->num : 0) }); // "Star parts drawn so far: {0}"
}

std::string LotteryDrawCard::Extra(int32_t index) const
{
    const BoxBag& box = *DataPort::box;
    return _DrawCardType == Equip ? (index != 0 ? box.tenequip_get : box.oneequip_get)
                                  : (index != 0 ? box.tenpetstar_get : box.onepetstar_get);
}

/// Shows the page for drawing equipment (`type` 0) or star parts, with the prices and what each draw brings in addition.
void LotteryDrawCard::OnClickSelectType(int32_t type)
{
    _DrawCardType = type == 0 ? Equip : Hero;
    if (_DrawCardType == Equip)
        Teach::StepNext("ChouEquipPanel");
    const Kind& kind = kinds[_DrawCardType];
    imgKind->src = kind.picture;
    txtKind->text = Language::DebugGet(kind.title, {});
    txt_price_one->text = std::to_string(PriceOf(_DrawCardType, 0));
    txt_price_ten->text = std::to_string(PriceOf(_DrawCardType, 1));
    const CommonCellData token(fmt::format("i_{}:1", kind.token));
    for (const auto& image : { imgTokenOne, imgTokenTen })
        AssetBundleTrack::GetSetImageSprite(image, token.urlPicBundle, token.urlPic);
    const auto show = [this](const Ref<CommonCell>& cell, const Ref<Label>& count, int32_t index) {
        const auto content = New<CommonCellData>(Extra(index));
        count->text = fmt::format("X{}", content->num);
        content->hideNum = true;
        cell->Data(content);
        return content->name;
    };
    show(tip2Cell, txt_tip2_number, 1);
    const std::string extra = show(tip1Cell, txt_tip1_number, 0);
    txt_explain_info->text = Language::DebugGet(kind.explain, { extra });
    Open(pageNumber);
    imgKind->scale = glm::vec2(0.4f);
    world.tweens.To(*imgKind, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
}

// ---- Drawing ----

/// Returns whether the player has enough tickets for a draw. If not, he is offered to buy some.
bool LotteryDrawCard::HasTokens(int32_t index) const
{
    const int32_t token = kinds[_DrawCardType].token;
    if (DataPort::item->GetUserHasNum(fmt::format("i_{}", token)) >= PriceOf(_DrawCardType, index))
        return true;
    const auto item = DBH().GetBaseData<Base_item>(token);
    TipPort::ViewAnswer(Language::DebugGet(6018, { item ? item->name : "" }), [token] { BoxBag::ClickBuyPump(token); }); // "Not…"
    return false;
}

/// Starts a draw if the player has enough tickets. The `index` is 0 for a single draw and 1 for ten.
void LotteryDrawCard::OnClickSelectNumber(int32_t index)
{
    ChouCardNumber = index;
    if (!HasTokens(index))
        return;
    TipPort::ViewBlock(*this);
    load->Shown(true);
    load->scale = glm::vec2(0.1f);
    world.Get<audio::Mixer>().Play("ChestShake");
    world.tweens.To(*load, &Widget::scale, glm::vec2(1), 0.8).With(Ease::QuadIn);
    Later(0.8, "ShowAwardHandle");
}

/// Sends the request for the draw, after the animation that OnClickSelectNumber() has started.
void LotteryDrawCard::ShowAwardHandle()
{
    Request("Box.pump", { { "num", ChouCardNumber != 0 ? 10 : 1 }, { "type", kinds[_DrawCardType].request } })
        .Send(*this, &LotteryDrawCard::OnDrawn, &LotteryDrawCard::OnRefused);
}

void LotteryDrawCard::OnRefused()
{
    TipPort::ViewUnblock(*this);
    Open(pageNumber);
}

/// Reveals what was drawn. If the player has left the screen, the usual list of awards shows it instead.
void LotteryDrawCard::OnDrawn(const json::object& reply)
{
    constexpr size_t most = 10;
    const json::value* awards = reply.if_contains("award");
    if (!awards)
        return OnRefused();
    if (_DrawCardType == Equip && ChouCardNumber == 0)
        Teach::StepNext("ChouOneEquip");
    if (_DrawCardType == Hero && ChouCardNumber == 0)
        Teach::StepNext("8"); // the tutorial's event for a single draw of star parts
    ShowCounts();
    if (const auto bar = MainTop::instances())
        bar->upDataUI(); // updates the number of tickets in the title bar
    TipPort::ViewAwardList(Extra(ChouCardNumber));
    if (!object->ActiveInScene()) // the player has left the screen before the reply came
        return TipPort::ViewAwardList(values::TextForm(*awards));
    for (const auto& cell : cells)
        cell->object->Destroy();
    cells.clear();
    covered_ = values::Split(values::TextForm(*awards));
    covered_.resize(std::min(covered_.size(), most));
    for (const std::string& award : covered_) {
        const auto cell = cells.emplace_back(templates.Make<TipAwardNewCell>("TipAwardNewCell", *grid));
        cell->SetData(New<CommonCellData>(award));
        cell->SetSize(ChouCardNumber != 0 ? 126 : 170); // a single card is shown larger
        cell->shine = ChouCardNumber != 0 ? 0.5f : 1;
    }
    grid->cols = std::clamp(int32_t(cells.size()), 1, 5);
    btns->Shown(false);
    btn_again->text = Language::DebugGet(ChouCardNumber != 0 ? "shop/again10" : "shop/again1", {});
    Open(pageAward);
    Start(Reveal());
}

/// Reveals the cards one after the other. The buttons appear after the last one.
Routine LotteryDrawCard::Reveal()
{
    const auto shown = cells; // a copy, because the next draw replaces the list
    isHurried_ = false;
    for (const auto& cell : shown) {
        co_await Seconds(0.25);
        if (!cell)
            co_return;
        const auto card = cell->Prize();
        if (QualityOf(*card) >= special && !isHurried_)
            co_await Present(card);
        cell->Reveal();
        covered_.erase(covered_.begin());
    }
    co_await Seconds(0.4);
    DrawCardEnd();
}

/// Called after the last card: shows the buttons, and lets the player touch the screen again.
void LotteryDrawCard::DrawCardEnd()
{
    btns->Shown(true);
    TipPort::ViewUnblock(*this);
}

/// Presents a valuable card before it is revealed. The player can skip the presentation of star parts.
Routine LotteryDrawCard::Present(Ptr<CommonCellData> card)
{
    const bool isHero = _DrawCardType == Hero; // this kind of draw brings star parts
    const auto equip = card->originData.Record<Base_equip>();
    const bool hasModel = !isHero && equip && equip->career != 0;
    const int32_t quality = std::clamp(card->quality, 0, 6);
    rays->tint = sparks->tint = theme::Color::Read(fmt::format("q{}", quality));
    objShow->Shown(true);
    objIcon->Shown(!isHero);
    cardHeroEffect->Shown(isHero);
    eff_img_icon->Shown(!hasModel);
    equipTrans->Shown(hasModel);
    rays->scale = glm::vec2(0.2f);
    world.tweens.To(*rays, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
    world.Get<audio::Mixer>().Play("AwardFine");
    if (isHero) {
        cardHeroEffect->SetData(card);
        cardHeroEffect->scale = glm::vec2(0.5f);
        world.tweens.To(*cardHeroEffect, &Widget::scale, glm::vec2(1), 0.3).With(Ease::BackOut);
        TipPort::ViewUnblock(*this); // a press skips the presentation
    } else {
        eff_txt_icon->text = Func::ColorQuality(card->name, quality);
        AssetBundleTrack::GetSetImageSprite(eff_img_icon, card->urlPicBundle, card->urlPic);
        if (hasModel)
            ShowModel(equipTrans, fmt::format("dressui/{}", equip->urlswf), std::to_string(equip->urlswf));
        objIcon->scale = glm::vec2(0.3f);
        world.tweens.To(*objIcon, &Widget::scale, glm::vec2(1), 0.5).With(Ease::BackOut);
    }
    sparks->Burst(quality > special ? 60 : 30);
    isSkipped_ = false;
    const double until = world.clock.Now() + (isHero ? 4 : hasModel ? 5.5 : 2.25);
    co_await Until([this, until] { return isSkipped_ || world.clock.Now() >= until; });
    TipPort::ViewBlock(*this);
    objShow->Shown(false);
}

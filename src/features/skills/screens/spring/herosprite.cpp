#include "features/skills/screens/spring/herosprite.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/heroes/spiritport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "features/skills/screens/spring/slideuplv.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/values/convert.h"
#include "platform/values/format.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

#include <fmt/format.h>

DESCRIBE(HeroSprite, txtNext, txtAll, txtReikiL, txtGoldL, txtReikiR, txtGoldR, txtNameLv, txtEXP, txtGift, next, all, gift, air, water,
    slide, heroes, EffLvUpRES, EffClickRES, buttons, delay, onClickSprite)

using M::Language;

namespace {

/// The attributes in the order of the screen's rows.
constexpr std::array shownFields { &Property::hp, &Property::pAtk, &Property::pDef, &Property::mAtk };

/// The button beside the amount of spirit in the title bar explains how the player gets more.
const bool isExplained = MainTop::OnAdd(MainTop::REIKI, [] { TipPort::ViewDialog(Language::DebugGet("skills/springwater")); });

/// Shows a row for each attribute that isn't 0. Returns whether there is any.
bool ShowAttributes(const std::vector<Ref<Label>>& labels, const Property& property, const char* sign)
{
    bool hasAny = false;
    for (size_t i = 0; i < shownFields.size(); ++i) {
        const float value = property.*shownFields[i];
        labels.at(i)->Parent()->Shown(value > 0);
        labels.at(i)->text = sign + values::Shown(value);
        hasAny |= value > 0;
    }
    return hasAny;
}

}

void HeroSprite::OnCreate()
{
    UIViewController::OnCreate();
    gift->onPointerClick = [self = Ref<HeroSprite>(*this)](auto) {
        if (const auto found = self->NextHero())
            MainController::OpenUI("HeroSpriteTip", { .data = found->basePet });
    };
}

void HeroSprite::OnBeforeShow()
{
    toldLv_ = DataPort::user->data->godOriginLv;
    updataUI();
    isAwake = false;
}

/// Shows the heroes whom the spring brings. Those whom the player doesn't have yet come first.
void HeroSprite::ShowHeroes()
{
    auto rows = DataPort::reiki->ListBaseVO();
    std::erase_if(rows, [](const auto& row) { return !row->basePet; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return std::pair(row->userPet && row->userPet->lv > 0, row->baseReiki->lv); });
    heroes->Rows(rows);
}

/// Shows the spring's level. If it has grown, the water rises to it in an animation.
void HeroSprite::updataUI()
{
    const auto& user = *DataPort::user->data;
    ShowHeroes();
    nextBD = DataPort::reiki->GetReikiBuyLv(user.godOriginLv + 1);
    ShowTexts();
    const float fill = nextBD ? std::clamp(float(user.godOriginExp) / float(nextBD->exp), 0.f, 1.f) : 1;
    if (isAwake || (user.godOriginExp == oldExp && user.godOriginLv == oldLv)) {
        Level(fill);
    } else {
        const auto before = DataPort::reiki->GetReikiBuyLv(oldLv + 1);
        oldFnum = before ? float(oldExp) / float(before->exp) : 0;
        isTween = true;
        slide->setData(
            WayOfWater(oldLv, oldExp, user.godOriginLv, user.godOriginExp), oldFnum, 1.2f, fill, [this](float now) { upDataWater(now); },
            [this] {
                isTween = false;
                // At the highest level the water stays at the top, so upDataWater doesn't notice the new level.
                if (isSprite && toldLv_ != DataPort::user->data->godOriginLv)
                    Celebrate();
            });
    }
    oldExp = user.godOriginExp;
    oldLv = user.godOriginLv;
}

void HeroSprite::ShowTexts()
{
    const auto& user = *DataPort::user->data;
    txtNameLv->text = Language::DebugGet("灵泉 等级：") + std::to_string(user.godOriginLv); // English: "Spirit spring: level "
    txtEXP->text = nextBD ? fmt::format("{}/{}", user.godOriginExp, nextBD->exp) : Language::DebugGet("满级"); // English: "Highest level"
    ShowGift();
    mathNextPro();
    mathAllPro();
    ShowCosts();
}

/// Returns the hero whom the next level brings, or null.
Ptr<HeroSpriteVO_Base> HeroSprite::NextHero() const
{
    return First(DataPort::reiki->ListBaseVO(), [this](const HeroSpriteVO_Base& each) { return each.baseReiki == nextBD; });
}

/// Shows what the next level brings: a hero, or cards of that hero if the player has the hero already.
void HeroSprite::ShowGift()
{
    const auto found = NextHero();
    const Ptr<Base_pet> hero = found ? found->basePet : nullptr;
    next->Shown(bool(nextBD));
    gift->Parent()->Shown(bool(hero));
    txtGift->Shown(bool(hero));
    if (!hero)
        return;
    const bool isHere = found->userPet && found->userPet->lv > 0;
    gift->Data(New<CommonCellData>(isHere ? fmt::format("pf_{}:{}", hero->id, hero->need) : fmt::format("p_{}:1", hero->id)));
    txtGift->text = isHere ? Language::DebugGet("skills/springcards", { int64_t(hero->need), hero->name })
                           : Language::DebugGet("skills/springjoins", { hero->name });
}

/// Shows the attributes that the next level adds.
void HeroSprite::mathNextPro() { ShowAttributes(txtNext, nextBD && nextBD->GetProperty() ? *nextBD->GetProperty() : Property(), "+"); }

/// Shows the attributes that all levels so far have given.
void HeroSprite::mathAllPro() { all->Shown(ShowAttributes(txtAll, SpringProperty(DataPort::user->data->godOriginLv), "")); }

void HeroSprite::ShowCosts()
{
    const auto& user = *DataPort::user->data;
    ten_ = CostOfPouring(user.godOriginLv, user.godOriginExp, 10);
    const auto show = [](const Ref<Label>& label, int64_t amount) { label->text = amount > 0 ? Func::NumAddUint(double(amount)) : "0"; };
    show(txtReikiL, nextBD ? nextBD->CostReiki() : 0);
    show(txtGoldL, nextBD ? nextBD->CostGold() : 0);
    show(txtReikiR, ten_.reiki);
    show(txtGoldR, ten_.gold);
    for (const auto& label : { txtReikiL, txtReikiR })
        label->Parent()->Shown(bool(nextBD)); // At the highest level, nothing can be poured any more.
    for (const auto& button : buttons)
        button->grey = !nextBD;
}

// ---- The water ----

/// Fills the basin with water up to a height from 0 to 1.
void HeroSprite::Level(float fill)
{
    constexpr float least = .001f;
    air->h.share = std::max(least, 1 - fill);
    water->h.share = std::max(least, fill);
    water->Shown(fill > 0);
    oldFnum = fill;
}

/// Shows the water at the height `fill`, from 0 to 1. If it falls from the upper half to the lower one, a level has been reached.
void HeroSprite::upDataWater(float fill)
{
    const bool isOver = oldFnum > .5f && fill < .5f;
    Level(fill);
    if (isOver)
        Celebrate();
}

/// Shows the effects for a new level. The function `delay` then shows what the level has brought.
void HeroSprite::Celebrate()
{
    isSprite = false;
    EffLvUpRES->Burst(70);
    world.Get<audio::Mixer>().Play("StarUp");
    CancelLater("delay");
    Later(.6, "delay");
}

/// Shows a message with the new level and what it has brought. The water may reach the top several times in one animation, but each level
/// is shown only once.
void HeroSprite::delay()
{
    isSprite = true;
    const int32_t lv = DataPort::user->data->godOriginLv;
    if (std::exchange(toldLv_, lv) != lv)
        MainController::OpenUI("HeroTipSys", { .data = Language::DebugGet("skills/springrisen", { int64_t(lv) }) });
    if (const auto hero = std::exchange(bp, nullptr)) // the new hero appears right after the message
        MainController::Reopen(
            UIViewName::CARDCOLLECTIONEFF, { .data = New<CardCollectionEffVo>(CardCollectionEffVo { hero, /*index=*/0, /*intoType=*/1 }) });
    if (const std::string cards = std::exchange(cards_, ""); !cards.empty())
        TipPort::ViewAwardList(cards);
}

/// If the player closes the screen while the water is still rising, shows what it has brought as short messages.
void HeroSprite::OnAfterHide()
{
    CancelLater("delay");
    isSprite = true;
    if (const auto hero = std::exchange(bp, nullptr))
        cards_ = fmt::format("p_{}:1", hero->id);
    if (const std::string gains = std::exchange(cards_, ""); !gains.empty())
        TipPort::ViewAwardList(gains);
}

// ---- Pouring ----

/// Pours water into the spring, once or ten times. A higher level can summon new heroes.
void HeroSprite::onClickSprite(int32_t num)
{
    if (isTween || !isSprite)
        return;
    if (!nextBD)
        return TipPort::ViewSys(Language::DebugGet("已满级")); // English: "This is the highest level."
    const auto& user = *DataPort::user->data;
    const SpringCost cost = num == 1 ? SpringCost { nextBD->CostReiki(), nextBD->CostGold() } : ten_;
    if (user.reiki < cost.reiki)
        return TipPort::ViewSys(Language::DebugGet("灵气不足")); // English: "Not enough spirit."
    if (user.gold < cost.gold)
        return TipPort::ViewSys(Language::DebugGet("铜币不足")); // English: "Not enough gold."
    const auto& button = buttons.at(num == 1 ? 0 : 1);
    button->scale = glm::vec2(.92f);
    world.tweens.To(*button, &Widget::scale, glm::vec2(1), .4).With(Ease::BackOut);
    std::vector<int32_t> summoned;
    for (const auto& hero : DataPort::pet->GetAllUserPetCalled(/*withRole=*/true))
        summoned.push_back(hero->pid);
    Request("Reiki.upReiki", { { "type", num } }).Finishes().Send(*this, [num, summoned](HeroSprite& screen, const json::object& reply) {
        screen.Poured(num, summoned, reply);
    });
}

/// Handles the server's reply. Stores the new hero, or the cards, to show them when the water has risen.
void HeroSprite::Poured(int32_t num, const std::vector<int32_t>& summoned, const json::object& reply)
{
    for (const auto& hero : DataPort::pet->GetAllUserPetCalled(/*withRole=*/true))
        if (std::ranges::count(summoned, hero->pid) == 0)
            bp = hero->BasePet();
    if (const json::value* awards = reply.if_contains("addWards"); awards && !bp)
        cards_ = values::Text(*awards);
    if (!Alive() || !object->ActiveInScene())
        return OnAfterHide();
    EffClickRES->Burst(num == 1 ? 24 : 60);
    world.Get<audio::Mixer>().Play(num == 1 ? "SkillPut" : "SkillUp");
    updataUI();
}

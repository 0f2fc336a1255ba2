#include "features/shop/screens/draws/cardcollection.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/settings.h"
#include "data/skills/records.h"
#include "data/texts/language.h"
#include "game/attention.h"
#include "game/uiviewname.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/list.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/levelup.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(HeroSkillRow, icon, txtName, txtInfo)
DESCRIBE(CardCollectionEff_info, quality, txtHeroName, txtHeroCareer, txtInfo, txt_number, txt_add_number, obj_collect, obj_collect1,
    skillGroup, img_slider)
DESCRIBE(CardCollectionEff, heroModel, CardCollection, obj_L2, txt_number, txtGoOn, btnShader, light, coll, coll_cell, card, burst, ring,
    sparks, UpdateNumber, CallHeroEvent, onClickClose)

namespace {

constexpr double flight = 0.32; // seconds that a card flies
constexpr int32_t mostFlying = 14; // the largest number of cards that are animated; the others are only counted

/// Returns how many cards a hero needs for its next star, or 0 after the last one.
int32_t CardsForGrowth(const User_pet& hero)
{
    const auto row = hero.BGrow();
    const auto base = hero.BasePet();
    if (!row || !base || base->quality < 1 || base->quality > std::ssize(row->Material()))
        return 0;
    const std::vector<std::string> things = values::Split(row->Material()[base->quality - 1]);
    for (const std::string& thing : things)
        if (thing.starts_with("pf"))
            return values::ParseInt(thing.substr(thing.find(':') + 1));
    return 0;
}

}

void HeroSkillRow::Show(const Any& given)
{
    const auto row = given.Record<User_skill>()->BSkill();
    AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", row->urlPic);
    txtName->text = row->name;
    txtInfo->text = given.Record<User_skill>()->Info();
}

// ---- The information about the hero ----

void CardCollectionEff_info::SetData(const Base_pet& hero, bool isNew)
{
    txtHeroName->text = hero.name;
    txtHeroCareer->text = M::Language::DebugGet(fmt::format("heroes/career{}", hero.career));
    quality->Quality(hero.quality);
    obj_collect->Shown(!isNew);
    obj_collect1->Shown(isNew);
    if (isNew) {
        txtInfo->text = hero.info;
        return ShowSkills(hero);
    }
    // If the hero's record hasn't been received yet, the bar is full.
    const auto record = DataPort::pet->GetUserPetPID(hero.id);
    const int32_t cards = record ? record->card : 0, need = record ? CardsForGrowth(*record) : 0;
    txt_number->text = need > 0 ? fmt::format("{}/{}", cards, need) : std::to_string(cards);
    txt_add_number->text = fmt::format("{} +{}", M::Language::DebugGet(6021), hero.need); // "Cards"
    after_ = need > 0 ? std::min(1.f, float(cards) / float(need)) : 1;
    before_ = need > cards ? std::max(0.f, float(cards - hero.need) / float(need)) : after_;
    img_slider->value = before_;
}

void CardCollectionEff_info::CollectShow()
{
    constexpr float fullBar = 7.5f; // seconds in which the bar would run from 0 to full
    if (!obj_collect->Shown())
        return;
    if (after_ > before_)
        world.tweens.To(*img_slider, &Bar::value, after_, (after_ - before_) * fullBar).With(Ease::Linear);
    txt_add_number->alpha = 1;
    txt_add_number->shift = glm::vec2(0);
    world.tweens.To(*txt_add_number, &Widget::shift, glm::vec2(0, -90), 2).With(Ease::Linear);
    world.tweens.To(*txt_add_number, &Widget::alpha, 0.f, 2).With(Ease::Linear);
}

/// Shows the first two skills that the hero fights with.
void CardCollectionEff_info::ShowSkills(const Base_pet& hero)
{
    std::vector<Ptr<User_skill>> skills;
    for (const auto& skill : hero.GetListSkills(hero.career)) {
        if (skills.size() < 2)
            skills.push_back(New<User_skill>(/*lv=*/1, hero.id, skill->id, /*equip=*/0));
    }
    skillGroup->Rows(skills);
    skillGroup->Shown(!skills.empty());
}

// ---- The cards ----

/// Presents a new hero with the animation of its cards. A hero that the player already had appears immediately.
void CardCollectionEff::UpdateUI()
{
    attention_ = world.Get<Attention>().Take(*this);
    TipPowerUpV2::wait();
    isClickClose = isCalled_ = false;
    iNumber = flying_ = 0;
    card->SetData(*data->base_Pet, data->index == 0); // 0 stands for a new hero
    obj_L2->Shown(false);
    btnShader->Shown(false);
    CardCollection->Shown(data->index == 0);
    data->index == 0 ? OpenCards() : CallHeroEvent();
}

/// Starts the animation in which the hero's cards are counted.
void CardCollectionEff::OpenCards()
{
    const auto face = New<CommonCellData>(data->base_Pet);
    face->hideNum = true;
    coll_cell->Data(face);
    coll_cell->onPointerClick = [](Ref<CommonCell>) { }; // a tap doesn't open the tip
    coll->scale = glm::vec2(1);
    txt_number->text = fmt::format("0/{}", data->base_Pet->need);
    Later(0.35, "UpdateNumber");
}

// Except for the first, each card starts another one in flight and one when it lands, so the counting becomes faster and faster.
void CardCollectionEff::UpdateNumber()
{
    if (isCalled_)
        return;
    if (iNumber >= data->base_Pet->need) {
        isCalled_ = true;
        sparks->Burst(30);
        return Later(0.35, "CallHeroEvent");
    }
    const bool isFirst = iNumber++ == 0;
    txt_number->text = fmt::format("{}/{}", iNumber, data->base_Pet->need);
    if (coll->scale.x < 1.3f)
        coll->scale *= 1.015f;
    world.Get<audio::Mixer>().Play("CardCounted", { .bus = "UI" });
    if (flying_ >= mostFlying)
        return Later(flight, "UpdateNumber");
    ++flying_;
    const auto flown = CommonCell::Create(*CardCollection, coll_cell->Data());
    flown->touch = Touchable::Through;
    flown->at = coll->at;
    flown->w = flown->h = 84;
    const float side = iNumber % 2 == 0 ? 1.f : -1.f;
    flown->shift = glm::vec2(side * (280 + 40 * float(iNumber % 5)), 330);
    flown->scale = glm::vec2(isFirst ? 1 : 0.67f);
    const double seconds = isFirst ? 2 * flight : flight;
    world.tweens.To(*flown, &Widget::shift, glm::vec2(0), seconds).With(Ease::QuadIn).Then(*this, [this, flown, isFirst] {
        Land(flown, isFirst);
    });
    if (!isFirst)
        Later(flight * 0.6, "UpdateNumber");
}

/// Removes a card that has reached the end of its flight, and then updates the counter.
void CardCollectionEff::Land(Ref<CommonCell> flown, bool isFirst)
{
    --flying_;
    if (flown)
        flown->object->Destroy();
    sparks->Burst(isFirst ? 16 : 3);
    if (isFirst)
        Later(0.5, "UpdateNumber");
    else
        UpdateNumber();
}

// ---- The hero ----

/// Ends the animation of the cards, and lets the hero appear.
void CardCollectionEff::CallHeroEvent()
{
    CancelLater();
    isCalled_ = true;
    CardCollection->Shown(false);
    obj_L2->Shown(true);
    heroModel->ShowHero(data->base_Pet->id);
    txtGoOn->alpha = card->alpha = 0;
    heroModel->scale = glm::vec2(.2f);
    light->scale = glm::vec2(0);
    if (data->index == 0) // this sound is only played for new heroes
        world.Get<audio::Mixer>().Play("HeroCalled", { .bus = "UI" });
    world.tweens.To(*light, &Widget::scale, glm::vec2(1), .5).With(Ease::BackOut);
    world.tweens.To(*heroModel, &Widget::scale, glm::vec2(1), .5).Delay(.15).With(Ease::BackOut).Then(*this, &CardCollectionEff::Arrive);
}

/// Called when the hero has appeared: it cheers, and the texts become visible. From now on a tap closes the screen.
void CardCollectionEff::Arrive()
{
    heroModel->Play("cheer");
    if (heroModel->person)
        heroModel->person->PlayPetWinSound();
    burst->Burst(60);
    ring->Burst(3);
    world.Get<audio::Mixer>().Play("StarUp");
    world.tweens.To(*card, &Widget::alpha, 1.f, .3);
    world.tweens.To(*txtGoOn, &Widget::alpha, 1.f, .3).Delay(.5);
    card->CollectShow();
    btnShader->Shown(DataPort::BaseInit->cardShareBtn == 1);
    isClickClose = true;
    if (data->seconds > 0)
        Later(data->seconds, "onClickClose");
}

/// Closes the screen. While the cards are still flying, a tap skips that animation instead.
void CardCollectionEff::onClickClose()
{
    if (!isCalled_)
        return CallHeroEvent();
    if (!isClickClose)
        return;
    CancelLater();
    attention_.Release();
    MainController::CloseUI(UIViewName::CARDCOLLECTIONEFF);
    if (!Tip_TeamLvUp::isOpenIng()) // otherwise the window about the new level continues with the tip when it closes
        TipPowerUpV2::goOnPlay();
}

void CardCollectionEff::OnAfterHide() { attention_.Release(); }

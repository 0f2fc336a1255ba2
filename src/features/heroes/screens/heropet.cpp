#include "features/heroes/screens/heropet.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/fights/property.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/heroes/screens/panel/heropanel.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/common/heroes/herocardlist.h"
#include "ui/common/heroes/heropetcard.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/mainscreen/maintop.h"

#include <fmt/format.h>

DESCRIBE(HeroPetController, cards, sliderFight, fightLv, fightLvProgress, fightTipTop, fightTipPro, fightTipObj, animatorImage,
    updateFightPower, UpdateUI, OnClickOpen, OnClickUpdateFight, PointerDownTip, PointerUpTip, Rise)

using M::Language;

void HeroPetController::OnCreate()
{
    UIViewController::OnCreate();
    cards->onClickCard = [self = Ref<HeroPetController>(*this)](const Ref<HeroPetCard>& card) { self->OnClickCard(card); };
    DataPort::pet->onValueChanged.Add(*this, &HeroPetController::OnHeroesChanged);
    DataPort::pet->onPetNewChanged.Add(*this, &HeroPetController::OnHeroesChanged);
    if (const auto bar = MainTop::instances()) {
        bar->SetDefaltSort();
        bar->EvtSortClickAll.Add(*this, &HeroPetController::OnClickSortType);
    }
}

/// Shows the list of heroes. If the argument names a hero, the panel of that hero opens at once.
void HeroPetController::OnBeforeShow()
{
    const auto given = GetPinelineData().Record<HeroPetData>();
    const HeroPetData asked = given ? *given : HeroPetData();
    isDespairFormat = asked.isDespairFormat;
    cards->movable = !TeachStepManage::IsTeach();
    cards->Offset(0);
    UpdateUI();
    Teach::StepNext("OpenHeroPetList");
    WeakTip::onClickBtnNext(object, "HeroPetAwake"); // an event that tutorials may wait for
    if (isDespairFormat)
        TipPort::ViewSys(Language::DebugGet("heroes/choosesoldier"));
    if (asked.userPet)
        ShowHero(asked);
}

/// Opens the panel of a hero with the tab that the caller wants.
void HeroPetController::ShowHero(const HeroPetData& asked)
{
    const auto toTab = [tab = asked.selectTab - 1](const Ref<GameObject>&) {
        if (const auto panel = HeroPanel::Instance())
            panel->ShowTab(tab);
    };
    // Reopen, because OpenUI refuses a second screen so soon after this one
    MainController::Reopen(UIViewName::HERO_PANEL, { .data = asked.userPet, .callBack = toTab });
}

/// Updates the screen in the next frame, once for all heroes that a reply has changed.
void HeroPetController::OnHeroesChanged()
{
    CancelLater("UpdateUI");
    Later(0, "UpdateUI");
}

// ---- The list ----

/// Returns the cards that pass the player's filters.
PetPort::Cards HeroPetController::Chosen() const
{
    auto all = DataPort::pet->GetPetSort(0, 0, isLvUp, FormationType::NORMAL); // all careers and types
    std::erase_if(all, [this](const auto& card) {
        // the filter counts qualities from 0
        return (heroType > 0 && card->basePet->heroType != heroType) || (heroQuality >= 0 && card->basePet->quality != heroQuality + 1);
    });
    return all;
}

/// Lists the player's heroes, and below them those that he doesn't have yet.
void HeroPetController::UpdateUI()
{
    HeroCardList::Group with, others { Language::DebugGet("heroes/others"), {} };
    if (const auto role = DataPort::pet->GetRoleMain()) {
        const auto card = New<HeroPetCardSort>();
        card->userPet = role;
        card->basePet = role->BasePet();
        card->sortBaseId = 1;
        with.cards.push_back(card);
    }
    for (const auto& card : Chosen())
        (card->userPet && card->userPet->lv > 0 ? with : others).cards.push_back(card);
    cards->Groups({ with, others });
    UpdateFight();
}

void HeroPetController::OnClickSortType(int32_t type, int32_t quality, bool lowestFirst)
{
    if (std::tuple(type, quality, lowestFirst) == std::tuple(heroType, heroQuality, isLvUp))
        return;
    heroType = type;
    heroQuality = quality;
    isLvUp = lowestFirst;
    UpdateUI();
}

/// Summons the hero if that is possible now; otherwise opens its page, which is a preview if the player doesn't have the hero.
void HeroPetController::OnClickCard(const Ref<HeroPetCard>& card)
{
    const int32_t pid = card->basePet->id;
    if (isDespairFormat && card->IsSummoned())
        return AskForSoldier(card->userPet);
    if (card->CanBeCalled()) {
        HeroPetCard::Summon(card->basePet);
    } else if (card->IsSummoned()) {
        MainController::OpenUI(UIViewName::HERO_PANEL, { .data = card->userPet });
    } else {
        const auto preview = New<User_pet>();
        preview->SetEmptyData(pid);
        preview->grow = card->basePet->grow; // the growth step with which the hero joins
        MainController::OpenUI(UIViewName::HERO_PANEL, { .data = preview });
    }
    Teach::StepNext(fmt::format("ClickPetCard{}", pid));
}

void HeroPetController::OnClickOpen(const std::string& view) { MainController::OpenUI(view, { .isShowLoading = true }); }

// ---- Mercenaries ----

/// Asks the player whether to send this hero out as a mercenary.
void HeroPetController::AskForSoldier(const Ptr<User_pet>& hero)
{
    soldier_ = hero;
    TipPort::ViewAnswer(Language::DebugGet("heroes/sendout", { hero->BasePet()->name }), [self = Ref<HeroPetController>(*this)] {
        if (self)
            self->setSoldier();
    });
}

/// Sends the chosen hero out as a mercenary of the guild.
void HeroPetController::setSoldier()
{
    Request("GuildMercenary.Departure", { { "pid", soldier_->pid }, { "fight", soldier_->FightPower() } })
        .Send(*this, &HeroPetController::OnClickUI);
}

/// Called when the hero has left as a mercenary: closes the screen.
void HeroPetController::OnClickUI()
{
    isDespairFormat = false;
    OnBackKey();
}

// ---- The fight level ----

void HeroPetController::UpdateFight()
{
    curAllFight = DataPort::pet->GetAllHeroPetFight();
    UpdateFightView();
    for (const char* news : { "hero/addFightPower", "hero" }) // the child node first, because its parent depends on it
        DataPort::redMessage->UpdateMessageByName(news);
}

/// Shows the player's renown, a level that rises with the power of his heroes, and the attributes that it gives them.
void HeroPetController::UpdateFightView()
{
    const int32_t lv = DataPort::user->data->fightlv;
    basePowerAward = DBH().SelectFirstDB<Base_power_award>("base_power_award", fmt::format("lv = {}", lv));
    basePowerAwardNext = DBH().SelectFirstDB<Base_power_award>("base_power_award", fmt::format("lv = {}", lv + 1));
    const bool canRise = basePowerAwardNext && curAllFight >= basePowerAwardNext->fight;
    fightLv->text = Language::DebugGet(1047, { int64_t(lv) }); // "Renown {0}"
    fightLvProgress->text = Language::DebugGet(1046) + std::to_string(curAllFight) // "Growth: "
        + (basePowerAwardNext ? fmt::format("/{}", basePowerAwardNext->fight) : "");
    sliderFight->value = basePowerAwardNext ? std::min(float(curAllFight) / float(basePowerAwardNext->fight), 1.f) : 1;
    if (basePowerAward) {
        Property gains;
        gains.InitValueFromJson(basePowerAward->award);
        fightTipTop->text = Language::DebugGet(1048, { int64_t(lv) }); // "Renown {0}: hero bonuses in stages, the arena and the tower"
        fightTipPro->text = values::Join(gains.ToStringArray(" +"), "\n");
    }
    updateFightPower->Shown(canRise);
    animatorImage->Shown(canRise);
}

void HeroPetController::PointerDownTip() { fightTipObj->Shown(bool(basePowerAward)); }

/// Raises the fight level, as far as the heroes' power allows.
void HeroPetController::OnClickUpdateFight()
{
    curFightlv = DataPort::user->data->fightlv;
    Request("Fight.UpdateHeroFight", { { "fight", std::to_string(curAllFight) } }).Send(*this, [](HeroPetController& screen) {
        screen.playNum = DataPort::user->data->fightlv - screen.curFightlv;
        screen.updateFightPower->Shown(false);
        screen.animatorImage->Shown(false);
        screen.sliderFight->value = 0;
        screen.Rise();
        DataPort::pet->UpdateFightlv();
    });
}

/// Animates the bar: it fills up once for each new level, and finally stops at the progress to the next level.
void HeroPetController::Rise()
{
    if (playNum <= 0)
        return UpdateUI(); // updates the cards too, since the higher fight level makes the heroes stronger
    const int32_t next = --playNum == 0 ? DataPort::user->data->fightlv + 1 : 0;
    const auto row = next > 0 ? Rows<Base_power_award>().First([next](const auto& each) { return each.lv == next; }) : nullptr;
    const float end = row ? std::min(float(curAllFight) / float(row->fight), 1.f) : 1;
    sliderFight->value = 0;
    world.tweens.To(*sliderFight, &Bar::value, end, .35 * end).Then(*this, [this] {
        fightLv->text = Language::DebugGet(1047, { int64_t(++curFightlv) }); // "Renown {0}"
        fightLv->scale = glm::vec2(1.5f);
        world.tweens.To(*fightLv, &Widget::scale, glm::vec2(1), .4).With(Ease::BackOut);
        world.Get<audio::Mixer>().Play("HeroExpUp");
        Rise();
    });
}

#include "features/heroes/screens/panel/risingstar.h"

#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/skillcell.h"
#include "data/texts/language.h"
#include "features/heroes/screens/panel/risetexts.h"
#include "game/attention.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/world.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/levelup.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/starimage.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(HeroPanel_RisingStar, stars, txtRank, txtNext, wayOn, txtCard, txtGold, txtExp, txtInfo, cardBar, btn_up_cost, floating, btnUp,
    values, img_military, OnClickRisingStar, OnClickGetRoad)
DESCRIBE(HeroPanel_RisingStarUp, heroModel, txtName, txtRank, txtGoOn, stars, light, img_max, burst, DelayTime, OnClickCloseUI)

using M::Language;

namespace {

constexpr const char *celebration = "HeroRisingStarUp", *newSkill = "HeroUpFosterSucceed";

/// Returns the row of a hero's next star, or null after the last one.
Ptr<Base_grow> Next(const User_pet& hero)
{
    return DataPort::pet->ListBaseGrow.First([&](const Base_grow& row) { return row.grow == hero.grow + 1; });
}

}

void HeroPanel_RisingStar::OnCreate() { UIView::HideEvent().Add(*this, &HeroPanel_RisingStar::OnViewHidden); }

/// Shows the hero's stars, the price of the next one, and how it changes the attributes.
void HeroPanel_RisingStar::UpdateUI()
{
    const auto now = data->BGrow();
    const auto next = Next(*data);
    const PetPort::RiseCost cost = PetPort::CostOfRise(*data);
    stars->Grow(data->grow);
    txtRank->text = now->rank;
    txtNext->text = next ? next->rank : "";
    wayOn->Shown(bool(next));
    for (size_t i = 0; i < img_military.size(); ++i)
        img_military[i]->alpha = int32_t(i) < now->star_type ? 1 : .25f;
    const auto own = DataPort::pet->GetUserPetPID(data->pid); // the player may have cards of a hero that isn't summoned yet
    const int32_t cards = own ? own->card : data->card;
    cardBar->value = cost.cards > 0 ? std::min(1.f, float(cards) / float(cost.cards)) : 1;
    txtCard->text = fmt::format("{}/{}", cards, cost.cards);
    txtGold->text = std::to_string(cost.gold);
    txtExp->text = Language::DebugGet(1038, { fmt::format("<color=#FFA842>{}</color>", cost.exp) }); // "You gain {0} experience"
    txtExp->Shown(next && !data->IsRole());
    txtInfo->text = Language::DebugGet(next ? 1040 : 1039); // "Each star raises all of the hero's stats.", "Every star shines."
    btn_up_cost->Shown(bool(next));
    btnUp->grey = !next || data->lv == 0;
    if (!next)
        return values->Show(data->Property());
    const auto risen = data->Copy();
    risen->grow = next->grow;
    const Property after = risen->Property();
    values->Show(data->Property(), &after);
}

/// Gives the hero another star, or tells what prevents it.
void HeroPanel_RisingStar::OnClickRisingStar()
{
    const PetPort::RiseCost cost = PetPort::CostOfRise(*data);
    const std::string hindrance = data->lv == 0    ? Language::DebugGet(1010) // "Summon this hero first."
        : data->lv < cost.lv                       ? Language::DebugGet(1041, { int64_t(cost.lv) }) // "The hero must be level {0} for…"
        : !Next(*data)                             ? Language::DebugGet(1042) // "Every star shines already."
        : data->grow >= data->BasePet()->sharetype ? Language::DebugGet(13067) // "This hero can't grow any further."
        : data->card < cost.cards                  ? Language::DebugGet(1043) // "Not enough cards of this hero."
        : DataPort::user->data->gold < cost.gold   ? Language::DebugGet(62) // "Not enough gold."
                                                   : "";
    if (!hindrance.empty())
        return TipPort::ViewSys(hindrance);
    Request("Pet.Upgrow", { { "pid", data->pid } }).Send(*this, [before = data->Property()](HeroPanel_RisingStar& page) {
        page.Data(DataPort::pet->GetUserPetPID(page.data->pid));
        page.SetProperty(before, page.data->Property());
        page.OnRisen();
    });
}

/// Opens windows about the new star, if it is the first one of its kind or has unlocked a skill.
void HeroPanel_RisingStar::OnRisen()
{
    news_.clear();
    if (const auto now = data->BGrow(); now->star == 1 && now->grow != 1) { // the first star of a new kind
        TipPowerUpV2::wait(); // delays the notice about the new power until the window with the star closes
        news_.push_back(celebration);
    }
    if (OpenedByGrowth(*data))
        news_.push_back(newSkill);
    if (news_.empty())
        world.Get<audio::Mixer>().Play("StarUp");
    ShowNews();
}

/// Opens the next window about the new star. After the last one, an effect with the new experience flies to the account's bar.
void HeroPanel_RisingStar::ShowNews()
{
    if (!news_.empty()) {
        MainController::OpenUI(news_.front(), { .data = data });
        return;
    }
    if (const auto panel = HeroPanel::Instance())
        panel->FlyToAccount(*btnUp, [] { Tip_TeamLvUp::CheckOldLvUp({}, /*isShowEff=*/true); });
}

/// Called when a window closes. If it was about the new star, the next one opens.
void HeroPanel_RisingStar::OnViewHidden(const std::string& name)
{
    if (news_.empty() || name != news_.front())
        return;
    news_.erase(news_.begin());
    ShowNews();
}

/// Shows the gained attributes as rising lines of text.
void HeroPanel_RisingStar::SetProperty(const Property& before, const Property& after)
{
    Property gained = after - before;
    gained.hitRecover = 0; // this attribute doesn't grow: fights read it from the hero's row
    RiseTexts(*floating, gained.ToStringArray(" +"));
}

void HeroPanel_RisingStar::OnClickGetRoad() { TipPort::ViewData(fmt::format("pf_{}:1", data->pid)); } // the ways to get cards of the hero

// ---- The window for a new kind of star ----

/// Shows the hero with the first star of the new kind. The window can't be closed before its animation is over.
void HeroPanel_RisingStarUp::UpdateUI()
{
    attention_ = world.Get<Attention>().Take(*this);
    const auto now = data->BGrow();
    heroModel->Data(data);
    heroModel->Play("cheer");
    const std::string& name = data->BasePet()->name;
    txtName->text = Func::ColorQuality(data->upgrade > 0 ? fmt::format("{} +{}", name, data->upgrade) : name, now->star_type);
    txtRank->text = now->rank;
    stars->Grow(data->grow);
    img_max->Shown(!Next(*data));
    isClickClose = false;
    txtGoOn->alpha = 0;
    light->scale = glm::vec2(0);
    world.tweens.To(*light, &Widget::scale, glm::vec2(1), .6).With(Ease::BackOut);
    world.Get<audio::Mixer>().Play("StarUp");
    Later(1, "DelayTime"); // from then on, the player can close the window
    if (const auto panel = HeroPanel::Instance())
        panel->IsShowHideMode(/*isShown=*/false); // hides the figure in the panel, because this window shows the same hero
}

void HeroPanel_RisingStarUp::OnAfterHide()
{
    if (const auto panel = HeroPanel::Instance())
        panel->IsShowHideMode(/*isShown=*/true);
}

/// Called after a second: from now on the player can close the window.
void HeroPanel_RisingStarUp::DelayTime()
{
    burst->Burst(80);
    isClickClose = true;
    world.tweens.To(*txtGoOn, &Widget::alpha, 1.f, .3);
}

void HeroPanel_RisingStarUp::OnClickCloseUI()
{
    if (!isClickClose)
        return;
    attention_.Release();
    MainController::CloseUI("HeroRisingStarUp");
    TipPowerUpV2::goOnPlay();
}

#include "battle/hud/results/resultitems.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/dungeons/rows.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(M::Battle::FEStar, playDelay, stars)
DESCRIBE(M::Battle::FEMission, useCross, rows, checks, cross, texts)
DESCRIBE(M::Battle::FEExpItem, txtMoveHeight, txtMoveTime, txtStayTime, txtAlpTime, expTime, lvEff, headIcon, expBar, expText, lvText)
DESCRIBE(M::Battle::FEExp)
DESCRIBE(M::Battle::FEInfoItem, iconImg, nameText, valueNameText, valueText, tipText, valueBar, effectObj)

namespace M::Battle {

// Stars

void FEStar::SetData(int32_t starNum)
{
    object->Active(true);
    for (const Ref<Widget>& star : stars)
        star->Shown(false);
    Start(Land(starNum));
}

/// Lets the earned stars appear one after the other.
Routine FEStar::Land(int32_t starNum)
{
    for (size_t i = 0; i < stars.size() && int32_t(i) < starNum; ++i) {
        stars[i]->Shown(true);
        stars[i]->scale = glm::vec2(2.6f);
        stars[i]->alpha = 0;
        world.tweens.To(*stars[i], &Widget::alpha, 1, 0.12);
        world.tweens.To(*stars[i], &Widget::scale, glm::vec2(1), 0.22);
        world.Get<audio::Mixer>().Play("StarLand");
        co_await Seconds(playDelay);
    }
}

// Missions

void FEMission::SetData(const std::vector<Ptr<CopyMission_Vo>>& missions, const std::vector<std::string>& status)
{
    for (size_t i = 0; i < rows.size(); ++i) {
        const bool isThere = i < status.size() && i < missions.size(), isPassed = isThere && status[i] == "1";
        rows[i]->Shown(isThere);
        checks[i]->Shown(isPassed);
        cross[i]->Shown(useCross && isThere && !isPassed);
        if (isThere)
            texts[i]->text = missions[i]->info;
    }
}

// Experience

void FEExpItem::Init(const FightRoleVo& role, int32_t exp)
{
    expText->text = exp > 0 ? Language::DebugGet(7047, { exp }) : ""; // "+{0} Exp"
    headIcon->src = "icon/head/" + role.urlPic;
    expText->alpha = 0;
    lvEff->Shown(false);
    lvText->text = std::to_string(role.lv);
    const Ptr<User_pet> hero = DataPort::pet->GetUserPetPID(role.eid);
    // The hero of a side story gets no experience. The player may own the same hero at another level.
    const bool isOwn = hero && !(role.userPet && role.userPet->id != hero->id);
    expBar->Shown(isOwn);
    if (!isOwn) {
        expText->text = "";
        return;
    }
    currentExpMax_ = float(std::max(1, role.expMax));
    currentExp_ = role.lv < GameConfig::PET_LV_MAX ? float(role.exp) : currentExpMax_; // a full bar at the highest level
    nextExpMax_ = float(std::max(1, int32_t(hero->LvExpMax())));
    nextExp_ = hero->lv < GameConfig::PET_LV_MAX ? float(hero->LvExp()) : nextExpMax_;
    nextLv_ = hero->lv;
    updateLv_ = role.lv < hero->lv;
    if (!updateLv_ && currentExp_ == nextExp_) // for example, a hero can't rise above the player's own level
        expText->text = "";
    expBar->value = currentExp_ / currentExpMax_;
}

/// Lets the number with the gained experience rise, stay for a moment, and fade out.
void FEExpItem::MoveText(float seconds)
{
    txtDeltaTime_ += seconds;
    if (txtState_ == TextState::Rising) {
        const float share = std::min(1.f, txtDeltaTime_ / txtMoveTime);
        expText->shift = { 0, -txtMoveHeight * share };
        expText->alpha = share;
        if (share < 1)
            return;
        txtState_ = TextState::Staying;
    } else if (txtState_ == TextState::Staying) {
        if (txtDeltaTime_ < txtStayTime)
            return;
        txtState_ = TextState::Fading;
    } else {
        const float share = txtDeltaTime_ / txtAlpTime;
        expText->alpha = std::max(0.f, 1 - share);
        isTxtEnd_ = share >= 1;
        return;
    }
    txtDeltaTime_ = 0;
}

bool FEExpItem::RiseLevel(float share)
{
    expBar->value = std::min(1.f, (currentExp_ + (currentExpMax_ - currentExp_) * share) / currentExpMax_);
    if (share < 1)
        return false;
    expDeltaTime_ = currentExp_ = 0;
    currentExpMax_ = nextExpMax_;
    lvText->text = std::to_string(nextLv_);
    lvEff->Shown(true);
    updateLv_ = false;
    world.Get<audio::Mixer>().Play("LevelUp");
    return true;
}

void FEExpItem::UpdateUI(float seconds)
{
    expDeltaTime_ += seconds;
    if (!isTxtEnd_)
        MoveText(seconds);
    const float share = std::min(1.f, expDeltaTime_ / expTime);
    if (isExpEnd_ || (updateLv_ && !RiseLevel(share)))
        return;
    expBar->value = std::min(1.f, (currentExp_ + (nextExp_ - currentExp_) * share) / currentExpMax_);
    isExpEnd_ = share >= 1;
    if (isExpEnd_)
        world.Get<audio::Mixer>().Play("ExpFull");
}

void FEExp::SetData(const std::vector<Ptr<FightRoleVo>>& roles, int32_t expRole, int32_t expPet)
{
    for (const Ptr<FightRoleVo>& role : roles) {
        items_.push_back(templates.Make<FEExpItem>("FEExpItem", *this));
        items_.back()->Init(*role, role->mainRole ? expRole : expPet);
    }
    isEnd_ = false;
}

/// Moves the bars until all of them have reached the new experience.
void FEExp::OnFrame()
{
    if (!run_)
        return;
    for (const Ref<FEExpItem>& item : items_)
        item->UpdateUI(world.clock.Delta());
    isEnd_ = std::ranges::all_of(items_, [](const Ref<FEExpItem>& item) { return item->IsEnd(); });
    run_ = !isEnd_;
    if (isEnd_)
        items_.clear(); // their widgets stay visible on the panel
}

// Players and heroes with a value

void FEInfoItem::SetData(
    const std::string& icon, const std::string& name, const std::string& valueName, const std::string& value, const std::string& tip)
{
    iconImg->src = icon.empty() ? "" : "icon/head/" + icon;
    const auto show = [](Label& label, const std::string& text) {
        label.text = text;
        label.Shown(!text.empty());
    };
    show(*nameText, Escaped(name));
    show(*valueNameText, valueName);
    show(*valueText, value);
    show(*tipText, tip);
    valueBar->Shown(false);
}

void FEInfoItem::SetData(const std::string& icon, const std::string& name, float value)
{
    SetData(icon, name, "", "", "");
    const bool isEmpty = !(value > 1e-6f);
    valueBar->Shown(true);
    valueBar->value = isEmpty ? 0 : value;
    iconImg->grey = isEmpty;
    effectObj->Shown(isEmpty);
}

}

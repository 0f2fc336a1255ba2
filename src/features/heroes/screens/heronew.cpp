/*
 * Presents a hero with its picture, texts and up to two skills, and plays an entrance. UpdateUI
 * fills the window and starts the tweens, the last of which calls Arrive for the cheer, sounds and
 * particles. Only then does onClickClose accept a click. UpdateUI takes the Attention and calls
 * TipPowerUpV2::wait(); onClickClose is the counterpart that releases the one and calls goOnPlay()
 * for the other.
 */
#include "features/heroes/screens/heronew.h"

#include "assets/packs/assetbundletrack.h"
#include "data/ports/dataport.h"
#include "data/ports/titlerecevie.h"
#include "data/records/pet.h"
#include "data/records/skill.h"
#include "data/tables/heroes.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "platform/audio/mixer.h"
#include "platform/ui/lights.h"
#include "platform/ui/list.h"
#include "platform/world.h"
#include "ui/common/awards/tippowerup.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/attention.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewname.h"

DESCRIBE(HeroSkillRow, icon, txtName, txtInfo)
DESCRIBE(HeroNewTip, heroModel, txtHeroName, txtHeroCareer, txtInfo, txtGoOn, quality, light, card, skillGroup, burst, ring, Arrive,
    onClickClose)

void HeroSkillRow::Show(const Any& given)
{
    const auto row = given.Record<User_skill>()->BSkill();
    AssetBundleTrack::GetSetImageSprite(icon, "icon/skill", row->urlPic);
    txtName->text = row->name;
    txtInfo->text = given.Record<User_skill>()->Info();
}

void HeroNewTip::UpdateUI()
{
    attention_ = world.Get<Attention>().Take(*this);
    TipPowerUpV2::wait();
    const auto& row = data->base_Pet;
    txtHeroName->text = row->name;
    txtInfo->text = row->info;
    txtHeroCareer->text = M::Language::DebugGet(fmt::format("heroes/career{}", row->career));
    quality->Quality(row->quality);
    heroModel->ShowHero(row->id);
    ShowSkills();
    // Blocks closing until Arrive, also when the window is filled again.
    isClickClose = false;
    txtGoOn->alpha = card->alpha = 0;
    heroModel->scale = glm::vec2(.2f);
    light->scale = glm::vec2(0);
    world.tweens.To(*light, &Widget::scale, glm::vec2(1), .5).With(Ease::BackOut);
    // The model starts .15 later than the light and takes .5, so Arrive comes after .65, when the
    // light has finished too.
    world.tweens.To(*heroModel, &Widget::scale, glm::vec2(1), .5).Delay(.15).With(Ease::BackOut).Then(*this, &HeroNewTip::Arrive);
}

/// The first two that it fights with.
void HeroNewTip::ShowSkills()
{
    const auto& row = *data->base_Pet;
    std::vector<Ptr<User_skill>> skills;
    for (const auto& skill : row.GetListSkills(row.career)) {
        // The records are made only for display, because HeroSkillRow reads its row as a
        // User_skill. Skills after the second are passed over.
        if (skills.size() < 2)
            skills.push_back(New<User_skill>(1, row.id, skill->id, 0));
    }
    skillGroup->Rows(skills);
    skillGroup->Shown(!skills.empty());
}

void HeroNewTip::Arrive()
{
    heroModel->Play("cheer");
    // The model may have no person, and then the win sound is left out.
    if (heroModel->person)
        heroModel->person->PlayPetWinSound();
    burst->Burst(60);
    ring->Burst(3);
    world.Get<audio::Mixer>().Play("StarUp");
    world.tweens.To(*card, &Widget::alpha, 1.f, .3);
    world.tweens.To(*txtGoOn, &Widget::alpha, 1.f, .3).Delay(.5);
    // Set at once, so a click already closes the window while txtGoOn is still fading in, which
    // takes until .8 after this call.
    isClickClose = true;
}

void HeroNewTip::onClickClose()
{
    if (!isClickClose)
        return;
    attention_.Release();
    DataPort::titleRecevie->Open();
    MainController::CloseUI(UIViewName::CARDCOLLECTIONEFF, true);
    TipPowerUpV2::goOnPlay();
}

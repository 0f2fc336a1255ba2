#include "features/heroes/screens/starparts/herostarscene.h"

#include "data/heroes/rows.h"
#include "platform/audio/mixer.h"
#include "platform/world.h"
#include "ui/common/heroes/heromodel.h"

DESCRIBE(HeroStarScene, heroModel, effs, effL4)

void HeroStarScene::Call(const Base_pet& hero, bool isNew)
{
    heroModel->Shown(true);
    heroModel->grey = false;
    heroModel->alpha = 1;
    heroModel->ShowHero(hero.id);
    isCalled_ = true;
    playAnim(Camera::AtHero, !isNew);
    if (!isNew)
        return;
    onPlayEff(4); // the light effect for four worn parts
    heroModel->Play("greet");
    if (heroModel->person)
        heroModel->person->PlayPetWinSound();
}

void HeroStarScene::Leave(const Ptr<Base_pet>& next)
{
    next_ = next;
    if (!std::exchange(isCalled_, false))
        return world.tweens.Count(*heroModel) > 0 ? void() : ShowNext();
    world.Get<audio::Mixer>().Play("HeroLeaves");
    playAnim(Camera::Away, /*isAtOnce=*/false);
}

/// Moves the view towards the hero or away from it.
void HeroStarScene::playAnim(Camera place, bool isAtOnce)
{
    constexpr float near = 2.3f, away = 4.6f, aside = 70; // near, away: height of the visible area in metres; aside: an angle in degrees
    const float tall = place == Camera::AtHero ? near : away;
    world.tweens.Kill(*heroModel);
    if (isAtOnce) {
        heroModel->tall = tall;
        heroModel->angle = 0;
        return;
    }
    constexpr double seconds = 1.3;
    if (place == Camera::AtHero)
        heroModel->angle = -aside;
    auto& way = world.tweens.To(*heroModel, &stage::Showcase::tall, tall, seconds).With(Ease::QuadInOut);
    if (place == Camera::Away)
        way.Then(*this, &HeroStarScene::OnCloseEnd);
    world.tweens.To(*heroModel, &stage::Showcase::angle, place == Camera::AtHero ? 0 : aside, seconds).With(Ease::QuadInOut);
}

/// Called when the view has moved away from the hero.
void HeroStarScene::OnCloseEnd()
{
    if (!isCalled_)
        ShowNext();
}

/// Shows the shadow of the hero whose star parts the player wears most of, or nothing if that hero can't be summoned.
void HeroStarScene::ShowNext()
{
    playAnim(Camera::Away, /*isAtOnce=*/true);
    heroModel->grey = true;
    heroModel->alpha = .5f;
    if (next_)
        heroModel->ShowHero(next_->id);
    else
        heroModel->Data(nullptr);
}

void HeroStarScene::onPlayEff(int32_t parts) { effs->Show(fmt::format("StarSet{}", std::clamp(parts, 1, 4))); }
void HeroStarScene::ShowLasting(bool isShown) { effL4->object->Active(isShown); }

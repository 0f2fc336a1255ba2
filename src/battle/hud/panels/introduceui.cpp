#include "battle/hud/panels/introduceui.h"

#include "battle/actors/tagmanager.h"
#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/roleinfo.h"
#include "core/timemanager.h"
#include "data/fights/fightrolevo.h"
#include "data/texts/language.h"
#include "platform/world.h"

DESCRIBE(M::Battle::UI::IntroduceUIController, IntroduceUI)
DESCRIBE(M::Battle::UI::IntroduceBanner, Name_S, Name_T, Name_N, band)

namespace M::Battle::UI {

namespace {

/// Returns whether a fighter is on the player's side.
bool IsFriend(const Character& owner)
{
    if (!owner.m_targetController->CurrentTag())
        return false;
    return owner.Tag() == BaseClass::StageObjectTag::Friend
        || (InGameManager::IsValid() && Ref<Character>(InGameManager::I()->player).Get() == &owner);
}

}

bool IntroduceUIController::StartIntroduce(const Character& owner, float duration, Action<> completed)
{
    if (currentIntroduceUI)
        return false;
    HideAll();
    const Ptr<FightRoleVo> data = owner.fightRoleVo();
    const int32_t camp = data ? data->nation : int32_t(owner.characterInfo->camp);
    currentIntroduceUI = IntroduceUI[size_t(std::clamp(camp, 0, int32_t(IntroduceUI.size()) - 1))];
    currentIntroduceUI->Shown(true);
    // a player's name could be the key of a text, such as "1024"
    const std::string name = data ? data->nameInfo : Language::DebugGet(owner.characterInfo->characterName);
    currentIntroduceUI->object->Find<IntroduceBanner>()->Show(name, NamePicture(owner), IsFriend(owner));
    timeCounter = duration;
    onCompleted = std::move(completed);
    return true;
}

void IntroduceUIController::HideAll()
{
    for (const Ref<Widget>& banner : IntroduceUI)
        banner->Shown(false);
    currentIntroduceUI = nullptr;
    onCompleted = {};
}

/// Hides the banner when its time is over, and then calls `onCompleted`.
void IntroduceUIController::OnFrame()
{
    if (!currentIntroduceUI)
        return;
    timeCounter -= M::Common::TimeManager::unscaledDeltaTime() * M::Common::TimeManager::GameSpeed;
    if (timeCounter > 0)
        return;
    const Action<> completed = std::exchange(onCompleted, {});
    HideAll();
    if (completed)
        completed();
}

void IntroduceBanner::Show(const std::string& name, const std::string& picture, bool isFriend)
{
    Name_N->src = picture;
    Name_N->Shown(!picture.empty());
    Name_S->text = Escaped(name);
    Name_T->src = isFriend ? "battle/friendmark" : "ui/boss";
    band->alpha = 0;
    band->shift = { isFriend ? -90 : 90, 0 };
    world.tweens.To(*band, &Widget::alpha, 1, 0.25).Real();
    world.tweens.To(*band, &Widget::shift, glm::vec2(0), 0.35).Real();
}

}

#include "features/tutorials/screens/battlelessons.h"

#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/timemanager.h"
#include "features/tutorials/screens/spotlight.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/framework/main/popups.h"

DESCRIBE(M::Battle::TutorialController)

namespace M::Battle {

void TutorialController::OnStart()
{
    const auto start = GameInfo::fightSType ? GameInfo::fightSType->fightStartType : nullptr;
    const auto stage = std::dynamic_pointer_cast<FightStartCommon>(start);
    if (stage && stage->copyType == 1 && stage->isPass != 1 && !world.Get<Popups>().areOff)
        plan_ = guides.Has(fmt::format("Battle{}", stage->id));
}

void TutorialController::OnDestroy() { Close(); }

/// The fight runs, and nobody talks.
bool TutorialController::IsReady() const
{
    const Ref<story::Story> story = world.Find<story::Story>();
    return Ostrel::gameRunning && InGameManager::IsValid() && InGameManager::I()->player && !(story && story->Talking());
}

void TutorialController::OnFrame()
{
    if (!plan_ || current_ >= plan_->steps.size() || !IsReady())
        return;
    constexpr double between = 1; // seconds between two steps
    const double now = world.clock.RealNow();
    if (!isOpen_) {
        if (closedAt_ < 0 || now - closedAt_ > between)
            Open();
        return;
    }
    const float seconds = plan_->steps[current_].seconds;
    if ((seconds > 0 && now - openedAt_ > seconds) || HasDone(plan_->steps[current_].on))
        SetStepComplete(CurrentStep());
}

/// By whatever means: buttons, keys or a gamepad.
bool TutorialController::HasDone(std::string_view lesson) const
{
    const Player& hero = *InGameManager::I()->player;
    if (lesson == "move")
        return glm::distance(hero.transform->WorldPosition(), from_) > 1.5f;
    return !lesson.empty() && hero.currentMoveName().starts_with(lesson);
}

void TutorialController::Open()
{
    const GuideStep& step = plan_->steps[current_];
    const Ref<Ui> ui = world.Find<Ui>();
    if (!light_)
        light_ = templates.Make("Spotlight", world, ui->object)->Find<Spotlight>();
    light_->Show(step, step.force);
    isOpen_ = true;
    from_ = InGameManager::I()->player->transform->WorldPosition();
    openedAt_ = world.clock.RealNow();
    if (step.pause) {
        M::Common::TimeManager::GamePause(true);
        pause_ = Hold(*this, [] { M::Common::TimeManager::GamePause(false); });
    }
}

void TutorialController::Close()
{
    pause_.Release();
    isOpen_ = false;
    if (light_)
        light_->Rest(false);
}

void TutorialController::SetStepComplete(int32_t step)
{
    if (!isOpen_ || step != CurrentStep())
        return;
    Close();
    closedAt_ = world.clock.RealNow();
    if (++current_ == plan_->steps.size())
        light_->object->Destroy();
}

}

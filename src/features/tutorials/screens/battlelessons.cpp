#include "features/tutorials/screens/battlelessons.h"

#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/fightrolevo.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "core/prefs.h"
#include "core/timemanager.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/heroes.h"
#include "features/tutorials/screens/spotlight.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/framework/main/popups.h"
#include "ui/framework/views/openfunc.h"

DESCRIBE(M::Battle::TutorialController)
DESCRIBE(M::Battle::TutorialUIController)
DESCRIBE(M::Battle::TutorialProcess, key, guide, playerIndex, playerHeroType, openFunc, onceKey, isCheckCopyType)

namespace M::Battle {

void TutorialController::OnStart()
{
    const auto start = GameInfo::fightSType ? GameInfo::fightSType->fightStartType : nullptr;
    const auto stage = start.As<FightStartCommon>();
    if (stage && stage->copyType == 1 && stage->isPass != 1 && !world.Get<Popups>().areOff)
        plan_ = guides.Find(fmt::format("Battle{}", stage->id));
}

void TutorialController::OnDestroy() { Close(); }

/// The fight runs, and nobody talks.
bool TutorialController::IsReady() const
{
    const Ref<story::Story> story = world.Find<story::Story>();
    return Ostrel::gameRunning && InGameManager::IsValid() && InGameManager::I()->player && !InGameManager::I()->isGameEnd
        && !(story && story->Talking());
}

void TutorialController::OnFrame()
{
    if (!plan_ || current_ >= plan_->steps.size())
        return;
    if (isOpen_ && InGameManager::IsValid() && InGameManager::I()->isGameEnd)
        Close();
    if (!IsReady())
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
    Opened();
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

// ---- Once for each player ----

void TutorialUIController::SetData(const std::string& guide, std::string key)
{
    plan_ = guides.Find(guide);
    key_ = std::move(key);
}

void TutorialUIController::Opened()
{
    if (CurrentStep() == 1 && !key_.empty() && !Prefs().Has(key_))
        Prefs().Set(key_, 0);
}

void TutorialProcess::OnFrame()
{
    if (!Ostrel::gameRunning)
        return;
    const User* user = DataPort::user ? DataPort::user->data.get() : nullptr;
    const std::string stored = user ? std::to_string(user->uid) + key : fmt::format("TP_{}_{}", object->name, key);
    if (IsTime(stored))
        object->Add<TutorialUIController>()->SetData(guide, stored);
    Destroy();
}

bool TutorialProcess::IsTime(const std::string& stored) const
{
    if (key.empty() || (onceKey && Prefs().Has(stored)) || world.Get<Popups>().areOff)
        return false;
    if (playerIndex >= 0) {
        if (!InGameManager::IsValid() || size_t(playerIndex) >= InGameManager::I()->players.size())
            return false;
        const auto data = InGameManager::I()->players[size_t(playerIndex)]->fightRoleVo();
        const auto row = data && data->userPet ? data->userPet->BasePet() : nullptr;
        if (playerHeroType >= 0 && (!row || row->heroType != playerHeroType))
            return false;
    }
    if (openFunc != 0 && !OpenFunc::IsOpen(openFunc))
        return false;
    const auto stage = GameInfo::fightSType ? GameInfo::fightSType->fightStartCommon() : nullptr;
    return !isCheckCopyType || (stage && stage->copyType == 1);
}

}

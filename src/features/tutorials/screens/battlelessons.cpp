#include "features/tutorials/screens/battlelessons.h"

#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/flow/gameinfo.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/ingameuimanager.h"
#include "battle/hud/panels/pause.h"
#include "core/prefs.h"
#include "core/timemanager.h"
#include "data/base/dataport.h"
#include "data/fights/fightrolevo.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "features/tutorials/screens/spotlight.h"
#include "platform/story/story.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "ui/framework/main/townontop.h"

DESCRIBE(M::Battle::TutorialController)
DESCRIBE(M::Battle::TutorialUIController)
DESCRIBE(M::Battle::TutorialProcess, key, guide, playerIndex, playerHeroType, openFunc, onceKey, isCheckCopyType)

namespace M::Battle {

/// Loads the lesson of this stage. Only stages that the player hasn't won yet have one, and steps that the player knows already are
/// skipped.
void TutorialController::OnStart()
{
    const auto start = GameInfo::fightSType ? GameInfo::fightSType->fightStartType : nullptr;
    const auto stage = start.As<FightStartCommon>();
    if (stage && stage->copyType == 1 && stage->isPass != 1 && !world.Get<Popups>().areOff) // type 1: a stage of the story
        plan_ = guides.Find(fmt::format("Battle{}", stage->id));
    for (size_t i = 0; plan_ && i < plan_->steps.size(); ++i)
        if (LessonWatch::learned.contains(plan_->steps[i].on))
            known_.insert(i);
    SkipKnown();
}

void TutorialController::OnDestroy()
{
    Close();
    if (light_)
        light_->object->Destroy();
}

/// Returns whether a step can be shown: the battle is running, and no dialogue of the story is open.
bool TutorialController::IsReady() const
{
    const Ref<story::Story> story = world.Find<story::Story>();
    return Ostrel::gameRunning && InGameManager::IsValid() && InGameManager::I()->player && !InGameManager::I()->isGameEnd
        && !(story && story->Talking());
}

/// Shows the next step when the battle is ready for it, and ends a step when the player has done what it explains or its time is over.
void TutorialController::OnFrame()
{
    if (!plan_ || current_ >= plan_->steps.size())
        return;
    if (isOpen_ && InGameManager::IsValid() && InGameManager::I()->isGameEnd)
        Close();
    // The window for settings pauses the battle. It hides the lesson, and the time until it closes doesn't count.
    const bool isPaused = GameSettingUIManager::IsValid() && GameSettingUIManager::I()->IsOpen();
    if (std::exchange(isPaused_, isPaused) != isPaused) {
        for (const Ref<TutorialItem>& item : items_) {
            if (item)
                item->Shown(!isPaused);
        }
    }
    // In seconds; a longer frame counts only so much, since the player can't read while the device hangs or sleeps.
    constexpr float longest = 0.25f;
    openedAt_ += isPaused ? world.clock.RealDelta() : std::max(0.f, world.clock.RealDelta() - longest);
    if (isPaused || !IsReady())
        return;
    constexpr double between = 1; // seconds between two steps
    const double now = world.clock.RealNow();
    if (!isOpen_) {
        if (closedAt_ < 0 || now - closedAt_ > between)
            Open();
        return;
    }
    const float seconds = plan_->steps[current_].seconds;
    if ((seconds > 0 && now - openedAt_ > seconds) || watch_.HasDone(plan_->steps[current_].on) || DoesLater())
        SetStepComplete(CurrentStep());
}

/// Returns whether the player has just done what a later step explains. That step is then left out, and the current one ends, too.
bool TutorialController::DoesLater()
{
    bool does = false;
    for (size_t later = current_ + 1; later < plan_->steps.size(); ++later) {
        if (!known_.contains(later) && watch_.KnowsAlready(plan_->steps[later].on))
            does = known_.insert(later).second;
    }
    return does;
}

/// Shows the current step. It may disable the battle's buttons or pause the battle until it ends.
void TutorialController::Open()
{
    const GuideStep& step = plan_->steps[current_];
    const Ref<Ui> ui = world.Find<Ui>();
    if (!light_) {
        light_ = templates.Make("Spotlight", world, ui->object)->Find<Spotlight>();
        light_->pressed.Add(*this, &TutorialController::OnPressed);
        light_->next.Add(*this, &TutorialController::OnItemDone);
    }
    GuideStep lit = step;
    if (!step.items.empty())
        lit.say.clear(); // The items show the text instead.
    light_->Show(lit, step.force);
    isOpen_ = true;
    isEnded_ = false;
    watch_.Begin();
    ShowItems();
    if (step.idle && InGameUIManager::IsValid()) {
        InGameUIManager::I()->EnableButtons(false);
        idle_ = Hold(*this, [] {
            if (InGameUIManager::IsValid())
                InGameUIManager::I()->EnableButtons(true);
        });
    }
    openedAt_ = world.clock.RealNow();
    Opened();
    if (step.pause) {
        M::Common::TimeManager::GamePause(true);
        pause_ = Hold(*this, [] { M::Common::TimeManager::GamePause(false); });
    }
}

/// Creates the windows and the mark on the ground that belong to the current step.
void TutorialController::ShowItems()
{
    const GuideStep& step = plan_->steps[current_];
    for (const std::string& name : ::values::Split(step.items)) {
        const Ref<TutorialItem> item = templates.Make(name, world, world.Find<Ui>()->object)->Find<TutorialItem>();
        item->SetItem(M::Language::DebugGet(std::string_view(step.say)));
        item->tapped.Add(*this, &TutorialController::OnTapped);
        item->complete.Add(*this, &TutorialController::OnItemDone);
        items_.push_back(item);
    }
    if (!step.mark.empty())
        mark_ = templates.Make(step.mark, world);
}

/// Called when the target was pressed. Ends the step if it is about a button that triggers no move, such as the one for automatic fighting.
void TutorialController::OnPressed()
{
    if (isOpen_ && (plan_->steps[current_].on.empty() || plan_->steps[current_].on == "change"))
        SetStepComplete(CurrentStep());
}

/// Called when the player has tapped an item of the step.
void TutorialController::OnTapped()
{
    if (!isOpen_)
        return;
    if (plan_->steps[current_].clickEnd)
        SetStepEnd(CurrentStep());
    else if (plan_->steps[current_].clickComplete)
        SetStepComplete(CurrentStep());
}

void TutorialController::SetStepEnd(int32_t step)
{
    if (!isOpen_ || step != CurrentStep() || std::exchange(isEnded_, true))
        return;
    Close();
    isOpen_ = true;
}

/// Hides the current step with everything that belongs to it.
void TutorialController::Close()
{
    pause_.Release();
    idle_.Release();
    isOpen_ = false;
    for (const Ref<TutorialItem>& item : std::exchange(items_, {})) {
        if (item)
            item->object->Destroy();
    }
    if (const Ref<GameObject> mark = std::exchange(mark_, nullptr))
        mark->Destroy();
    if (light_)
        light_->Rest(/*blocks=*/false);
}

// Steps that have ended already are ignored, as their events may arrive late.
void TutorialController::SetStepComplete(int32_t step)
{
    if (!plan_ || current_ >= plan_->steps.size() || step != CurrentStep())
        return;
    Close();
    closedAt_ = world.clock.RealNow();
    const int32_t next = plan_->steps[current_].next;
    current_ = next > 0 ? size_t(next) - 1 : current_ + 1;
    SkipKnown();
    if (light_ && current_ >= plan_->steps.size())
        light_->object->Destroy();
}

/// Goes on to the next step that explains something new to the player.
void TutorialController::SkipKnown()
{
    while (known_.contains(current_))
        ++current_;
}

// ---- Explanations that each player sees once ----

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

/// Starts the guide if its conditions are met now, and removes itself in any case.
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

/// Returns whether the conditions of the guide are met. `stored` is the preference that tells whether it was shown before.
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

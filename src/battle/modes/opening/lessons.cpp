#include "battle/modes/opening/lessons.h"

#include "battle/actors/waves/spawnmanager.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/flow/ingamemanager.h"
#include "battle/hud/attackbutton.h"
#include "battle/hud/ingameuimanager.h"
#include "core/application.h"
#include "core/timemanager.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"

DESCRIBE(M::Battle::TutorialStep, dialogues, hint, target, done, items, limitedMoves, showObjects, moveName, moveFrame, moveMaxFrame,
    openSpawnIndex, waitNoMove, pauseTime, disableButton, clickEnd, mainUiStart, mainUiEnd, autoRunComplete, waitAfter)
DESCRIBE(M::Battle::TutorialController_XinShou, initHideObjects, hintBox, talkBox, ring, finger, hint)

namespace M::Battle {

/// Returns a function for calls in each frame. It returns true when the player has had this many seconds to read. Long frames count only
/// partly, as nobody can read while the device is blocked or asleep. The time in which the battle waits for the player doesn't count.
/// `isPaused` tells that a lesson itself has paused the battle.
static std::function<bool()> IsSeenFor(World& world, double seconds, bool isPaused = false)
{
    return [&world, isPaused, left = seconds]() mutable {
        const bool isAway = !world.Get<Application>().hasFocus || (M::Common::TimeManager::GamePause() && !isPaused);
        return (left -= isAway ? 0 : std::min(world.clock.RealDelta(), 0.25f)) < 0;
    };
}

/// Finds the lessons in the screen's template, and begins to run them.
void TutorialController_XinShou::OnStart()
{
    LessonWatch::learned.clear(); // may contain what another player has done on this device
    steps_ = object->FindAll<TutorialStep>(Look::Everywhere);
    talkBox->tapped.Add(*this, &TutorialController_XinShou::OnTapped);
    Start(Run());
}

bool TutorialController_XinShou::IsOver() const
{
    return !InGameManager::IsValid() || InGameManager::I()->isGameEnd || !InGameManager::I()->player
        || InGameManager::I()->player->IsDied();
}

/// Hides the buttons and disables the moves that later lessons explain.
void TutorialController_XinShou::Prepare()
{
    for (const std::string& part : initHideObjects)
        Hide(part, /*isHidden=*/true);
    for (const Ref<TutorialStep>& step : steps_) {
        for (const std::string& move : step->limitedMoves) {
            for (const Ref<Player>& hero : InGameManager::I()->players)
                hero->MoveSetScript()->invalidMoveHashSet.insert(move);
            if (const Ref<AttackButton> button = InGameUIManager::I()->GetAttackInfo(move))
                button->isEnabled = false;
        }
        for (const std::string& part : step->showObjects)
            Hide(part, /*isHidden=*/true);
    }
}

/// Shows the buttons and enables the moves that this lesson introduces.
void TutorialController_XinShou::Unlock(const TutorialStep& step)
{
    for (const std::string& move : step.limitedMoves) {
        for (const Ref<Player>& hero : InGameManager::I()->players)
            hero->MoveSetScript()->invalidMoveHashSet.erase(move);
        if (const Ref<AttackButton> button = InGameUIManager::I()->GetAttackInfo(move)) {
            button->isEnabled = true;
            button->scale = glm::vec2(0.3f);
            world.tweens.To(*button, &Widget::scale, glm::vec2(1), 0.4).With(Ease::BackOut);
        }
    }
    for (const std::string& part : step.showObjects)
        Hide(part, /*isHidden=*/false);
}

/// Hides a widget of the battle's user interface, or shows it again.
void TutorialController_XinShou::Hide(const std::string& part, bool isHidden)
{
    parts_[part] = isHidden;
    const Ref<Widget> found = InGameUIManager::IsValid() ? world.Find<Ui>()->Find(part) : nullptr;
    if (!found)
        return; // a boss's entrance hides the whole user interface; OnAfterFrame tries again
    found->alpha = isHidden ? 0.f : 1.f;
    found->touch = isHidden ? Touchable::Through : Touchable::On;
    if (!isHidden)
        parts_.erase(part);
}

/// Hides the widgets again in each frame, as the battle's user interface keeps showing them. Also notes what the player does, which may be
/// long after the lesson about it.
void TutorialController_XinShou::OnAfterFrame()
{
    for (const auto& [part, isHidden] : std::map(parts_))
        Hide(part, isHidden);
    const bool isFilm = InGameUIManager::IsValid() && InGameUIManager::I()->IsFilm();
    PointAt(isFilm ? "" : target_);
    hintBox->scale = glm::vec2(isFilm ? 0 : 1); // a hint would cover the banner with the fighter's name
    if (IsOver())
        return;
    for (const Ref<TutorialStep>& step : steps_) {
        if (watch_.KnowsAlready(step->done))
            LessonWatch::learned.insert(step->done);
    }
}

/// Shows a ring and a pointing finger at a widget, or hides them if the widget doesn't exist.
void TutorialController_XinShou::PointAt(const std::string& part)
{
    const Ref<Widget> found = part.empty() ? nullptr : world.Find<Ui>()->Find(part);
    ring->Shown(bool(found));
    finger->Shown(bool(found));
    if (!found)
        return;
    constexpr float margin = 6;
    const layout::Rect spot = found->OnScreen(), box = object->Find<Widget>()->OnScreen();
    const float beat = 0.5f + 0.5f * float(std::sin(world.clock.RealNow() * 6));
    ring->x = spot.x - box.x - margin;
    ring->y = spot.y - box.y - margin;
    ring->w = spot.w + 2 * margin;
    ring->h = spot.h + 2 * margin;
    ring->alpha = 0.6f + 0.4f * beat;
    finger->x = spot.Middle().x - box.x - 6;
    finger->y = spot.Middle().y - box.y + 4 + 12 * beat;
}

/// If the player already does what a later lesson teaches, that lesson and the current one are complete.
void TutorialController_XinShou::LookAhead()
{
    for (auto later = size_t(step_); later < steps_.size(); ++later) {
        if (complete_.contains(int32_t(later) + 1) || !watch_.KnowsAlready(steps_[later]->done))
            continue;
        complete_.insert(int32_t(later) + 1);
        complete_.insert(step_);
    }
}

/// Enables or disables the stick and the buttons on the screen. Keys keep working.
void TutorialController_XinShou::SetButtons(bool areOn)
{
    if (!InGameUIManager::IsValid())
        return;
    InGameUIManager::I()->EnableButtons(areOn);
    if (const Ref<Widget> stick = world.Find<Ui>()->Find("Sticks"))
        stick->touch = areOn ? Touchable::On : Touchable::Off;
}

/// Creates the widgets that are visible during this lesson. They can also end it.
void TutorialController_XinShou::ShowItems(const TutorialStep& step)
{
    for (const std::string& name : step.items) {
        const Ref<TutorialItem> item = templates.Make(name, world, object)->Find<TutorialItem>();
        item->SetItem(M::Language::Get(step.hint));
        item->complete.Add(*this, &TutorialController_XinShou::OnItemDone);
        if (step.clickEnd)
            item->tapped.Add(*this, &TutorialController_XinShou::OnItemDone);
        items_.push_back(item);
    }
}

void TutorialController_XinShou::HideItems()
{
    for (const Ref<TutorialItem>& item : std::exchange(items_, {})) {
        if (item)
            item->object->Destroy();
    }
}

/// Whether the lesson may begin. Some wait until the hero plays a certain move, or none.
bool TutorialController_XinShou::MayBegin(const TutorialStep& step) const
{
    const Player& hero = *InGameManager::I()->player;
    const Ptr<MoveInfo> move = hero.currentMove();
    if (step.waitNoMove && move)
        return false;
    return step.moveName.empty()
        || (move && move->moveName == step.moveName && move->currentFrame >= step.moveFrame && move->currentFrame <= step.moveMaxFrame);
}

/// Runs the lessons one after the other, each until the player has done what it teaches.
Routine TutorialController_XinShou::Run()
{
    co_await Until(
        [] { return Ostrel::gameRunning && InGameManager::IsValid() && InGameManager::I()->player && InGameUIManager::IsValid(); });
    Prepare();
    for (const Ref<TutorialStep>& step : steps_) {
        ++step_;
        co_await Until([this, step] { return IsOver() || MayBegin(*step); });
        if (IsOver())
            break;
        if (step->mainUiStart != 0) // 1 shows the interface, -1 hides it
            InGameUIManager::I()->ActiveMainUI(step->mainUiStart > 0);
        if (step->openSpawnIndex > 0)
            SpawnManager::Get().OpenSpawnActive(step->openSpawnIndex);
        Unlock(*step); // so the player can see and try the buttons during the dialogue
        co_await Talk(step);
        if (IsOver())
            break;
        watch_.Begin();
        // the lesson consists only of its dialogue, or the player has done it already
        if (step->done.empty() || complete_.contains(step_)) {
            if (step->mainUiEnd != 0)
                InGameUIManager::I()->ActiveMainUI(step->mainUiEnd > 0);
            continue;
        }
        ShowItems(*step);
        hint->text = M::Language::Get(step->hint);
        hintBox->Shown(!step->hint.empty() && step->items.empty());
        target_ = step->target;
        hintBox->alpha = 0;
        world.tweens.To(*hintBox, &Widget::alpha, 1, 0.3);
        co_await Until([this, step, isLate = IsSeenFor(world, step->autoRunComplete)] {
            if (IsOver() || SpawnManager::Get().IsSpawnEnd()) // no enemies are left to practise on
                return true;
            LookAhead();
            return complete_.contains(step_) || watch_.HasDone(step->done) || isLate();
        });
        if (!IsOver() && watch_.HasDone(step->done))
            LessonWatch::learned.insert(step->done);
        target_.clear();
        HideItems();
        if (step->mainUiEnd != 0 && !IsOver())
            InGameUIManager::I()->ActiveMainUI(step->mainUiEnd > 0);
        co_await world.tweens.To(*hintBox, &Widget::alpha, 0, 0.3);
        hintBox->Shown(false);
        co_await Seconds(step->waitAfter);
    }
    Clean();
}

/// Shows the lines of a lesson's dialogue one after the other, in real time.
Routine TutorialController_XinShou::Talk(Ref<TutorialStep> step)
{
    constexpr double usual = 3.5, after = 0.5; // seconds for each line, and after the last one
    if (step->dialogues.empty())
        co_return;
    if (step->pauseTime) {
        M::Common::TimeManager::GamePause(true);
        pause_ = Hold(*this, [] { M::Common::TimeManager::GamePause(false); });
    }
    if (step->disableButton)
        SetButtons(/*areOn=*/false);
    for (const std::string& line : values::Split(step->dialogues)) {
        const auto& heroes = InGameManager::I()->players;
        const bool isOther = line.starts_with("friend=");
        const auto speaker = isOther ? std::ranges::find_if(heroes, [](const auto& hero) { return hero != InGameManager::I()->player; })
                                     : std::ranges::find(heroes, InGameManager::I()->player);
        if (speaker == heroes.end())
            continue;
        const size_t words = line.find('=') + 1, time = std::min(line.find('@'), line.size());
        talkBox->SetSpeaker(**speaker);
        talkBox->SetItem(M::Language::Get(line.substr(words, time - words)));
        isTapped_ = false;
        const double seconds = time < line.size() ? values::ParseDouble(line.substr(time + 1)) : usual;
        co_await Until([this, isRead = IsSeenFor(world, seconds, step->pauseTime)] { return IsOver() || isTapped_ || isRead(); });
        if (IsOver())
            break;
    }
    co_await RealSeconds(after);
    talkBox->Shown(false);
    pause_.Release();
    if (step->disableButton)
        SetButtons(/*areOn=*/true);
}

/// Ends the tutorial, and shows and enables everything that it has hidden or disabled.
void TutorialController_XinShou::Clean()
{
    pause_.Release();
    target_.clear();
    hintBox->Shown(false);
    talkBox->Shown(false);
    HideItems();
    SetButtons(/*areOn=*/true);
    if (!InGameManager::IsValid() || !InGameUIManager::IsValid())
        return parts_.clear();
    for (const Ref<TutorialStep>& step : steps_)
        Unlock(*step);
}

}

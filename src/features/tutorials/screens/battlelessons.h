#pragma once

#include "battle/modes/opening/lessonitems.h"
#include "features/tutorials/model/guidestep.h"
#include "platform/component.h"
#include "platform/hold.h"

#include <set>

class Spotlight;
class Widget;

namespace M::Battle {

/// The lessons in the first battles of the story, which explain the buttons one after the other. The guide "Battle101" belongs to stage
/// 101. A step ends when the hero has done what it explains (GuideStep::on, which is "move" or the beginning of a move's name), or after
/// some seconds. Players who have won the stage before get no lessons. Steps are left out if the player has done the same in the opening
/// battle, or does it now.
class TutorialController : public Component {
public:
    /// Ends the step with this number, if it is the current one, and continues with the next one.
    void SetStepComplete(int32_t step);
    /// Hides the step with this number, if it is the current one. The next one follows only when the step is done.
    void SetStepEnd(int32_t step);
    /// Returns the number of the present step, counted from 1.
    int32_t CurrentStep() const { return int32_t(current_) + 1; }

protected:
    void OnStart() override;
    void OnFrame() override;
    /// Called when a step has just appeared.
    virtual void Opened() { }

    const GuidePlan* plan_ = nullptr;

private:
    void OnDestroy() override;
    bool IsReady() const;
    void Open();
    void Close();
    void ShowItems();
    void OnPressed();
    void OnTapped();
    void OnItemDone() { SetStepComplete(CurrentStep()); }
    bool DoesLater();
    void SkipKnown();

    Ref<Spotlight> light_;
    size_t current_ = 0;
    double openedAt_ = 0, closedAt_ = -1; // in real time, which continues while the battle is paused
    bool isOpen_ = false, isEnded_ = false, isPaused_ = false;
    std::vector<Ref<TutorialItem>> items_;
    Ref<GameObject> mark_;
    LessonWatch watch_;
    std::set<size_t> known_; // the indexes of steps that are left out, since the player knows what they explain
    Hold idle_; // disables the battle's buttons as long as it exists
    Hold pause_;
};

/// Explains something to each player once. TutorialProcess creates the component when the conditions are met.
class TutorialUIController : public TutorialController {
public:
    /// `key` is the name of the preference that is stored when the first step appears.
    void SetData(const std::string& guide, std::string key);

private:
    void OnStart() override { }
    void Opened() override;

    std::string key_;
};

/// Checks at the beginning of a battle whether it contains something that is new to the player, and then explains it:
/// `<M.Battle.TutorialProcess key="auto" guide="BattleAuto" openFunc="452"/>`.
class TutorialProcess : public Component {
public:
    std::string key; // the name under which each player's device stores that the guide was shown; if empty, the guide is never shown
    std::string guide;
    int32_t playerIndex = -1; // The guide is shown only if there is a hero with this index. -1: no condition.
    int32_t playerHeroType = -1; // The hero with that index must have this type. -1: no condition.
    int32_t openFunc = 0; // the feature of the game that must be unlocked; 0 for none
    bool onceKey = true; // whether the guide is shown only once
    bool isCheckCopyType = false; // whether the guide is shown only in stages of the story

private:
    void OnFrame() override;
    bool IsTime(const std::string& stored) const;
};

}

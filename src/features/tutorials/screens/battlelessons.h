#pragma once

#include "battle/modes/opening/lessonitems.h"
#include "features/tutorials/model/guidestep.h"
#include "platform/component.h"
#include "platform/hold.h"

class Spotlight;
class Widget;

namespace M::Battle {

/// Teaches in the first fights of the story what the buttons do, one after the other: the guide "Battle101" belongs to stage 101. A step is
/// over when the hero has done what it is about (`on`: "move", or the beginning of a move's name), or after some seconds. Who has won the
/// stage before isn't taught, nor what the player has done in the opening. Whoever already does what a later step is about needs neither
/// that one nor the present one.
class TutorialController : public Component {
public:
    /// Something in the battle has happened that the present step was about: the next one comes.
    void SetStepComplete(int32_t step);
    /// What the present step shows goes. The next one comes when this one is done.
    void SetStepEnd(int32_t step);
    /// Returns the number of the present step, counted from 1.
    int32_t CurrentStep() const { return int32_t(current_) + 1; }

protected:
    void OnStart() override;
    void OnFrame() override;
    /// A step has just appeared.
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
    double openedAt_ = 0, closedAt_ = -1; // in real time, which goes on while the fight stands still
    bool isOpen_ = false, isEnded_ = false, isPaused_ = false;
    std::vector<Ref<TutorialItem>> items_;
    Ref<GameObject> mark_;
    LessonWatch watch_;
    std::set<size_t> known_; // steps that the player needs no more
    Hold idle_; // the buttons don't react
    Hold pause_;
};

/// Explains something once to each player, when a launcher finds that it is time.
class TutorialUIController : public TutorialController {
public:
    /// `key` is remembered as soon as the first step shows.
    void SetData(const std::string& guide, std::string key);

private:
    void OnStart() override { }
    void Opened() override;

    std::string key_;
};

/// Looks once whether something in this battle is new to the player, and then explains it:
/// `<M.Battle.TutorialProcess key="auto" guide="BattleAuto" openFunc="452"/>`.
class TutorialProcess : public Component {
public:
    std::string key; // for each player; without one nothing is ever explained
    std::string guide;
    int32_t playerIndex = -1; // there must be so many heroes, counted from 0
    int32_t playerHeroType = -1; // and that one must be of this type
    int32_t openFunc = 0; // a function that must be open
    bool onceKey = true;
    bool isCheckCopyType = false; // only in a stage of the story

private:
    void OnFrame() override;
    bool IsTime(const std::string& stored) const;
};

}

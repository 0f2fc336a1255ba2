#pragma once

#include "battle/modes/opening/lessonitems.h"
#include "platform/hold.h"

namespace M::Battle {

/// Something that a new player learns in the first battle. The lessons stand in the template of its screen, in their order.
class TutorialStep : public Component {
public:
    /// Before it, somebody says something, by the ids of texts and maybe for how many seconds: `friend=opening/gate,me=opening/go@4`. A tap
    /// on the box goes on to the next line.
    std::string dialogues;
    std::string hint; // the id of the text that stays until it is done
    std::string target; // the part of the screen that the hint is about, such as "Attack"
    /// What the player has to do, in the words of LessonWatch. Nothing: it is over with the talk.
    std::string done;
    std::vector<std::string> items; // templates that show until it is done, see lessonitems.h
    std::vector<std::string> limitedMoves; // can't be used before it
    std::vector<std::string> showObjects; // parts of the screen that can't be seen before it
    std::string moveName; // it waits until the hero is in the middle of that move
    int32_t moveFrame = 0, moveMaxFrame = 1000;
    int32_t openSpawnIndex = 0; // enemies who come with it
    bool waitNoMove = false; // it waits until the hero stands or runs
    bool pauseTime = false; // the fight stands still while they talk
    bool disableButton = false; // the buttons on the screen don't react meanwhile
    bool clickEnd = false; // a tap on one of its items ends it
    int32_t mainUiStart = 0, mainUiEnd = 0; // the stick and all buttons: 1 they come, -1 they go; when it begins, and when it is over
    float autoRunComplete = 12; // seconds, after which it is over by itself
    float waitAfter = 1.5f;
};

/// Goes through the lessons of the first battle, one after the other. It ends with them, or when the hero falls. Whoever already does what
/// a later lesson is about needs neither the present hint nor that lesson.
class TutorialController_XinShou : public Component {
public:
    int32_t CurrentStep() const { return step_; }
    /// Called when something in the battle ends a lesson, which may be a later one.
    void SetStepComplete(int32_t step) { complete_.insert(step); }

    std::vector<std::string> initHideObjects; // parts of the screen that don't show in this battle

private:
    void OnStart() override;
    void OnAfterFrame() override;
    Routine Run();
    Routine Talk(Ref<TutorialStep> step);
    void Prepare();
    void Unlock(const TutorialStep& step);
    void Clean();
    void SetButtons(bool areOn);
    void ShowItems(const TutorialStep& step);
    void HideItems();
    void OnTapped() { isTapped_ = true; }
    void OnItemDone() { complete_.insert(step_); }
    void LookAhead();
    bool IsOver() const;
    bool IsAtGate(const TutorialStep& step) const;
    void Hide(const std::string& part, bool isHidden);
    void PointAt(const std::string& part);

    Ref<Widget> hintBox, ring, finger;
    Ref<TutorialPlayer> talkBox;
    Ref<Label> hint;
    std::vector<Ref<TutorialItem>> items_;
    std::vector<Ref<TutorialStep>> steps_;
    std::set<std::string> hidden_;
    std::string target_; // of the present lesson
    int32_t step_ = 0;
    std::set<int32_t> complete_; // lessons that something else has ended
    bool isTapped_ = false;
    LessonWatch watch_;
    Hold pause_;

    static constexpr int Order = 2100; // after the screen has shown its parts
};

}

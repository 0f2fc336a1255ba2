#pragma once

#include "battle/modes/opening/lessonitems.h"
#include "platform/hold.h"

#include <set>

namespace M::Battle {

/// A lesson in the tutorial battle of a new player. The template of the battle's screen contains the lessons in their order.
class TutorialStep : public Component {
public:
    /// Lines of dialogue before the lesson, with the ids of texts and optional durations in seconds: `friend=opening/gate,me=opening/go@4`.
    /// A tap shows the next line.
    std::string dialogues;
    std::string hint; // id of a text that is visible until the lesson is done
    std::string target; // name of the widget that the hint explains, such as "Attack"
    /// What the player has to do, as a text for LessonWatch::HasDone. If empty, the lesson ends with its dialogue.
    std::string done;
    std::vector<std::string> items; // templates of widgets that are visible during the lesson, see lessonitems.h
    std::vector<std::string> limitedMoves; // moves that are disabled until this lesson
    std::vector<std::string> showObjects; // widgets that are hidden until this lesson
    std::string moveName; // the lesson waits until the hero plays this move, between the two frames below
    int32_t moveFrame = 0, moveMaxFrame = 1000;
    int32_t openSpawnIndex = 0; // spawnIndex of a spawner that the lesson activates
    bool waitNoMove = false; // true: the lesson waits until the hero plays no move
    bool pauseTime = false; // true: the battle is paused during the dialogue
    bool disableButton = false; // true: the buttons on the screen are disabled during the dialogue
    bool clickEnd = false; // true: a tap on one of `items` ends the lesson
    // show (1) or hide (-1) the battle's user interface at the beginning and at the end of the lesson
    int32_t mainUiStart = 0, mainUiEnd = 0;
    float autoRunComplete = 12; // seconds after which the lesson ends by itself
    float waitAfter = 1.5f;
};

/// Runs the lessons of the tutorial battle in their order. Stops after the last one, or when the hero dies. If the player already does what
/// a later lesson teaches, that lesson and the present one count as done.
class TutorialController_XinShou : public Component {
public:
    int32_t CurrentStep() const { return step_; }
    /// Ends a lesson from outside, possibly before it has begun.
    void SetStepComplete(int32_t step) { complete_.insert(step); }
    /// Returns the line that says what the player can do, or null while there is none.
    Ref<Widget> Hint() const { return hintBox && hintBox->Shown() ? hintBox : nullptr; }

    std::vector<std::string> initHideObjects; // widgets that are hidden in this battle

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
    bool MayBegin(const TutorialStep& step) const;
    void Hide(const std::string& part, bool isHidden);
    void PointAt(const std::string& part);

    Ref<Widget> hintBox, ring, finger;
    Ref<TutorialPlayer> talkBox;
    Ref<Label> hint;
    std::vector<Ref<TutorialItem>> items_;
    std::vector<Ref<TutorialStep>> steps_;
    std::map<std::string, bool> parts_; // the widgets that are hidden (true), and those that are to be shown as soon as they can be found
    std::string target_; // the widget that the present lesson explains
    int32_t step_ = 0;
    std::set<int32_t> complete_; // numbers of lessons that were ended early
    bool isTapped_ = false;
    LessonWatch watch_;
    Hold pause_;

    static constexpr int Order = 2100; // runs after the battle's user interface has updated its widgets
};

}

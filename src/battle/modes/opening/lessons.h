#pragma once

#include "platform/hold.h"
#include "platform/ui/widgets.h"

namespace M::Battle {

class Player;

/// Something that a new player learns in the first battle. The lessons stand in the template of its screen, in their order.
class TutorialStep : public Component {
public:
    /// Before it, somebody says something: "Maren: The gate!|Tobin: I see them." by the ids of texts, `friend=opening/gate,me=opening/go`.
    std::string dialogues;
    std::string hint; // the id of the text that stays until it is done
    std::string target; // the part of the screen that the hint is about, such as "Attack"
    /// What the player has to do: "move", "change" for another hero, or the beginning of a move's name.
    std::string done;
    std::vector<std::string> limitedMoves; // can't be used before it
    std::vector<std::string> showObjects; // parts of the screen that can't be seen before it
    std::string moveName; // it waits until the hero is in the middle of that move
    int32_t moveFrame = 0, moveMaxFrame = 1000;
    int32_t openSpawnIndex = 0; // enemies who come with it
    bool waitNoMove = false; // it waits until the hero stands or runs
    bool pauseTime = false; // the fight stands still while they talk
    float autoRunComplete = 12; // seconds, after which it is over by itself
    float waitAfter = 1.5f;
};

/// Goes through the lessons of the first battle, one after the other. It ends with them, or when the hero falls.
class TutorialController_XinShou : public Component {
public:
    int32_t CurrentStep() const { return step_; }

private:
    void OnStart() override;
    void OnAfterFrame() override;
    Routine Run();
    Routine Talk(Ref<TutorialStep> step);
    void Prepare();
    void Unlock(const TutorialStep& step);
    void Clean();
    bool IsOver() const;
    bool HasDone(const std::string& lesson) const;
    bool IsAtGate(const TutorialStep& step) const;
    void Hide(const std::string& part, bool isHidden);
    void PointAt(const std::string& part);

    Ref<Widget> hintBox, talkBox, ring, finger;
    Ref<Label> hint, txtName, txtTalk;
    Ref<Image> face;
    std::vector<Ref<TutorialStep>> steps_;
    std::set<std::string> hidden_;
    std::string target_; // of the present lesson
    int32_t step_ = 0;
    glm::vec3 from_ { 0 }; // where the hero stood when the lesson began
    Ref<Player> first_; // who was steered then
    Hold pause_;

    static constexpr int Order = 2100; // after the screen has shown its parts
};

}

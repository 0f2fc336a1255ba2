#pragma once

#include "platform/ui/widgets.h"

#include <glm/vec3.hpp>

namespace M::Battle {

class Player;

/// What the steered hero has done since a lesson began, by whatever means: buttons, keys or a gamepad.
class LessonWatch {
public:
    void Begin();
    /// `deed` is "move", "change" for another hero, "skill" for any skill, "wave 2" or "wave 2 over" for what happens to that wave of
    /// enemies, or the beginning of a move's name. Nobody does an empty one.
    bool HasDone(std::string_view deed) const;
    /// The same for a lesson that is still to come. Moving and changing don't count then: whoever strikes runs a little, too.
    bool KnowsAlready(std::string_view deed) const;

    /// What the player has done in the opening: the first fights needn't teach it again.
    static inline std::set<std::string, std::less<>> learned;

private:
    glm::vec3 from_ { 0 };
    Ref<Player> hero_;
};

/// Something on the screen that belongs to a lesson. The lesson names its template, and gives it the words.
class TutorialItem : public Box {
public:
    virtual void SetItem(const std::string& words);

    /// The player has touched it.
    Signal<> tapped;
    /// The player has done what it asks for.
    Signal<> complete;

protected:
    void OnCreate() override { click.Add(*this, &TutorialItem::OnTap); }
    Ref<Label> text;

private:
    void OnTap() { tapped(); }
};

/// A box in which a hero speaks: the one whom the player steers, unless another one is named.
class TutorialPlayer : public TutorialItem {
public:
    void SetItem(const std::string& words) override;
    void SetSpeaker(const Player& hero);

private:
    Ref<Image> playerHead;
    Ref<Label> nameText;
};

/// A hint about several buttons: each has a mark, which shows as soon as its move was used. With the last one the hint has done its work,
/// and fades out.
class TutorialTip : public TutorialItem {
public:
    void SetItem(const std::string& words) override;

    std::vector<std::string> moves; // "Skill1", or the beginnings of moves' names
    float changeStart = 0.3f, changeEnd = 0.5f; // seconds of fading in and out
    float waitOnEnd = 1; // seconds between the last mark and its end

private:
    void OnFrame() override;
    Routine Leave();

    std::vector<Ref<Widget>> marks; // in the order of the moves
    std::vector<bool> used_;
    bool isRun_ = false;
};

/// A mark on the ground between the camera and the steered hero, that points the way that the stick leads to when it is pushed up. It goes
/// along with them.
class TutorialPlayerBox : public Component {
private:
    void OnAfterFrame() override;

    static constexpr int Order = 1900; // after the camera
};

}

#pragma once

#include "platform/ui/widgets.h"

#include <glm/vec3.hpp>

#include <set>

namespace M::Battle {

class Player;

/// Detects what the player's hero has done since the beginning of a lesson, whether by buttons, keys or a gamepad.
class LessonWatch {
public:
    void Begin();
    /// `deed` is "move", "change" (to another hero), "skill" (any skill), "wave 2" or "wave 2 over" (that wave of enemies has begun or
    /// ended), or the beginning of a move's name. Returns false for an empty text.
    bool HasDone(std::string_view deed) const;
    /// Whether the player already does what a later lesson teaches, see HasDone. Always false for "change", and for "move", as the player
    /// also runs a little during an attack.
    bool KnowsAlready(std::string_view deed) const;

    /// What the player has done in the tutorial battle. The first fights after it needn't teach that again.
    static inline std::set<std::string, std::less<>> learned;

private:
    glm::vec3 from_ { 0 };
    Ref<Player> hero_;
};

/// A widget that is visible during a lesson. The lesson names its template and sets its text.
class TutorialItem : public Box {
public:
    /// Shows the widget with these words. If there are none, its own text stays.
    virtual void SetItem(const std::string& words);

    /// Called when the player has touched the widget.
    Signal<> tapped;
    /// Called when the player has done what the widget explains.
    Signal<> complete;

protected:
    void OnCreate() override { click.Add(*this, &TutorialItem::OnTap); }
    Ref<Label> text;

private:
    void OnTap() { tapped(); }
};

/// A box with the words of a hero: that of the player, unless SetSpeaker sets another one.
class TutorialPlayer : public TutorialItem {
public:
    void SetItem(const std::string& words) override;
    void SetSpeaker(const Player& hero);

private:
    Ref<Image> playerHead;
    Ref<Label> nameText;
};

/// A hint about several buttons. As soon as the player has used a button's move, a mark appears beside it. When all marks are visible, the
/// hint is complete and fades out.
class TutorialTip : public TutorialItem {
public:
    void SetItem(const std::string& words) override;

    std::vector<std::string> moves; // names of moves such as "Skill1", or the beginnings of their names
    float changeStart = 0.3f, changeEnd = 0.5f; // seconds to fade in and out
    float waitOnEnd = 1; // seconds between the last mark and the fade-out

private:
    void OnFrame() override;
    Routine Leave();

    std::vector<Ref<Widget>> marks; // one for each of `moves`
    std::vector<bool> used_;
    bool isRun_ = false;
};

/// A mark on the ground that shows in which direction the hero runs when the stick is pushed up. It follows the hero and the camera.
class TutorialPlayerBox : public Component {
private:
    void OnAfterFrame() override;

    static constexpr int Order = 1900; // runs after the camera
};

}

#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/ui/widgets.h"
#include "platform/world.h"

/// Points at one widget of the screen with a finger and a speech bubble, and can block all touches elsewhere. It follows the widget when
/// that moves. While the widget can't be pressed, for example because a window covers it, nothing is shown.
class Spotlight : public Box {
public:
    /// Shows a step. With `blocks`, the player can touch only the target, or nothing while there is none. Keys are disabled then, too.
    void Show(const GuideStep& step, bool blocks);
    /// Hides the spotlight. With `blocks`, the player can't touch anything until the next call.
    void Rest(bool blocks);
    /// With true, hides the spotlight and lets all touches through until the call with false.
    void Pause(bool isPaused);
    /// Lets a ring flash at the target every few seconds, until another step is shown.
    void Pulse() { pulsesFrom_ = world.clock.RealNow(); }
    /// Continues to point at the target, but allows touches elsewhere.
    void LetGo();
    /// Returns the widget that is pointed at now, or null.
    Ref<Widget> Target() const { return hole_ && !isPaused_ ? target_ : nullptr; }

    /// Returns the direction in which a list has to be scrolled: -1 to its beginning, 1 to its end, 0 if that isn't necessary.
    int32_t Way() const { return way_; }

    /// Returns for how many seconds the target of the current step has been missing. A target that is covered by a window isn't missing.
    double Missing() const { return step_ && !step_->target.empty() && !hole_ ? world.clock.RealNow() - seenAt_ : 0; }

    /// Emitted when the player has touched something else while the target was visible.
    Signal<> missed;
    /// Emitted when the target was pressed.
    Signal<> pressed;
    /// Emitted when the speech bubble's first or second button was pressed.
    Signal<> next, chosen;

private:
    bool Covers(glm::vec2 point) const override;
    bool Blocks() const;
    bool IsLost() const;
    bool TakesPress() const override { return true; }
    void OnDown(const Touch&) override;
    void OnAfterFrame() override;
    void OnClickNext() { next(); }
    void OnClickMsgBtn() { chosen(); }
    void OnStart() override;
    void OnClicked(Ref<Widget> widget);
    void Listen(const Ref<Widget>& pressable);
    void TakeNote() { } // does nothing, but widgets take presses only if somebody listens to them
    void Follow(const Ref<Widget>& target);
    bool CanBePressed(Widget& target);
    void RiseTo(const Widget* target);
    void Hide();
    void Place(const layout::Rect& hole);
    void PlaceWords(const std::optional<layout::Rect>& spot);
    void PlaceArrow(glm::vec2 middle);
    void PointAt(glm::vec2 place);
    void Swing();
    float Beat() const;

    std::vector<Ref<Widget>> shades; // dark areas above, below, left and right of the target
    Ref<Widget> ring, finger, arrow, bubble, flash;
    Ref<Widget> roundShade, rim; // the dark corners around a round target, and the wide ring that fills the gaps between them
    Ref<Label> words;
    Ref<Button> btnNext, btnMsg;
    Ref<GameObject> idleKeys; // active while keys are disabled
    std::optional<GuideStep> step_;
    Ref<Widget> target_;
    // The widget that receives a press at the target's middle: the target, its row in a list, or the button that contains it.
    Ref<Widget> pressable_;
    int32_t way_ = 0;
    std::optional<layout::Rect> hole_; // the area in which touches aren't blocked
    bool blocks_ = false, isPaused_ = false, isRaised_ = false;
    /// Times in real time. pulsesFrom_: when Pulse() was called, or -1; flashUntil_: when the light after a touch beside the target ends;
    /// missedAt_: when `missed` was last emitted; litAt_: when the target could last be pressed; seenAt_: when the target was last found;
    /// foundAt_: when it was last searched for.
    double pulsesFrom_ = -1, flashUntil_ = -10, missedAt_ = -10, litAt_ = 0, seenAt_ = 0, foundAt_ = 0;
};

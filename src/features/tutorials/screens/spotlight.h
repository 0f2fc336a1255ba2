#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/ui/widgets.h"

/// Points at one element of the screen: with a finger, words, and if need be by keeping the player from everything else. It stays on its
/// target when that one moves, and shows nothing while the target can't be pressed, such as below a window.
class Spotlight : public Box {
public:
    /// With `blocks`, only the target can be touched, or nothing at all while there is none. Keys do nothing then, either.
    void Show(const GuideStep& step, bool blocks);
    /// Hides the spotlight. With `blocks`, nothing can be touched either.
    void Rest(bool blocks);
    /// Lets all touches through for a while, and points at nothing.
    void Pause(bool isPaused);
    /// Now and then a ring flashes at the target, until another step shows.
    void Pulse() { pulsesFrom_ = world.clock.RealNow(); }
    /// Goes on pointing at the target, but allows touches elsewhere.
    void LetGo();
    /// What it points at now, or null.
    Ref<Widget> Target() const { return hole_ && !isPaused_ ? target_ : nullptr; }

    /// If that is a list which has to be scrolled: -1 to its beginning, 1 to its end. Otherwise 0.
    int32_t Way() const { return way_; }

    /// For how many seconds the target of the present step has been missing. One that lies below a window is there.
    double Missing() const { return step_ && !step_->target.empty() && !hole_ ? world.clock.RealNow() - seenAt_ : 0; }

    /// The player has touched something else while the target was lit.
    Signal<> missed;
    /// The target was pressed.
    Signal<> pressed;
    /// The button in the bubble, and the second one.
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
    void TakeNote() { }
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

    std::vector<Ref<Widget>> shades; // above, below, left and right of the target
    Ref<Widget> ring, finger, arrow, bubble, flash;
    Ref<Widget> roundShade, rim; // the corners around a round target, between the shades; and the wide ring that fills them
    Ref<Label> words;
    Ref<Button> btnNext, btnMsg;
    Ref<GameObject> idleKeys; // active while keys do nothing
    std::optional<GuideStep> step_;
    Ref<Widget> target_;
    Ref<Widget> pressable_; // what takes a press at the target's middle: a row of its list, or the button that it is a part of
    int32_t way_ = 0;
    std::optional<layout::Rect> hole_; // where touches pass
    bool blocks_ = false, isPaused_ = false, isRaised_ = false;
    double pulsesFrom_ = -1, flashUntil_ = -10, toldAt_ = -10, litAt_ = 0, seenAt_ = 0, foundAt_ = 0;
};

#pragma once

#include "features/tutorials/model/guidestep.h"
#include "platform/ui/widgets.h"

/// Points at one element of the screen: with a finger, an arrow, words, and if need be by keeping the player from everything else. It stays
/// on its target when that one moves.
class Spotlight : public Box {
public:
    /// With `blocks`, only the target can be touched, or nothing at all while there is none.
    void Show(const GuideStep& step, bool blocks);
    /// Nothing shows. With `blocks`, nothing can be touched either.
    void Rest(bool blocks);
    /// Lets all touches through for a while, and points at nothing.
    void Pause(bool isPaused);
    /// What it points at now, or null.
    Ref<Widget> Target() const { return hole_ && !isPaused_ ? target_ : nullptr; }

    /// The player has touched something else.
    Signal<> missed;
    /// The target was pressed.
    Signal<> pressed;
    /// The button in the bubble.
    Signal<> next;

private:
    bool Covers(glm::vec2 point) const override;
    bool IsLost() const;
    bool TakesPress() const override { return true; }
    void OnDown(const Touch&) override;
    void OnAfterFrame() override;
    void OnClickNext() { next(); }
    void OnPressed() { pressed(); }
    Ref<Widget> FindTarget() const;
    bool IsUnderAnother(const Widget& target) const;
    void Place(const layout::Rect& hole);
    void Swing();

    std::vector<Ref<Widget>> shades; // above, below, left and right of the target
    Ref<Widget> ring, finger, arrow, bubble, flash;
    Ref<Label> words;
    Ref<Button> btnNext;
    std::optional<GuideStep> step_;
    Ref<Widget> target_;
    std::optional<layout::Rect> hole_; // where touches pass
    bool blocks_ = false, isPaused_ = false;
    double missedAt_ = -10, toldAt_ = -10, since_ = 0;
};

#pragma once

#include "platform/ui/widgets.h"

/// A row of stars. Their colour depends on the step that they have reached.
class StarRow : public Widget {
public:
    int32_t Star() const { return star; }
    void Star(int32_t count);

    float starSizeW = 26;
    theme::Fill spStars = "gold coral plum sky jade"; // the colour of each step
    bool pops = false; // new stars appear with an animation; not for cells of lists

protected:
    glm::vec2 Content(float) override;
    bool Fills() const override { return false; }
    bool Changed() override;
    void Paint(theme::Painter& painter) override;
    /// The number of places for stars, and the direction in which they follow each other.
    virtual int32_t Places() const { return star; }
    virtual glm::vec2 Way() const { return { 1, 0 }; }
    void PaintSlots(theme::Painter& painter, int32_t count) const;
    /// Sets the step, from 0, which determines the colour. Steps beyond the last colour have the last colour.
    void Step(int32_t step);

    int32_t star = 0;

private:
    layout::Rect PlaceOf(int32_t index) const;
    float Growth(int32_t index) const;

    /// The index of the colour, the number of stars before the last animation, and the number of places in the last layout.
    int32_t step_ = 0, old_ = 0, seen_ = 0;
    double popped_ = -1; // when the animation of new stars began, or -1
};

enum class StarAlignment : int32_t { Horizontal, Vertical };

/// The stars of a hero's rank: `<StarImage id="stars" Grow="12"/>`.
class StarImage : public StarRow {
public:
    /// The level in the table of growth, from which the number of stars and their colour follow.
    int32_t Grow() const { return grow; }
    void Grow(int32_t level);

    StarAlignment alignment = StarAlignment::Horizontal;

protected:
    glm::vec2 Way() const override;

private:
    int32_t grow = 0;
};

/// The same, with dark places for the stars that are still missing.
class StarImageV2 : public StarRow {
public:
    int32_t Grow() const { return grow; }
    /// Shows the stars for a level in the table of growth.
    void Grow(int32_t level);
    /// The number of dark places.
    int32_t StarNumBG() const { return starNumBG; }
    void StarNumBG(int32_t count) { starNumBG = count; }
    /// Draws the empty places of the stars in grey, as for heroes that the player doesn't have.
    void SetGrey(bool value) { isGrey_ = value; }

    bool isShowBG = true;

protected:
    int32_t Places() const override { return std::max(star, isShowBG ? starNumBG : 0); }
    void Paint(theme::Painter& painter) override;

private:
    int32_t grow = 0, starNumBG = 5;
    bool isGrey_ = false;
};

/// Shows a number from 0 to 5 as stars.
class Star5Comp2 : public StarRow {
public:
    Star5Comp2() { star = 5; }
    void setNum(int32_t count) { Star(std::clamp(count, 0, 5)); }
};

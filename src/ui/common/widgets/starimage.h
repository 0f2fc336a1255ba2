#pragma once

#include "platform/ui/widgets.h"

/// Stars in a row, each in the colours of its step.
class StarRow : public Widget {
public:
    int32_t Star() const { return star; }
    void Star(int32_t count);

    float starSizeW = 26;
    theme::Fill spStars = "gold coral plum sky jade"; // the colour of each step
    bool pops = false; // a star that is new bounces in; not for cells of lists

protected:
    glm::vec2 Content(float) override;
    bool Fills() const override { return false; }
    bool Changed() override;
    void Paint(theme::Painter& painter) override;
    virtual int32_t Places() const { return star; }
    virtual glm::vec2 Way() const { return { 1, 0 }; }
    void PaintSlots(theme::Painter& painter, int32_t count) const;
    /// From 0, the first. Steps beyond the last look like the last.
    void Step(int32_t step);

    int32_t star = 0;

private:
    layout::Rect PlaceOf(int32_t index) const;
    float Growth(int32_t index) const;

    int32_t step_ = 0, old_ = 0, seen_ = 0;
    double popped_ = -1;
};

enum class StarAlignment : int32_t { Horizontal, Vertical };

/// The stars of a hero's rank: `<StarImage id="stars" Grow="12"/>`.
class StarImage : public StarRow {
public:
    /// A level of the table of growth.
    int32_t Grow() const { return grow; }
    void Grow(int32_t level);

    StarAlignment alignment = StarAlignment::Horizontal;

protected:
    glm::vec2 Way() const override;

private:
    int32_t grow = 0;
};

/// The same over dark places for the stars that are still to come.
class StarImageV2 : public StarRow {
public:
    int32_t Grow() const { return grow; }
    void Grow(int32_t level);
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

/// A plain number of up to five stars.
class Star5Comp2 : public StarRow {
public:
    Star5Comp2() { star = 5; }
    void setNum(int32_t count) { Star(std::clamp(count, 0, 5)); }
};

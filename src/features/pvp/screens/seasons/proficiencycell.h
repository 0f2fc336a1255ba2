#pragma once

#include "platform/ui/widgets.h"

struct User_pet;
struct User_pk_match;

/// A small button that shrinks while it is pressed, and calls `CB` with its index when it is released.
class MatchingBtns : public Button {
public:
    void setData(std::function<void(int32_t index)> CB) { CB_ = std::move(CB); }

    int32_t index = 0;

private:
    void OnDown(const Touch&) override;
    void OnUp(const Touch&) override;

    std::function<void(int32_t)> CB_;
};

/// Shows a player's experience with one career: the badge and the number of matches won. Buttons choose the career.
class ProficiencyCell : public Column {
public:
    /// Shows the player's experience with the hero's present career. `matches` is the player's record of matches with each career.
    void setData(Ptr<User_pet> hero, Ptr<User_pk_match> matches, const std::string& userName);
    void onClickCareer(int32_t career);

private:
    void OnCreate() override;
    void updateUI();

    Ref<Image> img, careerWoedImg;
    Ref<Label> txtName, txtWinNum;
    std::vector<Ref<MatchingBtns>> btns;
    Ptr<User_pk_match> matches_;
    Ptr<User_pet> hero_;
    int32_t career_ = 0;
    std::string userName_;
};

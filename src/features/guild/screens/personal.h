#pragma once

#include "ui/framework/lists/datalistcontroller.h"

struct Base_science_person;
struct Base_science_person_lv;

/// One of the player's personal researches.
struct GuildSciencePersonalCellVo {
    int32_t lv = 0, sort = 0;
};

/// The list of the player's personal researches in the guild.
class GuildSciencePersonalController : public TableViewList<GuildSciencePersonalCellVo> {
public:
    /// Learns the next level of a research.
    void OnClickBtnContribute(int32_t sort);

private:
    void OnEnable() override;
    void BaseInitData();
    void SetUserData();
    void Celebrate(int32_t sort);

    bool wasShown_ = false;
};

/// A research with its current and its next effect, and the button that raises it.
class GuildSciencePersonalCell : public UIDataController<GuildSciencePersonalCellVo> {
public:
    void UpdateUI() override;
    /// Plays the effect for a new level.
    void Flash();

private:
    void InitData();
    void ShowNow(int32_t lv);
    void ShowNext();
    void OnClickBtn();

    Ref<Image> imgIcon, imgCoin;
    Ref<Label> txtName, txtLv, txtProperty, txtInfo, txtCoin, txtStrength;
    Ref<Widget> effects, objFull;
    Ref<Button> btnUp;
    Ptr<Base_science_person> bsp;
    Ptr<Base_science_person_lv> bspLvNext;
};

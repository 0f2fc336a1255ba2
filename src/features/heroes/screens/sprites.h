#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class HeroModel;
class HeroPetCard;
struct HeroSpriteVO_Base;
struct User_pet;

/// A hero of the spirit spring. It is locked until the spring has reached a certain level or the player has summoned the hero.
class SpriteCellCard : public UIDataController<HeroSpriteVO_Base> {
public:
    void OnClick(const Touch&) override;

private:
    bool TakesPress() const override { return true; }
    void UpdateUI() override;

    Ref<HeroPetCard> currCard;
    Ref<Widget> tipLock;
    Ref<Label> txtLockLv;
};

/// A window with a description of such a hero.
class HeroSpriteTip : public UIViewController<Base_pet> {
private:
    void UpdateUI() override;

    Ref<HeroModel> heroModel;
    Ref<Label> txtName, txtInfo, txtGetWay;
};

/// A line of text that disappears after two seconds, even if the game is paused.
class HeroTipSys : public UIViewController<std::string> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    void OnFrame() override;

    Ref<Label> txtContent;
    double timeReset = 0;
};

/// A panel with a cell for each career. The screen that contains it fills the cells.
class AoyiSelectPanel : public Row {
public:
    std::vector<Ref<Widget>> cells;
};

/// Buttons to filter by career: `<CareerBtnManage picked="OnCareer"/>`. A table contains the careers, their names and their order. A second
/// press on a button removes the filter.
class CareerBtnManage : public Row {
public:
    Signal<int32_t> picked; // called with the chosen career, or with 0 for all

private:
    void OnStart() override;
    void Pick(int32_t career);

    std::vector<Ref<Button>> btns; // the index is the career - 1
    int32_t career_ = 0;
};

#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class HeroModel;
class HeroPetCard;
struct HeroSpriteVO_Base;
struct User_pet;

/// A hero of the spirit spring: locked until the spring's level reaches it, unless the player has it anyway.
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

/// What is known of such a hero.
class HeroSpriteTip : public UIViewController<Base_pet> {
private:
    void UpdateUI() override;

    Ref<HeroModel> heroModel;
    Ref<Label> txtName, txtInfo, txtGetWay;
};

/// A line that goes after two seconds, whatever the game does.
class HeroTipSys : public UIViewController<std::string> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    void OnFrame() override;

    Ref<Label> txtContent;
    double timeReset = 0;
};

/// A panel with a cell for each career, which whoever shows it fills.
class AoyiSelectPanel : public Row {
public:
    std::vector<Ref<Widget>> cells;
};

/// Buttons for the careers, of which the table says the name, the order and which there are: `<CareerBtnManage picked="OnCareer"/>`.
/// A second press takes the choice back.
class CareerBtnManage : public Row {
public:
    Signal<int32_t> picked; // a career, or 0 for all

private:
    void OnStart() override;
    void Pick(int32_t career);

    std::vector<Ref<Button>> btns; // by career, from 1
    int32_t career_ = 0;
};

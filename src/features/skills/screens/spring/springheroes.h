#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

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

#pragma once

#include "data/base/fwdrows.h"
#include "features/skills/model/spring.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class SlideUpLV;
class Sparks;

/// The screen of the spirit spring, into which the player pours spirit and gold. Its levels bring heroes, or cards of heroes whom the
/// player has already.
class HeroSprite : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterHide() override;
    void ShowHeroes();
    void OnRecordsChanged() override { ShowHeroes(); }
    void updataUI();
    void ShowTexts();
    Ptr<struct HeroSpriteVO_Base> NextHero() const;
    void ShowGift();
    void mathNextPro();
    void mathAllPro();
    void ShowCosts();
    void upDataWater(float fill);
    void Celebrate();
    void Level(float fill);
    void delay();
    void onClickSprite(int32_t num);
    void Poured(int32_t num, const std::vector<int32_t>& summoned, const json::object& reply);

    std::vector<Ref<Label>> txtNext, txtAll; // the rows for health, attack, armour and magic
    Ref<Label> txtReikiL, txtGoldL, txtReikiR, txtGoldR, txtNameLv, txtEXP, txtGift;
    Ref<Widget> air, water; // the two parts of the basin; their heights always fill it together
    Ref<Widget> next, all; // the attributes that the next level adds, and those that all levels so far have given
    Ref<CommonCell> gift;
    Ref<SlideUpLV> slide;
    Ref<List> heroes;
    Ref<Sparks> EffLvUpRES, EffClickRES;
    std::vector<Ref<Button>> buttons; // for pouring once, and ten times

    Ptr<Base_reiki> nextBD; // null at the highest level
    SpringCost ten_; // the price of pouring ten times
    /// The state of the spring that the screen showed before, and the last level that a message has announced.
    int32_t oldExp = 0, oldLv = 0, toldLv_ = 0;
    float oldFnum = -1; // the present height of the water, from 0 to 1
    /// `isAwake`: the screen has just opened, so the water doesn't move. `isTween`: the water is rising. `isSprite` is false while the
    /// effects for a new level are shown.
    bool isAwake = true, isTween = false, isSprite = true;
    Ptr<Base_pet> bp; // the new hero whom the last pouring has brought, or null
    std::string cards_; // the cards that it has brought, if no hero
};

#pragma once

#include "data/tables/fwd.h"
#include "features/skills/model/spring.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class SlideUpLV;
class Sparks;

/// The spirit spring: the player pours spirit and gold into it. Its levels bring heroes, or cards of those who are here.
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

    std::vector<Ref<Label>> txtNext, txtAll; // life, attack, armour, magic
    Ref<Label> txtReikiL, txtGoldL, txtReikiR, txtGoldR, txtNameLv, txtEXP, txtGift;
    Ref<Widget> air, water; // they share the basin
    Ref<Widget> next, all; // what the next level adds, and what all levels until now have added
    Ref<CommonCell> gift;
    Ref<SlideUpLV> slide;
    Ref<List> heroes;
    Ref<Sparks> EffLvUpRES, EffClickRES;
    std::vector<Ref<Button>> buttons; // once, ten times

    Ptr<Base_reiki> nextBD; // null at the highest level
    SpringCost ten_;
    int32_t oldExp = 0, oldLv = 0, toldLv_ = 0;
    float oldFnum = -1;
    bool isAwake = true, isTween = false, isSprite = true;
    Ptr<Base_pet> bp; // whom the last pouring brought
    std::string cards_; // and the cards that it brought
};

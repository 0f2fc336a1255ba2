#pragma once

#include "features/heroes/model/herostarinfo.h"
#include "features/heroes/model/petstarport.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CommonCell;
class HeroPetCardInfo;

/// What two, four and six parts of a hero give together; what so many parts have reached is lit.
std::string SetTexts(const Base_pet& hero, int32_t worn, std::string_view between);

/// A set of star parts.
class TipHeroStarGroupInfo : public UIViewController<HeroStarPropertyCellVO> {
private:
    void UpdateUI() override;

    Ref<HeroPetCardInfo> card;
    Ref<Label> txtName, txtWorn, txtProperty, txtGetWay;
};

/// A star part: what it gives, and what can be done with it.
class TipHeroStarInfo : public UIViewController<TipHeroStarInfoVO> {
private:
    void UpdateUI() override;
    void OnClickEquip();
    void OnClickRefine();

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtInfo, txtSet;
    Ref<AttributeRows> values;
    Ref<Widget> buttons;
    Ref<Button> btnEquip, btnRefine;
};

#pragma once

#include "features/heroes/model/herostarinfo.h"
#include "features/heroes/model/petstarport.h"
#include "ui/framework/views/uiviewcontroller.h"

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

/// One star part, with the buttons for what can be done with it.
class TipHeroStarEquipInfo : public UIDataController<TipHeroStarInfoVO> {
public:
    enum Buttons : int32_t { Down, Put, Change, None };
    void setData(const Ptr<TipHeroStarInfoVO>& vo, Buttons type, std::function<void()> closeCB);

private:
    void UpdateUI() override;
    void setTxtPro();
    void setBtnType();
    void onClcikApi();
    void OnClickRefine();

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtProperty, txtPos, txtProBase, txtFightCall;
    Ref<Button> btnEquip, btnRefine;
    Ref<Widget> isEquipObj;
    Buttons type_ = None;
    std::function<void()> closeCB_;
};

/// A star part; one from the bag stands beside the one that is worn in its place.
class TipHeroStarInfo : public UIViewController<TipHeroStarInfoVO> {
private:
    void UpdateUI() override;

    Ref<TipHeroStarEquipInfo> leftTip, rightTip;
};

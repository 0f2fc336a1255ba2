#pragma once

#include "data/heroes/herostarinfo.h"
#include "data/heroes/starpartsport.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class HeroPetCardInfo;

/// Returns the effects of two, four and six parts of a hero. Those that are active with `worn` parts are highlighted.
std::string TextsOfSet(const Base_pet& hero, int32_t worn, std::string_view between);

/// A window that explains a set of star parts.
class TipHeroStarGroupInfo : public UIViewController<HeroStarPropertyCellVO> {
private:
    void UpdateUI() override;

    Ref<HeroPetCardInfo> card;
    Ref<Label> txtName, txtWorn, txtProperty, txtGetWay;
};

/// The description of a star part, with buttons for the possible actions.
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

/// A window that explains a star part. For a part in the bag, the one that is worn in its place is shown beside it.
class TipHeroStarInfo : public UIViewController<TipHeroStarInfoVO> {
private:
    void UpdateUI() override;

    Ref<TipHeroStarEquipInfo> leftTip, rightTip;
};

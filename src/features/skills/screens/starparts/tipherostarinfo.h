#pragma once

#include "features/heroes/model/herostarinfo.h"
#include "features/heroes/model/petstarport.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;

/// What tips for star parts have in common: the hero to whose set a part belongs, and what two, four and six of them give together.
class TipHeroStarInfoParent : public UIDataController<HeroStarPropertyCellVO> {
protected:
    void UpdateUI() override;
    virtual void setIcon();
    virtual std::string Title() const;

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtProperty, txtGetWay;
};

/// One star part, with the buttons for what can be done with it.
class TipHeroStarEquipInfo : public TipHeroStarInfoParent {
public:
    enum Buttons : int32_t { Down, Put, Change, None };
    void setData(const Ptr<TipHeroStarInfoVO>& vo, Buttons type, std::function<void()> closeCB);

private:
    void UpdateUI() override;
    void setIcon() override;
    std::string Title() const override;
    void setTxtPro();
    void setBtnType(Buttons type);
    void onClcikApi();
    void OnClickRefine();

    Ref<Label> txtPos, txtProBase, txtFightCall;
    Ref<Button> btnEquip, btnRefine;
    Ref<Widget> isEquipObj;
    Ptr<TipHeroStarInfoVO> vo_;
    Buttons type_ = None;
    std::function<void()> closeCB_;
};

/// A star part; one from the bag stands beside the one that is worn in its place.
class TipHeroStarInfo : public UIViewController<TipHeroStarInfoVO> {
private:
    void UpdateUI() override;

    Ref<TipHeroStarEquipInfo> leftTip, rightTip;
};

/// A whole set.
class TipHeroStarGroupInfo : public UIViewController<HeroStarPropertyCellVO> {
private:
    void UpdateUI() override { tip->Data(data); }

    Ref<TipHeroStarInfoParent> tip;
};

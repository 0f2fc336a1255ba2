#pragma once

#include "platform/ui/widgets.h"

class AttributeRows;
class CommonCell;
class Countdown;
class Star5Comp2;
struct Base_ride_exp;
struct RideListCell_VO;
struct User_ride;

/// The panel with the description of a mount, and buttons to raise its level, to ride it, or to get it.
class RideInfoPanelV2 : public Column {
public:
    void SetData(Ptr<RideListCell_VO> vo);
    void UpdateUI();

private:
    void OnCreate() override;
    void OnChangItem(std::vector<int32_t>) { UpdateUI(); }
    Ptr<User_ride> Hatched() const;
    void SetProperty();
    void ShowCost();
    void setGrade();
    void setLvUp();
    void ShowExp();
    void ShowTop();
    void onClickLvUpRide();
    void OnRaised();
    void onPutOrDown();
    void OnClickGetWay();
    void OnClickBuy();
    void OnClickForm();
    void OnClickCompose();

    Ref<Label> txtName, txtInfo, txtPower, txtLv, txtExp, txtAward, txtGetWay, txtToggle, txtPieces, txtHatch;
    Ref<Countdown> hatchTime; // the countdown in the label txtHatch
    Ref<Bar> slide;
    Ref<Widget> slideObj, panelLock, panelOpen, costObj, rare, qualityImg, oneKeyRow, powerRow;
    Ref<Button> btnLvUp, btnPut, btnDown, btnGetWay, btnBuy, btnForm, btnCompose;
    Ref<Star5Comp2> stars;
    Ref<CommonCell> cellAward;
    Ref<Toggle> oneKeyToggle;
    Ref<AttributeRows> txtPros;

    Ptr<RideListCell_VO> vo_;
    Ptr<Base_ride_exp> bexp_; // the row of the next step of growth, or null after the last one
    int32_t effTime_ = 0; // server time of the last effect
};

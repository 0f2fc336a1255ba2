#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class RideInfo;
class RideModel;
struct Base_ride;

/// A mount that is offered for pearls.
struct BuyRideVo {
    Ptr<Base_ride> ride;
    std::function<void(Ptr<Base_ride>)> OnSucceed = {};
    std::function<void(Ptr<Base_ride>)> OnCostNotEnough = {}; // called in place of the usual notice
};

/// Shows what a mount can do, and sells it.
class TipRideBuyController : public UIViewController<BuyRideVo> {
private:
    void UpdateUI() override;
    void ShowSkill();
    void OnClickBtnBuyRide();
    void OnClickBtnClose();
    void onPointerClickDownSkillIcon();
    void OnHideSkillComCellTip();
    void OnBeforeHide() override { OnHideSkillComCellTip(); } // the finger may still be on the skill

    Ref<RideInfo> rideInfo;
    std::vector<Ref<Label>> txtProperty, txtValue;
    std::vector<Ref<Bar>> slidProperty;
    Ref<Label> txtSkillName, txtSkillInfo, txtSpar;
    Ref<Image> skillIcon;
    Ref<Widget> skillRow;
};

/// Presents a mount that the player has just got.
class Tip_GetRide : public UIViewController<Base_ride> {
private:
    void OnStart() override;
    void UpdateUI() override;

    Ref<RideModel> ride;
    Ref<Label> txtName;
};

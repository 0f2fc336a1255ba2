#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class RideInfo;
class RideModel;
struct Base_ride;

/// The argument of the window that sells a mount for pearls.
struct BuyRideVo {
    Ptr<Base_ride> ride;
    std::function<void(Ptr<Base_ride>)> OnSucceed = {};
    std::function<void(Ptr<Base_ride>)> OnCostNotEnough = {}; // if set, called instead of showing the usual notice
};

/// A window that shows the attributes of a mount and sells it.
class TipRideBuyController : public UIViewController<BuyRideVo> {
private:
    void UpdateUI() override;
    void ShowSkill();
    void OnClickBtnBuyRide();
    void OnClickBtnClose();
    void onPointerClickDownSkillIcon();
    void OnHideSkillComCellTip();
    // closes the skill's description, in case the player is still holding the skill
    void OnBeforeHide() override { OnHideSkillComCellTip(); }

    Ref<RideInfo> rideInfo;
    std::vector<Ref<Label>> txtProperty, txtValue;
    std::vector<Ref<Bar>> slidProperty;
    Ref<Label> txtSkillName, txtSkillInfo, txtSpar;
    Ref<Image> skillIcon;
    Ref<Widget> skillRow;
};

/// A window that presents a new mount.
class Tip_GetRide : public UIViewController<Base_ride> {
private:
    void OnStart() override;
    void UpdateUI() override;

    Ref<RideModel> ride;
    Ref<Label> txtName;
};

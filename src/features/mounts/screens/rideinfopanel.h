#pragma once

#include "ui/common/widgets/attributerows.h"
#include "ui/framework/cells/dressupcomcell.h"

class CostRow;
class Star5Comp2;
struct Base_ride;
struct RideListCell_VO;
struct User_ride;

/// The attributes of a mount, now and at the next level.
class RidePropPanel : public AttributeRows {
public:
    void setData(const Ptr<User_ride>& ride);
};

/// The icon of a mount. It is grey if the player doesn't have the mount.
class RideComCell : public DressUpComCell<Base_ride> {
public:
    std::function<void(Ref<RideComCell>)> onClick;

protected:
    void UpdateUI() override;
    void OnClickCommonCell(Ref<CommonCell> clicked) override;
};

/// The icon of a mount, with its name, its level and its description.
class RideInfo : public UIDataController<Base_ride> {
private:
    void UpdateUI() override;

    Ref<RideComCell> rideComCell;
    Ref<Label> txtRideName, txtRideInfo;
};

/// The window in which the player buys a mount, raises its level, and lets it grow into its next form.
class RideInfoPanel : public UIViewController<RideListCell_VO> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void OnRidesChanged();
    void ShowMain(std::string_view text, const std::string& costs);
    void onClickBuyRide();
    void onPutOrDown();
    void ApiUpLvRide();
    void ApiUpGradeApi();
    void ApiBuyRide();
    void Send(const std::string& name, bool isLevel);

    Ref<Label> txtName, txtLv, txtType, txtInfo, txtTitle, txtNoBuyInfo;
    Ref<Button> btnBuy, btnPut, btnDown;
    Ref<CostRow> cellList;
    Ref<Star5Comp2> starM;
    Ref<RidePropPanel> propertyCell;
    int32_t needCoin_ = 0, needFood_ = 0;
};

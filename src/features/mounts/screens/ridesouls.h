#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/pagemanage.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct User_ride;
struct User_ride_beast;

/// A place for a soul, an item that improves the mount. Each place is unlocked at a certain grade of the mount.
class RideSoulPointCell : public Box {
public:
    /// `grade` is the grade at which the place is unlocked. `soul` is null for an empty place.
    void setData(int32_t grade, bool isOpen, const Ptr<User_ride_beast>& soul);

private:
    Ref<Label> txtLv;
    Ref<Widget> lockObj;
    Ref<CommonCell> iconParent;
};

/// The panel with the souls that a mount uses, and those in the bag.
class RideEquipPanel : public Column {
public:
    void setData(const Ptr<User_ride>& data);

private:
    void OnCreate() override;
    void OnSoulsChanged();
    void DrawPage();
    void initEquipStar();

    std::vector<Ref<RideSoulPointCell>> starCellTagers;
    Ref<List> itemCont;
    Ref<PageManage> pages;
    Ref<Label> txtNone;

    Ptr<User_ride> userRide_;
};

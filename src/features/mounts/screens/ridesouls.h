#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/pagemanage.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
struct User_ride;
struct User_ride_beast;

/// A place for a soul. It opens when the mount has reached a grade.
class RideSoulPointCell : public Box {
public:
    /// `grade` is what it asks for; the soul is null for an empty place.
    void setData(int32_t grade, bool isOpen, const Ptr<User_ride_beast>& soul);

private:
    Ref<Label> txtLv;
    Ref<Widget> lockObj;
    Ref<CommonCell> iconParent;
};

/// The souls that a mount carries, and those in the bag.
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

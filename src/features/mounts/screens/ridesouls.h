#pragma once

#include "ui/framework/lists/tableview.h"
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
    static constexpr int32_t perPage = 16;

    void OnCreate() override;
    void OnSoulsChanged();
    void initEquipStar();
    void updataPage();
    void OnClickPage(int32_t by);
    int32_t Pages() const;

    std::vector<Ref<RideSoulPointCell>> starCellTagers;
    Ref<List> itemCont;
    Ref<Button> btnLeft, btnRight;
    Ref<Label> txtPage, txtNone;

    Ptr<User_ride> userRide_;
    std::vector<Ptr<User_ride_beast>> listData_;
    int32_t page_ = 0;
};

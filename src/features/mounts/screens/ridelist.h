#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class RedNodeController;
class RidePort;
struct Base_ride;
struct User_ride;

/// A mount as the list shows it. Those that the player doesn't have are listed once, with their first form.
struct RideListCell_VO {
    RideListCell_VO() = default;
    explicit RideListCell_VO(const Ptr<Base_ride>& dataBase, bool isSelect = false);
    /// The player has it, and it has hatched.
    bool IsOpen() const;

    Ptr<User_ride> dataUser; // null for a mount that the player doesn't have
    Ptr<Base_ride> dataBase;
    bool isSelect = false;
    bool isRide = false; // the main role sits on it
};

/// All mounts: the ridden one, the player's others, then those that are still to be had. A click selects a mount, and all forms of
/// its kind light up.
class RideListView : public TableView {
public:
    using Select = std::function<void(Ptr<RideListCell_VO>)>;

    /// Lists the mounts anew. The selected one stays selected.
    void setData(Select selectCB);
    /// Selects a mount by its row, if it is in the list.
    void Choose(int32_t ride);

    /// The mounts in the order of the list.
    static std::vector<Ptr<RideListCell_VO>> Entries(const RidePort& port);

private:
    void OnCreate() override;
    void OnPick(int32_t row);
    void Show_(const Ptr<RideListCell_VO>& vo);

    std::vector<Ptr<RideListCell_VO>> dataList_;
    Ptr<RideListCell_VO> currSelect_;
    Select selectCB_;
};

class RideListCell : public UIDataController<RideListCell_VO> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtLv;
    Ref<Widget> rideingObj, selectObj, lockObj;
    Ref<RedNodeController> redNode;
};

#pragma once

#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class RedNodeController;
class RidePort;
struct Base_ride;
struct User_ride;

/// An entry in the list of mounts. Of mounts that the player doesn't have, only the first form is listed.
struct RideListCell_VO {
    RideListCell_VO() = default;
    explicit RideListCell_VO(const Ptr<Base_ride>& dataBase, bool isSelect = false);
    /// Returns whether the player has the mount and it has hatched.
    bool IsOpen() const;

    Ptr<User_ride> dataUser; // null if the player doesn't have the mount
    Ptr<Base_ride> dataBase;
    bool isSelect = false;
    bool isRide = false; // whether the main role rides this mount
};

/// The list of all mounts: first the one that the main role rides, then the player's others, then those that he doesn't have. A click
/// selects a mount and highlights all forms of it.
class RideListView : public TableView {
public:
    using Select = std::function<void(Ptr<RideListCell_VO>)>;

    /// Updates the list, and keeps the selection.
    void setData(Select selectCB);
    /// Selects a mount by its id, if it is in the list.
    void Choose(int32_t ride);

    /// Returns the player's mounts, and the first form of each kind that he doesn't have, in the order of the list.
    static std::vector<Ptr<RideListCell_VO>> Entries(const RidePort& port);

private:
    void OnCreate() override;
    void OnPick(int32_t row);
    void SelectEntry(const Ptr<RideListCell_VO>& vo);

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

#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class TowerLayerView;
struct Base_copyActivityTower;

// What comes of climbing the tower: boxes that wait to be opened, and the floors that unlock something.

namespace TowerUI {

/// A box with one prize in it.
struct TowerBoxResVo {
    std::string award;
    bool isOpened = false, isPlayAnim = false; // the latter until the opening was shown
};

class TowerCell_BoxRes : public Cell {
public:
    void Show(const Any& given) override;

private:
    void onClickOpen();
    void playOpenAnim();

    Ref<Widget> cont, box; // the prize; the closed box
    Ref<CommonCell> cell;
    Ptr<TowerBoxResVo> vo;
};

/// Opens all boxes that came with a reward. It opens with their awards. Whoever leaves at once sees them first.
class TipTowerOpenBox : public UIViewController<std::string> {
private:
    void UpdateUI() override;
    void OnBackKey() override { OnClickClose(); }
    void OnClickOpenAll();
    void OnClickClose();
    void GetAward();
    void Leave();

    Ref<List> boxCell;
    Ref<Button> btnOpen;
    std::vector<Ptr<TowerBoxResVo>> boxes_;
    bool isClose = false; // they are open: the next press leaves
};

/// A floor with the mounts that it unlocks, and with its box.
class TowerCell_UnLockRes : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_layer;
    Ref<CellItemList> rideList, itemList;
    Ref<Widget> getImg, txt_tip;
};

/// All floors that unlock something, beside those around the player, on which friends stand.
class TipTowerUnLock : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void ShowFloors(const json::object& ranking);

    Ref<TowerLayerView> floors;
    Ref<List> tableView;
};

}

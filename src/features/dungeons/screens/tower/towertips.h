#pragma once

#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
class TowerLayerView;
struct Base_copyActivityTower;

// Two windows of the tower: one with boxes to open, and one with the floors that unlock something.

namespace TowerUI {

/// A box with a single prize.
struct TowerBoxResVo {
    std::string award;
    bool isOpened = false, isPlayAnim = false; // isPlayAnim: whether the animation of the opening must still be played
};

class TowerCell_BoxRes : public Cell {
public:
    void Show(const Any& given) override;

private:
    void onClickOpen();
    void playOpenAnim();

    Ref<Widget> cont, box; // cont: the prize; box: the closed box
    Ref<CommonCell> cell;
    Ptr<TowerBoxResVo> vo;
};

/// A window in which the player opens all boxes of a reward at once. The argument is an award text with the content. If the player closes
/// the window while the boxes are still closed, they open, and the window stays for a moment to show the prizes.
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
    bool isClose = false; // whether the boxes are open, so that the next press closes the window
    ClickGuard guard_ { 1 };
};

/// A floor with the mounts that it unlocks, and its box.
class TowerCell_UnLockRes : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txt_layer;
    Ref<CellItemList> rideList, itemList;
    Ref<Widget> getImg, txt_tip;
};

/// A window with all floors that unlock something. Beside them are the floors around the player, with friends who have reached them.
class TipTowerUnLock : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void ShowFloors(const json::object& ranking);

    Ref<TowerLayerView> floors;
    Ref<List> tableView;
};

}

#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/datalistcontroller.h"

class BagItemInfoCell;
class TabController;

/// One entry of the bag: an item, equipment, a hero with cards, or a rune.
struct Cell_BagItemVO {
    Any data;
    bool isSelect = false;
    int32_t selectType = 0; // the page it belongs to
    int32_t index = 0; // its position there
};

/// The bag: what the player owns on four pages, and beside it what can be done with the selected thing.
class Panel_Bag : public GridDataListController<Cell_BagItemVO> {
public:
    static Ref<Panel_Bag> instance();
    /// Shows a page from 1 to 4. What was selected there stays selected; if it is gone, what lies in its place now.
    void funcBag(int32_t page);
    void onChang() { funcBag(currPage); }
    Any LeftWith() const override { return currSelectVo; }

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnAfterShow() override { UpdateRed(); }
    void OnAfterHide() override;
    void OnRecordsChanged() override;
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;

    void OnTab(int32_t index) { funcBag(index + 1); }
    void SelectAgain(const Ptr<Cell_BagItemVO>& before);
    void onClickCellCB(const Ptr<Cell_BagItemVO>& entry);
    void OnClickSell(Any record);
    void Listen(bool isOn);
    static void UpdateRed();

    Ref<TabController> tabCont;
    Ref<BagItemInfoCell> infoCell;
    int32_t currPage = 1;
    bool isAwake = true; // until the list was drawn once
    Ptr<Cell_BagItemVO> currSelectVo, left; // left was selected when the player went elsewhere, until its page shows again
};

/// A cell of the bag. A button on it summons a hero or combines pieces once there are enough.
class Cell_BagItem : public UIDataController<Cell_BagItemVO> {
public:
    std::function<void(const Ptr<Cell_BagItemVO>&)> callBack;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    /// The text of the button, or 0 if nothing can be made of this.
    int32_t ActionOf(const Any& record) const;
    void OnClickAction();
    void Summon(int32_t pid);

    Ref<CommonCell> cell;
    Ref<Widget> selectNormal, selectStone, putOn;
    Ref<Button> btnCall;
};

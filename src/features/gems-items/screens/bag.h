#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/datalistcontroller.h"

class BagItemInfoCell;
class TabController;

/// An entry of the bag: an item, a piece of equipment, a hero with cards, or a rune.
struct Cell_BagItemVO {
    Any data;
    bool isSelect = false;
    int32_t selectType = 0; // the page on which the entry is
    int32_t index = 0; // the entry's position on the page
};

/// The screen with the player's bag. It has four pages, and shows details and buttons for the selected entry.
class Panel_Bag : public GridDataListController<Cell_BagItemVO> {
public:
    static Ref<Panel_Bag> instance();
    /// Shows a page from 1 to 4. The same entry as before stays selected; if it is gone, the one in its old place is selected.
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
    bool isAwake = true; // true until the list has been drawn once
    // `left`: the entry that was selected when the player went to another screen; null after its page was shown again.
    Ptr<Cell_BagItemVO> currSelectVo, left;
};

/// A cell of the bag. Its button summons a hero or combines pieces, if the player has enough of them.
class Cell_BagItem : public UIDataController<Cell_BagItemVO> {
public:
    std::function<void(const Ptr<Cell_BagItemVO>&)> callBack;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    /// Returns the id of the button's text, or 0 if there is nothing to summon or combine.
    int32_t ActionOf(const Any& record) const;
    void OnClickAction();
    void Summon(int32_t pid);

    Ref<CommonCell> cell;
    Ref<Widget> selectNormal, selectStone, putOn;
    Ref<Button> btnCall;
};

#pragma once

#include "data/equipment/order.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/pagemanage.h"
#include "ui/framework/views/uiviewcontroller.h"

class DropDown;
class EquipDataListController;
class TabController;
struct EquipSystemVo;
struct User_equip;
struct User_pet;

/// The data of a page with a hero's spare equipment.
struct EquipBagSelectVo {
    Ref<EquipDataListController> equipList; // the slots of the hero, or null
    Ptr<User_pet> up; // the hero whose spare equipment is listed
    Ptr<EquipSystemVo> orderVO; // the piece to select first, or null; reset once it is shown
};

/// One cell of such a page.
struct EquipBagSelectCellVo {
    Ptr<User_equip> ue; // null for an empty cell
    EquipMark type = EquipMark::None;
    bool isSelect = false;
};

/// A cell with a piece of equipment. Marks say whether the piece is better than the worn one.
class EquipBagSelectCell : public UIDataController<EquipBagSelectCellVo> {
public:
    /// Selects the piece, as if the player had clicked it.
    void OnClickBtn();

    std::function<void(Ptr<EquipBagSelectCellVo>)> OnClickEquip;

protected:
    void OnCreate() override;
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Widget> obj_select, img_str, img_canEquip;
};

/// A list of equipment in pages of twenty cells. Unless a subclass changes that, it lists a hero's spare equipment, and a click compares a
/// piece with the worn one: `<EquipBagSelect id="equip"/>`, then `equip->Data(New<EquipBagSelectVo>(slots, hero))`.
class EquipBagSelectController : public UIDataController<EquipBagSelectVo> {
public:
    /// Selects whether types of equipment are chosen by tabs or by a drop-down list. Templates without the drop-down list keep the tabs.
    void setType(bool isShowTabCtrl);
    /// Shows the first page of the hero's equipment.
    void InitPage();
    /// Draws the present page again, after equipment has changed.
    void UpdateCurStatus();

    /// Handler of the tabs: lists only equipment of one type.
    virtual void OnClickSelectEquips(int32_t part);
    /// Handler of the drop-down list: lists one type of equipment first. The first option, "All", sorts by quality instead.
    void onChangDropDown(int32_t option);
    /// Opens the tip that compares equipment for a piece that the hero wears.
    void OnClickEquipCell(Ptr<User_equip> worn);
    /// Draws the list again with its present data.
    void Redraw() { UpdateUI(); }

    /// Emitted when the player has selected a slot on a hero's equipment page. Lists then show that type of equipment. The argument is its
    /// position in the drop-down list, not counting "all".
    static Signal<int32_t>& SelectEquipEvent();

    std::function<void(Ptr<EquipBagSelectCellVo>)> OnClickBageEquipCell;
    std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t)> OnEquipNewWeapon; // called after the comparison tip has put on a piece

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;

    virtual EquipOrder::Pieces SetListData() const;
    virtual EquipOrder::Infos SortEquips(const EquipOrder::Pieces& list) const;
    /// Called with the entries of a page before it is drawn.
    virtual void SetLIstInfo(std::span<const EquipsDisplayInfo>) { }
    virtual void SetVo(EquipBagSelectCellVo& vo, const EquipsDisplayInfo& info) const;
    virtual void OnClickBagEquipCell(Ptr<EquipBagSelectCellVo> vo);

    /// Shows the page with that piece, or the first one if there is none.
    void ShowPageOf(int32_t piece);
    /// Draws the present page again.
    void SetCurPageEquips() { pages->Redraw(); }
    EquipOrder::Infos All() const { return pages->All<EquipsDisplayInfo>(); }

    int32_t curSelectType = -1; // the type of equipment that is listed, as the tabs count them; -1 for all types

private:
    /// Reads the list of pieces again, and shows the first page or the present one.
    void Refresh(bool isFirstPage = false);
    void DrawPage();
    void SelectEquipShowHandle(int32_t part);
    void ShowChoice(int32_t option);
    void Turn(const User_equip& piece);

    Ref<TabController> tabController;
    Ref<DropDown> dropDown;
    Ref<Widget> trans_container;
    Ref<PageManage> pages;
    std::string pref_cell = "EquipBagSelectCell"; // the template of the cells
    std::vector<Ref<EquipBagSelectCell>> listCells;
    bool isShowTabCtrl = true, isInitSort = false, isSetting_ = false;
    int32_t currSortType = 0; // the type that the drop-down list puts first, counted from 0 without "All"
};

#pragma once

#include "features/equipment/model/equiporder.h"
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

/// What a page of equipment belongs to.
struct EquipBagSelectVo {
    Ref<EquipDataListController> equipList; // the places of the hero, or null
    Ptr<User_pet> up; // whose spare equipment is listed
    Ptr<EquipSystemVo> orderVO; // the piece to begin with; forgotten once it is shown
};

/// One place of such a page.
struct EquipBagSelectCellVo {
    Ptr<User_equip> ue; // null for an empty place
    EquipMark type = EquipMark::None;
    bool isSelect = false;
};

/// A piece with marks: whether it is better than the worn one.
class EquipBagSelectCell : public UIDataController<EquipBagSelectCellVo> {
public:
    /// Chooses the piece, as if the player had clicked it.
    void OnClickBtn();

    std::function<void(Ptr<EquipBagSelectCellVo>)> OnClickEquip;

protected:
    void OnCreate() override;
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Widget> obj_select, img_str, img_canEquip;
};

/// Equipment in pages of twenty. As it is, it lists the spare equipment of a hero, and a click compares a piece with the worn
/// one: `<EquipBagSelect id="equip"/>`, then `equip->Data(New<EquipBagSelectVo>(slots, hero))`.
class EquipBagSelectController : public UIDataController<EquipBagSelectVo> {
public:
    /// Chooses by tabs or by a drop-down list. A page without the list keeps its tabs.
    void setType(bool isShowTabCtrl);
    /// Shows the first page of the hero's equipment.
    void InitPage();
    /// Draws the same page anew, after equipment has changed.
    void UpdateCurStatus();

    virtual void OnClickSelectEquips(int32_t part);
    void onChangDropDown(int32_t option);
    void OnClickEquipCell(Ptr<User_equip> worn);
    /// Redraws on the present data.
    void Redraw() { UpdateUI(); }

    /// A place of a hero's equipment page was chosen, by its position in the drop-down list without "all". Lists show that type.
    static Signal<int32_t>& SelectEquipEvent();

    std::function<void(Ptr<EquipBagSelectCellVo>)> OnClickBageEquipCell;
    std::function<void(Ptr<User_equip>, Ptr<User_pet>, int32_t)> OnEquipNewWeapon; // after the compare tip put a piece on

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

    /// Turns to the page with that piece, or to the first one.
    void ShowPageOf(int32_t piece);
    /// Draws the page again.
    void SetCurPageEquips() { pages->Redraw(); }
    EquipOrder::Infos All() const { return pages->All<EquipsDisplayInfo>(); }

    int32_t curSelectType = -1;

private:
    /// Lists the pieces anew, from the first page or from the present one.
    void Refresh(bool isFirstPage = false);
    void DrawPage();
    void SelectEquipShowHandle(int32_t part);
    void ShowChoice(int32_t option);
    void Turn(const User_equip& piece);

    Ref<TabController> tabController;
    Ref<DropDown> dropDown;
    Ref<Widget> trans_container;
    Ref<PageManage> pages;
    std::string pref_cell = "EquipBagSelectCell"; // the template of its cells
    std::vector<Ref<EquipBagSelectCell>> listCells;
    bool isShowTabCtrl = true, isInitSort = false, isSetting_ = false;
    int32_t currSortType = 0;
};

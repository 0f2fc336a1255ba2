#pragma once

#include "data/gems-items/bagselect.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/pagemanage.h"

class CommonCell;
class DropDown;
class EquipBagSelectController;
class TabController;

/// A small bag beside a hero. One page lists spare equipment, the others items and fragments, twenty at a time: `<BagSelect id="bag"/>`.
class BagSelectPanel : public Column {
public:
    const Ref<EquipBagSelectController>& equip() const { return contEquip; }
    /// Lists the player's things of one kind, from the first page or from the present one.
    void funcBag(int32_t type, bool isFirstPage = false);
    /// Opens the page for equipment.
    void ShowEquipment();

private:
    void OnCreate() override;
    void OnEnable() override;
    void initDown();
    void DrawPage();

    void OnTab(int32_t index);
    void OnChangDropDownItem() { OnChangDropDown(dropDownItem); }
    void OnChangDropDownEquipClip() { OnChangDropDown(dropDownEquipClip); }
    void OnChangDropDown(const Ref<DropDown>& choice);
    void onChangeValue();

    Ref<EquipBagSelectController> contEquip;
    Ref<Widget> contItem, itemParent;
    Ref<PageManage> pages;
    Ref<TabController> tabCtrl;
    Ref<DropDown> dropDownItem, dropDownEquipClip;
    std::vector<Ref<CommonCell>> listCell;
    int32_t type = bagselect::Everything;
    bool reset = false; // something changed while the panel was hidden
};

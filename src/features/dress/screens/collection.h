#pragma once

#include "data/fights/property.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/datalistcontroller.h"

/// A costume or mount in the collection.
struct CollectionAttributeCellVo {
    int32_t id = 0; // the id of a costume's family, or of a mount's row
    std::string name;
    Any row;
    std::string attribute; // the attributes, as text from the table
    bool isCollected = false, isSelect = false;

    /// Returns the attributes as texts such as "Health:20".
    std::vector<std::string> Lines() const;
};

/// The collection of costumes or of mounts, with the attributes that they give to all heroes. With the argument 1 it shows mounts,
/// otherwise costumes.
class CollectionAttribute : public GridDataListController<CollectionAttributeCellVo> {
private:
    void OnBeforeShow() override;
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;
    void OnClickBtn(int32_t index);
    void ListCostumes();
    void ListMounts();
    void SelectItem(const Ptr<CollectionAttributeCellVo>& item);
    void ShowLines(const std::vector<std::string>& lines);

    Ref<class TabController> tabs;
    Ref<Label> txt_right_tip, txt_left_tip, txt_no, txt_slider;
    Ref<Bar> img_slider;
    Ref<Widget> PropertyContent;
    Property sum;
    int32_t collected = 0, all = 0;
};

class CollectionAttributeCell : public UIDataController<CollectionAttributeCellVo> {
public:
    std::function<void(const Ptr<CollectionAttributeCellVo>&)> action;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void OnClickBtn();

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_property;
    Ref<Widget> obj_select;
};

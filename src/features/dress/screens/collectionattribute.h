#pragma once

#include "data/base/property.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class TabController;

/// A costume or a mount that can be collected, and what it gives every hero.
struct CollectionAttributeCellVo {
    int32_t id = 0; // of a family of costumes, or of a mount
    std::string name;
    Any icon; // its row
    std::string attribute;
    bool isCollected = false, isSelect = false;

    Property Gives() const;
};

class CollectionAttributeCell : public UIDataController<CollectionAttributeCellVo> {
private:
    void UpdateUI() override;

    Ref<Label> txt_name, txt_property;
    Ref<CommonCell> cell;
    Ref<Widget> obj_select;
};

/// What the player's collection of costumes and mounts gives every hero. Opens with the number of a tab.
class CollectionAttribute : public UIViewController<> {
public:
    using Items = std::vector<Ptr<CollectionAttributeCellVo>>;

    static Items Costumes();
    static Items Mounts();
    /// Returns the sum of what the player has collected.
    static Property Sum(const Items& items);

private:
    void OnBeforeShow() override;
    void OnClickBtn(int32_t index);
    void OnPick(int32_t row);
    void ShowLines(const Property& given);

    Ref<TabController> tab;
    Ref<TableView> tbView;
    Ref<Label> txt_left_tip, txt_right_tip, txt_no, txt_slider, txt_property;
    Ref<Bar> img_slider;

    Items items_;
};

#pragma once

#include "data/guild/rows.h"
#include "ui/framework/lists/datalistcontroller.h"

/// A dialog to choose the picture in a guild's emblem. The argument is the id of the current picture. Each chosen picture is announced by
/// Port_Guild::onChangedIcon, so that other screens show it at once; the button "OK" makes it permanent.
class Guild_ChangeIcon : public GridDataListController<Base_guildIcon> {
public:
    /// Returns the open dialog, or null.
    static Ref<Guild_ChangeIcon> instance();
    void SelectCell(int32_t id);
    int32_t SelectId() const { return selectID; }

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnDestroy() override;
    void OnClickYes();
    void OnClickClose();

    int32_t selectID = 0, oldID = 0;
};

/// A picture to choose, or the condition that unlocks it.
class Guild_ChangeIconCell : public UIDataController<Base_guildIcon> {
public:
    void UpdateUI() override;

private:
    void Choose();

    Ref<Image> cellParent;
    Ref<Widget> imgQuality, selectFx, iconTick, noObj;
    Ref<Label> txt_info;
};

#pragma once

#include "data/tables/guild.h"
#include "ui/framework/lists/datalistcontroller.h"

/// Chooses the picture of a guild's emblem. It opens with the id of the present one. Every choice is shown at once by all who listen
/// to Port_Guild::onChangedIcon; the button makes it last.
class Guild_ChangeIcon : public GridDataListController<Base_guildIcon> {
public:
    /// Returns the open chooser, or null.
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

/// One picture, with what unlocks it.
class Guild_ChangeIconCell : public UIDataController<Base_guildIcon> {
public:
    void UpdateUI() override;

private:
    void Choose();

    Ref<Image> cellParent;
    Ref<Widget> imgQuality, selectFx, iconTick, noObj;
    Ref<Label> txt_info;
};

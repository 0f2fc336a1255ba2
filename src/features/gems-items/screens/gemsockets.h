#pragma once

#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;
struct User_gem;

/// The data of one socket of a piece of equipment.
struct EquipStoneSlotCellVo {
    Ptr<User_equip> equip; // null if the piece of equipment doesn't have this socket
    int32_t position = 0;
    bool isSelect = false;
    std::string status = "0"; // "0": not opened yet; "1": empty; otherwise the id of the gem
};

class EquipStoneSlotCell : public UIDataController<EquipStoneSlotCellVo> {
public:
    /// Returns the gem in this socket, or null.
    Ptr<User_gem> GetEquipSlotGem() const;
    int32_t GetCurrentPosition() const { return data->position; }
    void SetRedMessage(bool isShown) { ring->dot = isShown; }

    std::function<void(Ref<EquipStoneSlotCell>)> OnPointerClickCell;

private:
    void UpdateUI() override;
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;
    void ShowClosed();

    Ref<Label> txtOpen, txtPro;
    Ref<Image> imgStone;
    Ref<Widget> ring, imgAdd, selectObj, lockObj, obj_beset;
};

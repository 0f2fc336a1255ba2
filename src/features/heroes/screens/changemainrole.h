#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;

/// Empty, because the window has no argument.
struct ChangeMainRoleVo { };

struct ChangeMainRoleCellVo {
    int32_t index = 0; // index of the slot
};

/// A slot with one of the player's main roles, or with the condition for another one.
class ChangeMainRoleCell : public UIDataController<ChangeMainRoleCellVo> {
public:
    /// CanAdd: the player can choose another main role for this slot; Offered: the last slot, which offers a certain role
    enum class Status : uint8_t { Owned, Locked, CanAdd, Offered };

    Signal<int32_t, Status> OnClickCell;
    void Select(bool isSelected) { obj_select->Shown(isSelected); }
    /// Returns a main role that the player doesn't have yet, or 0.
    static int32_t OfferedRole();

private:
    void UpdateUI() override;
    void ShowOwned(int32_t role);
    void ShowFree();
    void OnClickBtnCell() { OnClickCell(data->index, curStatus); }

    Ref<HeroModel> heroModel;
    Ref<Widget> obj_add, obj_data, obj_select;
    Ref<Image> img_carreer;
    Ref<Label> txt_name, txt_lv, txt_fight, txt_open;
    Status curStatus = Status::Locked;
};

/// The window in which the player changes the main role or adds one.
class ChangeMainRoleController : public UIViewController<ChangeMainRoleVo> {
public:
    /// Returns the open window, or null.
    static Ref<ChangeMainRoleController> Instance();
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    /// Selects a slot. A value below 0 selects the role that the player uses now.
    void SetCurPosition(int32_t value);

private:
    void OnCreate() override;
    void OnRecordsChanged() override;
    void OnClickCell(int32_t index, ChangeMainRoleCell::Status status);
    void OnClickBtnContinueGame();
    void OnClickTactics();
    void OnClickBtnClose();
    void Add();

    Ref<Widget> container;
    std::vector<Ref<ChangeMainRoleCell>> cell;
    int32_t curPosition = -1;
};

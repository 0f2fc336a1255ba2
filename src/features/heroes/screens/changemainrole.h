#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class HeroModel;

/// Empty, as the window needs no data.
struct ChangeMainRoleVo { };

struct ChangeMainRoleCellVo {
    int32_t index = 0; // the slot
};

/// A slot for a main role: the player's own there, or what it takes to have one.
class ChangeMainRoleCell : public UIDataController<ChangeMainRoleCellVo> {
public:
    enum class Status : uint8_t { Owned, Locked, CanAdd, Offered };

    Signal<int32_t, Status> OnClickCell;
    void Select(bool isSelected) { obj_select->Shown(isSelected); }
    /// A role that the player doesn't have yet; 0 when there is none left.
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

/// The player's main roles: which one is played, and new ones.
class ChangeMainRoleController : public UIViewController<ChangeMainRoleVo> {
public:
    /// The open one, or null.
    static Ref<ChangeMainRoleController> Instance();
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    /// Below 0: the role that is played.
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

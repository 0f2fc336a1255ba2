#pragma once

#include "data/base/fwdrows.h"
#include "platform/data.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class EquipGrowRow;
class EquipStar;
struct User_equip;
struct User_pet;

/// The data of a panel with the details of a piece.
struct EquipInfoData {
    int32_t from = 0; // 0: a worn piece; 1: a piece in the bag or of another player; 2: a piece without buttons
    Ptr<User_equip> ue;
    Ptr<User_pet> upet; // the hero who wears the piece or would get it
};

/// A list with the gems of a piece.
class EquipTipGemMain : public UIDataController<User_equip> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { Shown(false); }

    std::vector<Ref<class EquipTipGemCell>> cells;
};

/// A slot for a gem. The data is "0" for a locked slot, "1" for an empty one, or the id of the gem.
class EquipTipGemCell : public UIDataController<std::string> {
private:
    void UpdateUI() override;

    Ref<Image> icon, lockObj;
    Ref<Label> txtName, txtPro;
};

/// A panel with all details of a piece, and buttons to put it on, take it off, sell it or improve it.
class EquipInfoController : public UIDataController<EquipInfoData> {
public:
    using Action = std::function<void(Ptr<EquipInfoData>)>;
    Action OnClickDress, OnClickReplace, OnClickUnDress;

private:
    void UpdateUI() override;
    void ShowGrowth();
    void ShowSkill();
    void ShowButtons();
    void SetBtnStatus();
    bool IsOwn() const;

    void OnClickBtnUnDress() { Run(OnClickUnDress); }
    void OnClickBtnDress() { Run(OnClickDress); }
    void OnClickBtnReplace() { Run(OnClickReplace); }
    void OnClickBtnGem() { Jump(3); }
    void OnClickBtnStrong() { Jump(1); }
    void OnClickBtnEvo() { Jump(2); }
    void Run(const Action& action) const;
    void Jump(int32_t openChild) const;

    void OnClickSell();
    void AskForSale(int32_t id, const json::object& reply);
    void Sell(int32_t id);

    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_lv, txt_type, txt_power_lv, txt_base_prop, txt_info, txt_skill_name, txt_skill_info;
    Ref<EquipStar> star;
    Ref<Widget> obj_equip, gridObj, skillBlock, growBlock, buttons;
    Ref<Image> img_skill_icon, skillTypeIcon;
    std::vector<Ref<EquipGrowRow>> obj_growProp_container;
    Ref<EquipTipGemMain> gems;
    Ref<Button> btn_Sell, btn_replace, btn_dress, btn_unDress, btnGem, btnStrong, btnEvo;
    ClickGuard guard_;
};

#pragma once

#include "data/tables/fwd.h"
#include "platform/data.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class EquipGrowRow;
class EquipStar;
struct User_equip;
struct User_pet;

/// What a detail panel shows.
struct EquipInfoData {
    int32_t from = 0; // 0 a piece that is worn, 1 one of the bag or of another player, 2 one that is only looked at
    Ptr<User_equip> ue;
    Ptr<User_pet> upet; // the hero that it is about
};

/// The gems of a piece, a line for each slot.
class EquipTipGemMain : public UIDataController<User_equip> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { Shown(false); }

    std::vector<Ref<class EquipTipGemCell>> cells;
};

/// One slot: "0" is closed, "1" is empty, everything else is the id of a gem.
class EquipTipGemCell : public UIDataController<std::string> {
private:
    void UpdateUI() override;

    Ref<Image> icon, lockObj;
    Ref<Label> txtName, txtPro;
};

/// One piece in full, with what can be done with it here: to put it on, to take it off, to sell it, or to work on it.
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

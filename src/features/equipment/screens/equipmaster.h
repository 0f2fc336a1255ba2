#pragma once

#include "features/equipment/model/equipmasters.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class TabController;

struct EquipStrengthenCellVo {
    Ptr<User_equip> uEquip;
    int32_t minLv = 0; // the level or rank that the next tier needs
    EquipMasterType type = EquipMasterType::Strengthen;
};

/// A piece of the set, with its progress to the next tier.
class EquipStrengthenCell : public UIDataController<EquipStrengthenCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_level;
    Ref<Bar> slider;
};

/// One of the two bonuses for a full set (see EquipMasterType): the pieces of the set, the current tier and the next one.
class EquipStrengthenController : public DataBound<std::vector<Ptr<User_equip>>, Column> {
public:
    EquipMasterType emt = EquipMasterType::Strengthen;

private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); } // called if nothing is worn
    void UpdateCell(const EquipMasterState& state);
    void UpdateText(const EquipMasterState& state);

    Ref<Widget> viewContent, obj_before, obj_After, obj_next, propComplete, txtMin;
    Ref<Label> txtCurrentStrengerEquip, txtCurrentEquipLv, txtNextEquipLv, txtCurrentEquipPro, txtNextEquipPro;
    std::vector<Ref<EquipStrengthenCell>> listCell;
};

/// The window with the bonuses for a full set of equipment. The argument is the list of pieces.
class EquipMasterController : public UIViewController<std::vector<Ptr<User_equip>>> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }

    Ref<TabController> tabController;
    std::vector<Ref<EquipStrengthenController>> pages;
};

/// A window that compares a piece before and after strengthening. The argument contains "user_equip_pre", "user_equip" and "json", the
/// server's reply.
class EquipUpLvSucceedController : public UIViewController<std::map<std::string, Any>> {
private:
    void UpdateUI() override;

    std::vector<Ref<Label>> txtLv, txtProp; // two labels each, for before and after
    Ref<Label> txtCritNumCoin;
};

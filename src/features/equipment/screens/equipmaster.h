#pragma once

#include "features/equipment/model/equipmasters.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

class TabController;

struct EquipStrengthenCellVo {
    Ptr<User_equip> uEquip;
    int32_t minLv = 0; // what the next tier needs
    EquipMasterType type = EquipMasterType::Strengthen;
};

/// A piece of the set on its way to the next tier.
class EquipStrengthenCell : public UIDataController<EquipStrengthenCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<Label> txt_level;
    Ref<Bar> slider;
};

/// One master: the pieces of the set, and the bonus of the tier that it has reached and of the next.
class EquipStrengthenController : public DataBound<std::vector<Ptr<User_equip>>, Column> {
public:
    EquipMasterType emt = EquipMasterType::Strengthen;

private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); } // nothing is worn
    void UpdateCell(const EquipMasterState& state);
    void UpdateText(const EquipMasterState& state);

    Ref<Widget> viewContent, obj_before, obj_After, obj_next, propComplete, txtMin;
    Ref<Label> txtCurrentStrengerEquip, txtCurrentEquipLv, txtNextEquipLv, txtCurrentEquipPro, txtNextEquipPro;
    std::vector<Ref<EquipStrengthenCell>> listCell;
};

/// The masters of a set of equipment. It opens with the list of pieces.
class EquipMasterController : public UIViewController<std::vector<Ptr<User_equip>>> {
private:
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }

    Ref<TabController> tabController;
    std::vector<Ref<EquipStrengthenController>> pages;
};

/// A piece before and after it was strengthened. It opens with "user_equip_pre", "user_equip" and "json", the server's reply.
class EquipUpLvSucceedController : public UIViewController<std::map<std::string, Any>> {
private:
    void UpdateUI() override;

    std::vector<Ref<Label>> txtLv, txtProp; // before and after
    Ref<Label> txtCritNumCoin;
};

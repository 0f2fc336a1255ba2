#pragma once

#include "data/equipment/equipsystemvo.h"
#include "ui/common/equipment/equipworkpanel.h"

class EquipMainSelectController;
struct EquipsDisplayInfo;

namespace equipsystem {
class EquipMainInfoController;
}

/// The equipment screen: a list of all pieces, an overview of the selected one, and the panels that improve it.
class EquipSystemController : public UIViewController<EquipSystemVo> {
public:
    static Ref<EquipSystemController> instance();

    void OnClickOpenStrengthen();
    void OnClickOpenEvo();
    void OnClickOpenWash();
    void OnClickOpenStone();

    /// Closes the panel and shows the overview.
    void onClickPanelBack();
    /// Moves the list of pieces into a panel, or back into the overview if `parent` is null.
    void setBagParent(Ref<Widget> parent);
    void OnBackKey() override;
    /// Returns the argument with which the screen opens again with the same piece and panel.
    Any LeftWith() const override;
    /// Returns the panel that is open instead of the overview, or null.
    Ref<EquipWorkPanel> OpenPanel() const;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override;
    void Begin(Ptr<EquipSystemVo> order);
    void OnUpdateInfoFunc(const EquipsDisplayInfo* info);
    void Show(const Ptr<User_equip>& piece);
    void OnEquipmentChanged();
    void Open(size_t index);
    void CloseOtherPanel(size_t index);

    Ref<Widget> obj_display, trans_container;
    Ref<Widget> equipBagContOldParent, equipBagCont;
    Ref<equipsystem::EquipMainInfoController> equipMainInfo;
    Ref<EquipMainSelectController> equipBag;
    std::vector<std::string> obj_pref; // names of the panels' templates: strengthening, evolution, engraving, gems
    std::vector<Ref<EquipWorkPanel>> obj_loaded;
};

#pragma once

#include "features/equipment/model/equipsystemvo.h"
#include "ui/common/equipment/equipworkpanel.h"

class EquipMainSelectController;
struct EquipsDisplayInfo;

namespace equipsystem {
class EquipMainInfoController;
}

/// All equipment of the player: a list, the chosen piece, and the panels that work on it.
class EquipSystemController : public UIViewController<EquipSystemVo> {
public:
    static Ref<EquipSystemController> instance();

    void OnClickOpenStrengthen();
    void OnClickOpenEvo();
    void OnClickOpenWash();
    void OnClickOpenStone();

    /// Shows the overview again.
    void onClickPanelBack();
    /// Lends the list of pieces to a panel, or takes it back.
    void setBagParent(Ref<Widget> parent);
    void OnBackKey() override;
    /// Returns the chosen piece, and the panel that works on it.
    Any LeftWith() const override;
    /// The panel that shows instead of the overview, or null.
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
    std::vector<std::string> obj_pref; // the templates of the panels: strengthening, evolution, recast, gems
    std::vector<Ref<EquipWorkPanel>> obj_loaded;
};

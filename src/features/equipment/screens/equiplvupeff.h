#pragma once

#include "features/equipment/model/strengthening.h"
#include "platform/stage/showcase.h"
#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipStar;
class ExpProgController;
struct Base_equip;
struct ExpProgProgressVo;

/// The result of strengthening or of an evolution.
struct TipEquipLvUpEffVo {
    Ptr<User_equip> ue;
    Ref<EquipWorkPanel> ei; // the panel that sent the request, which is updated at the end
    int32_t beforeLv = 0, beforeExp = 0, afterLv = 0, afterExp = 0;
    float slidervalue = 0; // the value of the experience bar before
    std::string expvalue, strength, star;
};

/// The animation after a piece was improved: the materials fly into the piece, then its new experience or its new stars are shown. A tap
/// skips it.
class TipEquipLvUpEff : public Box {
public:
    /// Creates the animation in front of the screens. Returns null if there is no main screen.
    static Ref<TipEquipLvUpEff> Make();

    /// Shows the piece. Must be called first. Then call ItemIconCountHandle() after strengthening, or EquipEvolveHandle() after an
    /// evolution.
    void EquipStrengthenHandle(Ptr<TipEquipLvUpEffVo> vo);
    void ItemIconCountHandle(const Strengthening::Materials& itemArray);
    void EquipEvolveHandle(const Ptr<Base_equip>& beBefore, const Ptr<Base_equip>& baAfter);
    void OnClickClose();

private:
    void OnStart() override;
    void OnDestroy() override;
    void ShowMaterial(size_t slot, Any thing, int32_t count);
    Routine Strengthen();
    Routine Evolve(Ptr<Base_equip> before, Ptr<Base_equip> after);
    Routine Gather();
    void RunUp();
    void ShowProgress(const ExpProgProgressVo& vo);
    void End(bool isEvolved);

    Ref<CommonCell> Equip_cell;
    Ref<stage::Showcase> tra_3DEquip;
    Ref<Widget> middle, Effect, sildePanel, evolvePanel, StrengthenSuccess, EvolutionSuccess;
    std::vector<Ref<Widget>> tra_Array_item;
    std::vector<Ref<CommonCell>> item_cell;
    Ref<Label> txt_lvBefore, txt_lvAfter, txt_exp;
    Ref<Bar> slider_exp;
    Ref<EquipStar> _EquipStar;
    Ref<ExpProgController> expController;
    Ptr<TipEquipLvUpEffVo> _vo;
    size_t count = 0; // the number of materials that are shown
    bool isEnded_ = false;
};

#pragma once

#include "features/equipment/model/strengthening.h"
#include "platform/stage/showcase.h"
#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipStar;
class ExpProgController;
struct Base_equip;
struct ExpProgProgressVo;

/// What a strengthening or an evolution has brought.
struct TipEquipLvUpEffVo {
    Ptr<User_equip> ue;
    Ref<EquipWorkPanel> ei; // the panel that asked for it
    int32_t beforeLv = 0, beforeExp = 0, afterLv = 0, afterExp = 0;
    float slidervalue = 0; // of the bar before it
    std::string expvalue, strength, star;
};

/// Celebrates a stronger piece: the materials fly into it, then its experience runs up or its stars change. A tap ends it.
class TipEquipLvUpEff : public Box {
public:
    /// Opens it above the screens. Null without a main screen.
    static Ref<TipEquipLvUpEff> Make();

    /// To be called first, and after it one of the next two functions.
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
    void End(bool isBackSure);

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
    size_t count = 0;
    bool isEnded_ = false;
};

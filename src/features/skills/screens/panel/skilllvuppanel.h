#pragma once

#include "data/skills/skillcell.h"
#include "ui/common/widgets/clickguard.h"
#include "ui/framework/views/uiviewcontroller.h"

class CostRow;
class HeroPetMovieController;
class Sparks;

/// An effect of light that flies from one widget to another, for example from the used materials to the raised skill: `<SkillLvUpCellEffect
/// id="effManage" at="fill" touch="through"/>` covers both.
class SkillLvUpCellEffect : public Box {
public:
    void EffectHandle(const Widget& from, const Widget& to, std::function<void()> EndCB = {});
};

/// The panel of one skill: its effect, and the effect and price of its next level. All skill screens open it.
class SkillLvUpPanel : public UIViewController<SkillSystemCellVo> {
public:
    /// Returns the open panel, or null.
    static Ref<SkillLvUpPanel> Instance();
    static void Open(const Ptr<SkillSystemCellVo>& vo);
    void ClickClose() { OnBackKey(); }

private:
    void OnCreate() override;
    void OnAfterHide() override;
    void UpdateUI() override;
    /// Updates the panel after a change of the hero or its equipment.
    void Renew();
    void OnHeroChanged(const Ptr<User_pet>& hero);
    std::string Hindrance() const;
    void ClickLeUp();
    void ClickPutOn();
    void OnRisen(const json::object& reply, int32_t before);
    void DelayUpLvHandle();

    Ref<Image> skillIcon;
    Ref<Label> txtName, txtLV, txtCD, txtMP, txtInfo, txtNextTip, txtInfoNext, txtAddExp;
    Ref<Widget> lvupCont;
    Ref<CostRow> cellList;
    Ref<Button> btnLvUp, btnPut;
    Ref<SkillLvUpCellEffect> effManage;
    Ref<Sparks> eff_fx_SkillUp_Star;
    Ref<HeroPetMovieController> movie;
    ClickGuard guard_ { 1 };
};

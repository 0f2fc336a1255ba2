#pragma once

#include "features/skills/screens/role/heroupgrademainrole.h"

/// A slot for a tactic.
struct TacticsCellVo {
    Ptr<User_pet> up;
    int32_t index = 0;
};

class TacticsCell_MainRole : public UIDataController<TacticsCellVo> {
public:
    void Mark(bool isChosen, bool isLookedAt);

    std::function<void(const Ptr<TacticsCellVo>&)> OnPointerDownAct;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { OnPointerDownAct(data); }
    void UpdateUI() override;

    Ref<Image> img_icon;
    Ref<Label> txtName;
    Ref<Widget> curSelect, obj_tmpSelect;
};

/// The main role's tactics: one is chosen. A touch looks at another one, with a tip beside it; a button chooses that.
class TacticsController_MainRole : public Column {
public:
    void SetBaseData(const Ptr<User_pet>& up);
    void SetHideInfo();
    void SetEquipedEff(int32_t index);

    std::function<void(const TacticsInfoClickInfo&)> OnClickLockTactics; // a tip comes or goes
    std::function<bool()> hasTip; // whether one shows; a touch on it takes it away, too
    std::function<void(int32_t pid, int32_t index, int32_t tactic)> OnClickLockButton; // one may be chosen

private:
    void OnDisable() override;
    void OnClickTacButton(const Ptr<TacticsCellVo>& vo);
    void OnClickBtnLockTactics();
    void ShowMarks();

    Ref<Widget> transCell;
    Ref<Button> btnlock;
    std::vector<Ref<TacticsCell_MainRole>> cells;
    Ptr<User_pet> pet;
    int32_t curPostion = -1, tipPostion = -1; // the chosen slot, and the one that is looked at
};

#pragma once

#include "features/skills/screens/role/heroupgrademainrole.h"

/// A slot with one of the main hero's tactics.
struct TacticsCellVo {
    Ptr<User_pet> up;
    int32_t index = 0;
};

class TacticsCell_MainRole : public UIDataController<TacticsCellVo> {
public:
    /// Shows whether the tactic is in use, and whether the player has touched it to read its description.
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

/// The list of the main hero's tactics, one of which is in use. A touch on another one shows a tip and a button that chooses this tactic.
class TacticsController_MainRole : public Column {
public:
    void SetBaseData(const Ptr<User_pet>& up);
    /// Deselects the touched tactic, and hides the tip about it.
    void SetHideInfo();
    void SetEquipedEff(int32_t index);

    std::function<void(const TacticsInfoClickInfo&)> OnClickLockTactics; // called to show or hide the tip
    std::function<bool()> hasTip; // returns whether a tip is visible; the next touch on the same slot hides it
    // Called when the player presses the button to choose a tactic.
    std::function<void(int32_t pid, int32_t index, int32_t tactic)> OnClickLockButton;

private:
    void OnDisable() override;
    void OnClickTacButton(const Ptr<TacticsCellVo>& vo);
    void OnClickBtnLockTactics();
    void ShowMarks();

    Ref<Widget> transCell;
    Ref<Button> btnlock;
    std::vector<Ref<TacticsCell_MainRole>> cells;
    Ptr<User_pet> pet;
    int32_t curPostion = -1, tipPostion = -1; // the slots of the tactic in use, and of the one that was touched
};

#pragma once

#include "data/skills/skillcell.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A skill of the main hero, on all of the hero's skill pages. A learnt skill that isn't on a button yet can be dragged to one.
class SkillSystemCell_MainRole : public UIDataController<SkillSystemCellVo> {
public:
    void UpdataSelect() { select->Shown(data && data->isSelect); }

    std::function<void(const Ptr<SkillSystemCellVo>&)> OnClickCell; // called for a learnt skill
    // Called for a locked skill, with the condition that unlocks it. If this callback is empty, a message shows the condition, except for
    // ultimate skills.
    std::function<void(const std::string&)> onClickLockSkill;

private:
    bool TakesPress() const override { return true; }
    // A click on the picture counts, too. The picture handles touches itself, because it can be dragged.
    void OnClickInside(Widget&) override { OnClickBtnCell(); }
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClickBtnCell();
    /// Returns the condition that unlocks the skill, as a text for the player.
    std::string Condition() const;
    int32_t MaxLv() const;

    Ref<FollowObjDrag> follow;
    Ref<Image> rimg_icon;
    Ref<Label> txt_skillName, txtLv;
    Ref<Widget> lvUpTip, contLock, select;
    int32_t maxLvSkill = 60, maxLvSkill6 = 60, maxLvAoyi = 60; // the highest levels for the three types of skills
};

/// The slot for the ultimate skill of a master. It is unlocked when the player becomes that master's apprentice.
class SkillSystemCellAoyi_MainRole : public UIDataController<SkillSystemCellVo> {
public:
    std::function<void(const Ptr<SkillSystemCellVo>&)> OnClickCell;

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override;
    void UpdateUI() override;

    Ref<Image> rimg_icon;
    Ref<Label> txt_skillName, txt_skillInfo;
    Ref<Widget> obj_select, contLock;
};

/// The icon of a skill that is being dragged, or that has been dropped on a button.
class SkillPutCell_Res : public FollowObjRes {
public:
    void setData(const Ptr<SkillSystemCellVo>& value);
    const Ptr<SkillSystemCellVo>& VO() const { return vo; }

private:
    Ref<Image> rimg_icon;
    Ptr<SkillSystemCellVo> vo;
};

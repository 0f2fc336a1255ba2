#pragma once

#include "features/skills/model/skillcell.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A skill of the main role on all its skill pages. One that is learnt and not on a button yet can be dragged.
class SkillSystemCell_MainRole : public UIDataController<SkillSystemCellVo> {
public:
    void UpdataSelect() { select->Shown(data && data->isSelect); }

    std::function<void(const Ptr<SkillSystemCellVo>&)> OnClickCell; // for a learnt skill
    std::function<void(const std::string&)> onClickLockSkill; // with what opens it; without this a notice says so, but for ultimates

private:
    bool TakesPress() const override { return true; }
    void OnClickInside(Widget&) override { OnClickBtnCell(); } // also on the picture, which takes presses for drags
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnClickBtnCell();
    /// What opens a skill that isn't learnt yet.
    std::string Condition() const;
    int32_t MaxLv() const;

    Ref<FollowObjDrag> follow;
    Ref<Image> rimg_icon;
    Ref<Label> txt_skillName, txtLv;
    Ref<Widget> lvUpTip, contLock, select;
    int32_t maxLvSkill = 60, maxLvSkill6 = 60, maxLvAoyi = 60; // by type of skill
};

/// A slot for the ultimate skill of a master. It opens when the player becomes that master's apprentice.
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

/// The icon of a skill that follows the finger or lies on a button.
class SkillPutCell_Res : public FollowObjRes {
public:
    void setData(const Ptr<SkillSystemCellVo>& value);
    const Ptr<SkillSystemCellVo>& VO() const { return vo; }

private:
    Ref<Image> rimg_icon;
    Ptr<SkillSystemCellVo> vo;
};

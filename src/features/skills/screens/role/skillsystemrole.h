#pragma once

#include "features/skills/model/skillputs.h"
#include "features/skills/screens/role/skillcells.h"
#include "ui/common/widgets/clickguard.h"

class RedNodeController;
class TabController;

/// What the skill pages of the main role share: they show one career at a time, and follow the hero. Skills can be dragged out of
/// their cells; what comes of it is up to the page.
class SkillSystemRole : public UIDataController<User_pet> {
protected:
    using Cells = std::vector<Ref<SkillSystemCell_MainRole>>;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    virtual void ShowSkills() = 0;
    virtual void OnCareer() { }
    /// Returns the index, from 0, of the career that the page shows first: the one in which the role fights.
    virtual int32_t FirstPage() const { return data->curCareer() - 1; }
    int32_t Career() const { return curPage + 1; }
    /// The skills of the career that have a cell of their own.
    SkillSystemCellVo::List Skills(SkillStatuVo::Kind kind) const;
    /// Fills the cells one after the other; those left over are empty.
    static void Fill(const Cells& cells, const SkillSystemCellVo::List& list);
    /// Opens the panel in which a skill rises.
    static void OpenSkill(const Ptr<SkillSystemCellVo>& vo);

    int32_t curPage = -1; // index of the career, from 0
    Ptr<FollowObjVoSetting> setting;

private:
    void changeValue(const Ptr<User_pet>& hero);
    void OnClickChangePage(int32_t page);

    Ref<TabController> tabController;
    std::vector<Ref<RedNodeController>> careerDots;
    int32_t shownPid_ = 0;
};

/// The page of the main role's window: the career's skills, what the chosen one does, and the way to its next level.
class SkillSystemRoleV4 : public SkillSystemRole {
private:
    void OnCreate() override;
    void ShowSkills() override;
    void OnCareer() override { currSelectSkill = nullptr; }
    void onClickSkill(const Ptr<SkillSystemCellVo>& vo);
    void setTextInfo();
    void OnClickSkillLvUp();

    Cells aoyiSkillCells;
    Ref<SkillSystemCell_MainRole> aoyiIconCell;
    Ref<Label> txtName, txtName2, txtLv, txtInfo, txtInfo2;
    Ref<Button> btnLvUp;
    SkillSystemCellVo::List listVo;
    Ptr<SkillSystemCellVo> currSelectSkill;
};

/// Which skill lies on which button in battles. Skills are dragged there, and all changes within a moment go out together.
class SkillSystemRoleV3 : public SkillSystemRole {
private:
    void OnCreate() override;
    void OnDisable() override;
    void ShowSkills() override;
    void initSkillPut();
    void addFollow(const Ref<FollowObjTarget>& slot, const Ptr<SkillSystemCellVo>& vo);
    static bool removeFollow(const Ref<FollowObjTarget>& slot);
    void toApi();
    void toApi2();
    void ShowPut(const SkillPuts& before, const SkillPuts& now);
    void onClickDownAllSkill();
    SkillPuts Now() const;
    SkillPuts Before() const;

    Cells aoyiSkillCells;
    std::vector<Ref<FollowObjTarget>> skillPuts; // by button
    SkillSystemCellVo::List listVo;
    ClickGuard guard_ { 1 };
};

/// Two sides of a career: its skills, and behind them its ultimates with a picture of their own.
class SkillSystemRoleV2 : public SkillSystemRole {
private:
    enum Side : int32_t { Normal, Ultimate };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void ShowSkills() override;
    void OnCareer() override { loadBG(); }
    void onClickChangSkillAoyi();
    void ShowSide();
    void TurnedHalf();
    void loadBG();
    void onClickLockSkill(const std::string& text);
    void tipOpenHide() { txtTipOpen->Parent()->Shown(false); }

    Ref<Image> bgload;
    Ref<Widget> anim, contSkillNormal, contSkillAoyi;
    Ref<Label> txtTipOpen;
    Ref<Button> btnSwitch;
    Ref<class Sparks> effToAoyi;
    Cells normalSkillCells, aoyiSkillCells;
    Side currStatus = Ultimate; // its tab is named after them
};

/// The ultimates of masters: each belongs to a hero who took the player as an apprentice, and one is in use.
class SkillSystemController_MainRole : public SkillSystemRole {
private:
    void OnCreate() override;
    int32_t FirstPage() const override { return lastPage_; }
    void OnCareer() override { lastPage_ = curPage; }
    void ShowSkills() override;
    void UpdateAoyiUI();
    void OnClickChangeCell(const Ptr<SkillSystemCellVo>& vo);

    Ref<Image> rimg_normalAttack;
    Cells normalSkillCells;
    std::vector<Ref<SkillSystemCellAoyi_MainRole>> aoyiSkillCells;
    int32_t lastPage_ = 0;
};

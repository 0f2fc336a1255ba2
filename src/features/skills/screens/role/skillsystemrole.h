#pragma once

#include "features/skills/model/skillputs.h"
#include "features/skills/screens/role/skillcells.h"
#include "ui/common/widgets/clickguard.h"

class RedNodeController;
class TabController;

/// The base class of the main hero's skill pages. They show one career at a time, and are updated when the hero changes. Skills can be
/// dragged out of their cells; subclasses define where they can be dropped.
class SkillSystemRole : public UIDataController<User_pet> {
protected:
    using Cells = std::vector<Ref<SkillSystemCell_MainRole>>;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    virtual void ShowSkills() = 0;
    virtual void OnCareer() { }
    /// Returns the index, from 0, of the career that the page shows first: by default, the one in which the hero fights.
    virtual int32_t FirstPage() const { return data->curCareer() - 1; }
    int32_t Career() const { return curPage + 1; }
    /// Returns the skills of the career that have a cell of their own.
    SkillSystemCellVo::List Skills(SkillStatuVo::Kind kind) const;
    /// Fills the cells with the list, and empties the remaining cells.
    static void Fill(const Cells& cells, const SkillSystemCellVo::List& list);
    /// Opens the panel in which the skill can be raised.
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

/// The page that shows the career's skills, a description of the chosen one, and the button to raise it.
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

/// The page that assigns skills to the buttons for battles, by dragging. All changes within a tenth of a second are sent in one request.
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
    std::vector<Ref<FollowObjTarget>> skillPuts; // the index is the number of the button - 1
    SkillSystemCellVo::List listVo;
    ClickGuard guard_ { 1 };
};

/// A page with two sides: the skills of a career, and the ultimate skills on the back, with their own background.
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
    Side currStatus = Ultimate; // the visible side; the button shows the name of the other one
};

/// The page for the ultimate skills of masters, heroes who have taken the player as an apprentice. One of the skills can be in use.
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

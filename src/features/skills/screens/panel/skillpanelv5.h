#pragma once

#include "data/skills/skillcell.h"
#include "ui/common/heroes/heropanelpage.h"
#include "ui/common/widgets/clickguard.h"

class CommonCell;
class RedNodeController;
class SkillLvUpCellEffect;
class TabController;

/// The data of one line on the skill pages.
struct SkillPanelV5_CellVO {
    int32_t type = 0; // the skill's type; the line for a weapon skill may have no `svo`
    Ptr<SkillSystemCellVo> svo;
    bool isLockBD = false; // whether the skill is locked
};

/// A line with a skill, its level, the price of the next level, and the button to raise it. The skill's picture opens the panel with
/// details.
class SkillPanelV5_Cell : public UIDataController<SkillPanelV5_CellVO> {
public:
    /// Plays the effect for a raised skill.
    void PlayEff();

private:
    void UpdateUI() override;
    void ShowWithoutSkill();
    void ShowLevel(const SkillRise& rise);
    void ClickIconLvUp();
    void ClickBtnLvUp();
    std::string Hindrance() const;
    void Raise();
    void OnRisen(const json::object& reply);

    Ref<Image> skillIcon, imgSkillType, lockObj;
    Ref<Label> txtName, txtLv, txtInfo, txtGold, txtNoSkillTip;
    Ref<Button> btnLvUp;
    ClickGuard guard_ { 1 };
};

/// The base class for the two skill pages of the hero panel. Subclasses provide the lines.
class SkillPanelV5 : public HeroPanelPage {
public:
    /// Returns the visible page, or null.
    static Ref<SkillPanelV5> Instance();
    /// Shows an effect for the experience that a reply contains: it flies from `from` to the player's level.
    void SetExpValue(const json::object& reply, const Widget& from) const { Gained(reply, from); }
    /// Shows light that flies from a line's button to the skill's picture.
    void Shine(const Widget& from, const Widget& to) const;

    int32_t currLvUpID = 0; // the id of the skill whose line shows an effect when the list is next filled

protected:
    using Lines = std::vector<Ptr<SkillPanelV5_CellVO>>;
    void OnCreate() override;
    void UpdateUI() override;
    virtual Lines DataList() = 0;
    static Ptr<SkillPanelV5_CellVO> Line(const Ptr<SkillSystemCellVo>& svo, bool isLocked);

    void OnDisable() override;

    Lines dataList;

private:
    void OnEnable() override;
    void OnHeroChanged(const Ptr<User_pet>& hero);

    Ref<List> tbView;
    Ref<SkillLvUpCellEffect> effManage;
};

/// The page with the skills of a hero, or with those of one career of the main hero. A separate line is for the hero's ultimate skill or
/// the main hero's weapon skill.
class SkillPanelV5_Skill : public SkillPanelV5 {
private:
    void OnDisable() override;
    void UpdateUI() override;
    Lines DataList() override;
    void ShowCareers();
    void ShowSpecial();
    int32_t Career() const;
    void OnClickChangePage(int32_t page);
    void OnClickApprentice();

    Ref<TabController> tabController;
    std::vector<Ref<RedNodeController>> careerDots;
    Ref<SkillPanelV5_Cell> cellAoYi;
    Ref<Button> btnApprentice;
    int32_t curCareer = 0; // 0 until the page is shown
    int32_t shownPid_ = 0;
};

/// The page with the awakening skills, which are unlocked one after the other, and with the fuel that raises them.
class SkillPanelV5_JueXing : public SkillPanelV5 {
private:
    void UpdateUI() override;
    Lines DataList() override;
    void OnClickReset();
    void Reset();

    Ref<CommonCell> wuHunIcon; // the fuel for awakening skills
    Ref<Label> txtWuHunNum, txtWuHunMaxTip;
};

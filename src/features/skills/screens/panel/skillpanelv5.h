#pragma once

#include "features/skills/model/skillcell.h"
#include "ui/common/heroes/heropanelpage.h"
#include "ui/common/widgets/clickguard.h"

class CommonCell;
class RedNodeController;
class SkillLvUpCellEffect;
class TabController;

/// One line of the skill pages.
struct SkillPanelV5_CellVO {
    int32_t type = 0; // that of the skill; a weapon's line may have none
    Ptr<SkillSystemCellVo> svo;
    bool isLockBD = false;
};

/// A skill with its level, the costs of the next one and the button for it. Its picture opens the level-up panel.
class SkillPanelV5_Cell : public UIDataController<SkillPanelV5_CellVO> {
public:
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

/// What the hero panel's two pages of skills share. Each fills the list with lines of its own.
class SkillPanelV5 : public HeroPanelPage {
public:
    /// The page on the screen, or null.
    static Ref<SkillPanelV5> Instance();
    /// Lets experience that a reply has brought fly up to the player's level.
    void SetExpValue(const json::object& reply, const Widget& from) const { Gained(reply, from); }
    /// Light flies from a line's button to its picture.
    void Shine(const Widget& from, const Widget& to) const;

    int32_t currLvUpID = 0; // the skill whose line shines at the next redraw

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

/// The skills of a hero, or of one career of the main role. A special line is for the hero's ultimate or the role's weapon.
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
    int32_t curCareer = 0; // 0 until the page shows
    int32_t shownPid_ = 0;
};

/// Skills that wake up one after the other, and their fuel.
class SkillPanelV5_JueXing : public SkillPanelV5 {
private:
    void UpdateUI() override;
    Lines DataList() override;
    void OnClickReset();
    void Reset();

    Ref<CommonCell> wuHunIcon; // the item with which the skill is raised
    Ref<Label> txtWuHunNum, txtWuHunMaxTip;
};

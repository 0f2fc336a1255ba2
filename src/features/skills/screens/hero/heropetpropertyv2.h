#pragma once

#include "data/base/fwdrows.h"
#include "data/heroes/port.h"
#include "ui/framework/views/uiviewcontroller.h"

class CostRow;
class HeroModel;
class HeroPetCard;
class HeroTipProperty;
class TabController;
namespace TipWindows {
class Tip_Skill;
}

/// A skill with its picture.
class HeroSpiritSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
};

/// The page about what a hero teaches: two of its skills, and the ultimate skill for players who become its apprentice.
class HeroPetProSkillPanel : public UIDataController<User_pet> {
private:
    void UpdateUI() override;
    void ShowUltimate();
    void ShowTip(bool isShown);
    void onClickTeach();
    void onClickLvUP();

    Ref<HeroPetCard> petCard;
    Ref<Bar> expSlide;
    Ref<Label> txtLv, txtAoYi, txtTeachEnd, txtMaster;
    Ref<List> skillGroup;
    Ref<Widget> AoYiObj, teachObj;
    Ref<Image> AoYiIcon;
    Ref<TipWindows::Tip_Skill> tipUltimate; // shown as long as a finger stays on the ultimate skill
    Ref<CostRow> itemList;
};

/// A row in the list of a hero's special skills.
class HeroPetSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtName, txtInfo;
};

/// The list of a hero's special skills from the tables.
class HeroPetSkillController : public UIDataController<User_pet> {
private:
    void UpdateUI() override;

    Ref<List> list;
};

/// The screen of one hero, with buttons to the previous and next one. Its pages show what the hero teaches, skill points, special skills
/// and equipment.
class HeroPetPropertyV2 : public UIViewController<User_pet> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void UpdateUI() override { updataUI(); }
    void onChange(const Ptr<User_pet>& obj);
    void updataUI();
    void OnClickTab(int32_t index);
    void onClickLeft() { Go(-1); }
    void onClickRight() { Go(1); }
    void OnClickGrowth();
    void Go(int32_t way);

    Ref<TabController> tabController;
    Ref<Widget> standPoint, panelSkill, panelParent;
    Ref<HeroModel> heroModel;
    Ref<HeroTipProperty> tipProperty;
    Ref<Label> txtName, txtFight;
    std::vector<std::string> pages; // the templates of the pages; the last page shows the hero's model itself
    std::map<int32_t, Ref<Cell>> made_;
    PetPort::Heroes listPet;
    int32_t shownPid_ = 0;
};

/// A pop-up that lists what the player can improve about a hero now: level, skills and growth.
class HeroUpgrade : public UIViewController<User_pet> {
public:
    /// Shows a red dot if the hero can reach a new level with the player's potions.
    void UpdateRoleUpgradeRedByUserPet(const User_pet& up);
    void UpdateSkillUIRedByUserPet(const User_pet& up);
    void UpdateGrowUIRedByUserPet(const User_pet& up);

private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnRecordsChanged() override { UpdateUI(); }
    void OnClickOpen(int32_t tab);

    std::vector<Ref<Widget>> redMessage;
};

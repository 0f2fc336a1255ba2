#pragma once

#include "data/tables/fwd.h"
#include "features/heroes/model/petport.h"
#include "ui/framework/views/uiviewcontroller.h"

class CostRow;
class HeroModel;
class HeroPetCard;
class HeroTipProperty;
class TabController;
namespace TipWindows {
class Tip_Skill;
}

/// A skill with its picture, as newcomers are introduced.
class HeroSpiritSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> icon;
    Ref<Label> txtName, txtInfo;
};

/// What a hero teaches: two of its skills, and its ultimate for whoever becomes its apprentice.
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
    Ref<TipWindows::Tip_Skill> tipUltimate; // while a finger stays on it
    Ref<CostRow> itemList;
};

/// One row of a hero's special skills.
class HeroPetSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Label> txtName, txtInfo;
};

/// What its table says of a hero's skills.
class HeroPetSkillController : public UIDataController<User_pet> {
private:
    void UpdateUI() override;

    Ref<List> list;
};

/// One of the player's heroes, with the way to the next one: what it teaches, its skill points, its own skills and its equipment.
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
    std::vector<std::string> pages; // the last one brings a figure of its own
    std::map<int32_t, Ref<Cell>> made_;
    PetPort::Heroes listPet;
    int32_t shownPid_ = 0;
};

/// What can be made better of a hero now: its level, its skills, its growth.
class HeroUpgrade : public UIViewController<User_pet> {
public:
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

#pragma once

#include "data/base/fwdrows.h"
#include "data/fights/property.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class EquipStar;
class HeroModel;
class RedNodeController;
class TabController;
struct User_pet_star_item;

namespace stage {
class Showcase;
}

/// An entry of the handbook: a weapon, or a hero with star parts. The other pointer is null.
struct HandBookCellVo {
    Ptr<Base_equip> baseEquip;
    Ptr<Base_pet> basePet;
};

/// The cell of an entry. It is grey until the player owns the thing, and has a red dot when it is new.
class HandBookCell : public UIDataController<HandBookCellVo> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
    Ref<RedNodeController> rnode;
};

/// The page of a weapon, with the values of its highest quality.
class HandBookEquip : public UIDataController<HandBookCellVo> {
private:
    void UpdateUI() override;
    void ShowSkill();

    Ref<CommonCell> tra_head;
    Ref<EquipStar> star;
    Ref<stage::Showcase> tra_3DEquip;
    Ref<Label> txt_name, txt_type, txt_property, txt_propertyUp, txt_equipskill, txt_lv, txt_maxexp;
    Ref<Widget> obj_equipskill;
    Ref<Image> rimg_skill;
};

/// The page of a hero's star parts: which of them the player has, the attributes that they give together, and the hero's skills.
class HandBookStar : public UIDataController<HandBookCellVo> {
private:
    void UpdateUI() override;
    void ShowParts();
    void ShowSkills();
    void OnClickBtn_SkillInfo(int32_t index);
    void OnClickBtn_HeroStarInfo(int32_t index);
    void OnClickHero();
    static std::string PropertyHandle(const Property& gains);

    std::vector<Ref<CommonCell>> commonCells; // the index is the slot
    std::vector<Ref<Image>> raw_Skill;
    std::vector<Ptr<Base_skill>> SkillArray;
    Ref<Label> txt_name, txt_character, txt_profession, txt_effects, txt_allproperty, txt_getway, txt_skillinfo;
    Ref<Widget> txt_weapon;
    Ref<List> weapons;
    Ref<HeroModel> _HeroModel;
};

/// The screen with all weapons and all heroes' star parts of the game.
class HandBook : public UIViewController<> {
public:
    enum Kind : int32_t { Equipment, Stars };

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnBackKey() override;
    void OnClickBtn(int32_t type);
    void OnClickCareer(int32_t career);
    void OnPick(int32_t row);
    void ReturnMain();

    Ref<TabController> tab;
    Ref<List> list;
    Ref<Widget> obj_main, obj_show;
    Ref<HandBookEquip> _HandBookEquip;
    Ref<HandBookStar> _HandBookStar;
    int32_t HandBookCellType = Equipment, career_ = 0; // `career_` 0 shows all careers
};

#pragma once

#include "platform/ui/widgets.h"

class CommonCell;
class HeroEquipSkillInfo;
class RedNodeController;
struct User_equip;
struct User_pet;

/// The main hero's weapon and the skill that belongs to it. A touch shows details of either.
class HeroEquipMainSkill : public Row {
private:
    void OnCreate() override;
    void OnEnable() override { UpdateUI(); }
    void OnDisable() override { HideSkillInfo(); }
    void UpdateUI();
    void onChangeValuePet(const Ptr<User_pet>& hero);
    void OnClickBtnSkillIcon();
    void HideSkillInfo();

    Ref<CommonCell> cell;
    Ref<Image> skillIcon, img_skillstate;
    Ref<Widget> obj_skillIcon;
    Ref<RedNodeController> skillDot;
    Ref<HeroEquipSkillInfo> info;
    Ptr<User_equip> uWeaponSkillEquip;
};

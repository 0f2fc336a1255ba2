#pragma once

#include "platform/ui/widgets.h"

class CommonCell;
class HeroEquipSkillInfo;
class RedNodeController;
struct User_equip;
struct User_pet;

/// The main role's weapon and the skill that it brings. A touch tells more of each.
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

#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class AttributeRows;
class CommonCell;
class EquipDataListController;
class HeroEquipSkillInfo;
class HeroModel;
class StarImageV2;
class TabController;
struct User_equip;
struct User_pet;

/// The data of the screen: another player's main hero and line-up.
struct PlayerInfoViewVo {
    Ptr<User_pet> uPet; // the player's main hero
    int32_t uid = 0; // the player's id
    std::string guildName; // the guild's name as shown on the player's card
    std::vector<Ptr<User_pet>> u_troops; // the heroes of the line-up; null for a free place
};

/// The screen with another player's heroes: their attributes, and the main hero's equipment and weapon skill.
class PlayerInfoView : public UIViewController<PlayerInfoViewVo> {
private:
    void UpdateUI() override;
    void OnDestroy() override;
    void ShowTroops();
    void ShowWeaponSkill();
    void OnClickChangeHeroInfo(const Ptr<User_pet>& hero);
    Ptr<User_equip> Weapon() const;

    void OnClickTab(int32_t index);
    void OnClickAddFirend();
    void OnClickEquipCell(const Ptr<User_equip>& piece);
    void OnClickBtnSkillIcon();

    Ref<Label> txt_name, txt_guild_name, txt_lv, txt_fight;
    Ref<HeroModel> heroModel;
    Ref<StarImageV2> stars;
    Ref<AttributeRows> attributes;
    Ref<EquipDataListController> equips;
    std::vector<Ref<CommonCell>> troops;
    Ref<Widget> obj_left, obj_troops, obj_skillIcon;
    Ref<Image> img_skill, img_skillstate;
    Ref<TabController> tabController;
    Ref<HeroEquipSkillInfo> info;
};

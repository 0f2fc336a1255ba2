#pragma once

#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

class BagSelectPanel;
class EquipBagSelectController;
class EquipDataListController;
class HeroEquipSkillInfo;
class HeroModel;
struct EquipBagSelectCellVo;
struct User_equip;
struct User_pet;

/// A page with the equipment of a hero and the spare pieces: `<HeroEquipsPage id="page"/>`, then `page->Data(hero)`.
class HeroEquipsSelectController : public UIDataController<User_pet> {
public:
    /// Like Data(), but does nothing while the page is hidden.
    void setData(const Ptr<User_pet>& hero);
    void OnClickBtnSkillIcon();
    void OnClickMasters();
    /// Lists the spare pieces with one type first. `index` is the position in EquipOrder::types.
    void OnClickSelectEquipShowHandle(int32_t index);

    /// Called when the main role's new weapon has changed its career.
    std::function<void()> ChangeWeapon;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    void OnPetUpdate(const Ptr<User_pet>& hero);
    void OnClickOpenCell(const EquipBagSelectCellVo& vo);
    void SetEquipWeapon(const Ptr<User_equip>& ue, const Ptr<User_pet>& up, int32_t lastCar);
    void ShowSkill();
    void ShowSkillAgain();

    Ref<EquipDataListController> edlc;
    Ref<BagSelectPanel> bag;
    Ref<EquipBagSelectController> equip; // the first page of `bag`
    Ref<HeroModel> heroModel;
    Ref<Widget> obj_skillEquip, txtForRole, btnSetBonus, obj_skillIconChild, effCont;
    Ref<Image> skillIcon, img_skillstate;
    Ref<Label> txtFight;
    Ref<HeroEquipSkillInfo> info;
    Ptr<User_equip> uWeaponSkillEquip;
    int32_t shownPid_ = 0; // the hero for whom the spare pieces are listed
};

/// The page as a screen of its own. Without an argument it shows the main role.
class HeroEquipsScreen : public UIViewController<User_pet> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<HeroEquipsSelectController> page;
};

#pragma once

#include "data/tables/fwd.h"
#include "ui/framework/main/mainroleopenvo.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <random>

class HeroEquipMainSkill;
class HeroModel;
class HeroTipProperty;
class RedNodeController;
class TabController;
class TipTacticsInfo;
struct User_pet;

/// What the tactics panel tells of a touch: a tip for one slot, or none.
struct TacticsInfoClickInfo {
    bool visible = false;
    glm::vec2 position { 0 };
    Ptr<Base_skill_tactics> bData;
    Ptr<User_pet> up;
    int32_t tacticsIndex = -1;
};

/// Where the player looks after the main role. Each page is a template named in `prefLoad`, whose root is a cell that shows a hero; it
/// is made when it is first needed and lives as long as the window. A page whose feature doesn't exist yet has no tab.
class HeroUpgrade_MainRole : public UIViewController<std::vector<MainRoleOpenVo>> {
public:
    enum Page : int32_t { Equipment, Skills, Costumes, Growth };

    /// The open window, or null.
    static Ref<HeroUpgrade_MainRole> Instance();

    // For its pages.
    void ModeShowHide(bool isShow);
    /// The figure tries a costume on, and takes it off again.
    void TryHeroMadelFashion(const Ptr<Base_dress>& bd);
    void GetOffunfixvailMadelFashion();
    /// Shows or hides the parts of the window that would cover a page with a background of its own.
    void setShowHideSkill(bool isShow);
    void SetTipProperty(const Ptr<User_pet>& up);
    void ChangeWeapon();
    void OnShowSkillInfo(const TacticsInfoClickInfo& info);
    void OnHideSkillInfo();
    bool HasSkillInfo() const;

    /// Asked before the page or the role changes. Whoever returns true takes over, and calls `goOn` when the player may go on.
    std::function<bool(std::function<void()> goOn)> beforeChange;
    Signal<> before; // the window for another role is about to open

private:
    void OnCreate() override;
    void OnDestroy() override;
    void OnAfterShow() override;
    void OnAfterHide() override;
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    void OnRecordsChanged() override;
    void OnViewHidden(const std::string& name);

    bool HasPage(int32_t page) const;
    Ref<Cell> GetPanel(int32_t page);
    void SwitchPage(int32_t page);
    void OnClickAfterSwitchPage(int32_t page);
    void ShowTab();
    void ShowRole(const Ptr<User_pet>& role);
    void ShowValues(const Ptr<User_pet>& role);
    void OnClickChangeRole();
    void OnOpenSwitchRole();
    void Loop();

    Ref<TabController> tabController;
    Ref<Widget> LoadContainer, LoadContainerSkill, stand, effects;
    Ref<HeroModel> heroModel;
    Ref<HeroTipProperty> tipProperty;
    Ref<HeroEquipMainSkill> mainEquipSkill;
    std::vector<Ref<Widget>> skillHideObjs;
    Ref<Label> txtName, txtLv, txtFight;
    Ref<RedNodeController> skillDot, growthDot;
    std::vector<std::string> prefLoad;
    std::map<int32_t, Ref<Cell>> panel;
    Ref<TipTacticsInfo> tipSkillInfoInstnce;
    int32_t _curPage = -1;
    int32_t career_ = 0; // of the weapon in hand; 0 without one
    bool isFirstOpen = true;
    std::minstd_rand chance_; // decoration must not change the random numbers of the game's rules
};

#pragma once

#include "data/base/fwdrows.h"
#include "data/heroes/mainroleopenvo.h"
#include "ui/framework/views/uiviewcontroller.h"

#include <random>

class HeroEquipMainSkill;
class HeroModel;
class HeroTipProperty;
class RedNodeController;
class TabController;
class TipTacticsInfo;
struct User_pet;

/// What the tactics panel passes on after a touch: the slot for which a tip is to be shown, or `visible` false to hide the tip.
struct TacticsInfoClickInfo {
    bool visible = false;
    glm::vec2 position { 0 };
    Ptr<Base_skill_tactics> bData;
    Ptr<User_pet> up;
    int32_t tacticsIndex = -1;
};

/// The window for everything that concerns the main hero. Each page is a template named in `prefLoad`, whose root is a cell that shows a
/// hero. It is created at its first use and destroyed with the window. A page without a template has no tab.
class HeroUpgrade_MainRole : public UIViewController<std::vector<MainRoleOpenVo>> {
public:
    enum Page : int32_t { Equipment, Skills, Costumes, Growth };

    /// Returns the open window, or null.
    static Ref<HeroUpgrade_MainRole> Instance();

    // Shows or hides the hero's model. Called by the pages.
    void ModeShowHide(bool isShow);
    /// Puts a costume on the hero's model for a preview. Null takes it off again.
    void TryHeroMadelFashion(const Ptr<Base_dress>& bd);
    /// Ends the preview: the model wears the hero's own costume again.
    void GetOffunfixvailMadelFashion();
    /// With false, hides the parts of the window that would cover a page with its own background.
    void setShowHideSkill(bool isShow);
    void SetTipProperty(const Ptr<User_pet>& up);
    /// Shows the effect of a changed weapon at the visible model of the hero.
    void ChangeWeapon();
    void OnShowSkillInfo(const TacticsInfoClickInfo& info);
    void OnHideSkillInfo();
    bool HasSkillInfo() const;

    /// Called before the page or the main hero changes. If the function returns true, the change waits until the function calls `goOn`.
    std::function<bool(std::function<void()> goOn)> beforeChange;
    Signal<> before; // emitted before the window for choosing another main hero opens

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
    int32_t career_ = 0; // the career of the equipped weapon; 0 without one
    bool isFirstOpen = true;
    std::minstd_rand chance_; // a separate generator, since decoration must not change the random numbers of the game's rules
};

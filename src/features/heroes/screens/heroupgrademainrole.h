#pragma once

#include "ui/framework/main/mainroleopenvo.h"
#include "ui/framework/views/uiviewcontroller.h"

class HeroTipProperty;
class TipProperty;
class HeroModel;

/// The player's main role: who it is, what it can do, and the way to another one. The pages for equipment, skills and
/// costumes join the window with their features.
class HeroUpgrade_MainRole : public UIViewController<std::vector<MainRoleOpenVo>> {
private:
    void OnCreate() override;
    void OnAfterHide() override;
    void UpdateUI() override;
    void UpdateUINull() override { UpdateUI(); }
    void OnClickChangeRole();
    void OnClickEquipment();
    void OnClickTactics();
    void OnClickEvolution();

    Ref<HeroModel> heroModel;
    Ref<TipProperty> tipProperty;
    Ref<HeroTipProperty> equipTip;
    Ref<Label> txtName, txtLv, txtFight, txtInfo;
};

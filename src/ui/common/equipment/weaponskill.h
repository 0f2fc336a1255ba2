#pragma once

#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

struct HeroEquipSkillInfoVo {
    Ptr<User_equip> ue; // the piece whose skill is shown
    std::function<void()> raise; // opens the screen where the skill can be raised; if null, there is no button for that
};

/// The tip for the skill that a weapon gives: its name, level and description. A tap anywhere closes it.
class HeroEquipSkillInfo : public UIDataController<HeroEquipSkillInfoVo> {
public:
    /// Creates the tip in front of all screens, or returns null when there is no user interface. The caller must destroy it.
    static Ref<HeroEquipSkillInfo> Make();

    void Show(const Ptr<HeroEquipSkillInfoVo>& vo);
    void HideInfo() { Shown(false); }

private:
    using UIDataController::Show;
    void UpdateUI() override;
    void OnClickRaise();

    Ref<Label> txt_name, txt_info;
    Ref<Button> btnRaise;
    Ref<Image> rimg_skill;
};

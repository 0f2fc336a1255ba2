#pragma once

#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

struct HeroEquipSkillInfoVo {
    Ptr<User_equip> ue; // the piece whose skill is shown
};

/// The tip for the skill that a weapon brings: name, level and what it does. A tap anywhere closes it.
class HeroEquipSkillInfo : public UIDataController<HeroEquipSkillInfoVo> {
public:
    /// Opens it above all screens. Its owner destroys it; it is null when there is no interface.
    static Ref<HeroEquipSkillInfo> Make();

    void Show(const Ptr<HeroEquipSkillInfoVo>& vo);
    void HideInfo() { Shown(false); }

private:
    using UIDataController::Show;
    void UpdateUI() override;

    Ref<Label> txt_name, txt_info;
    Ref<Image> rimg_skill;
};

#pragma once

#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

struct HeroEquipSkillInfoVo {
    Ptr<User_equip> ue; // the piece whose skill is shown
    std::function<void()> raise; // opens the way to the skill's next level; without it there is no button for that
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
    void OnClickRaise();

    Ref<Label> txt_name, txt_info;
    Ref<Button> btnRaise;
    Ref<Image> rimg_skill;
};

#pragma once

#include "data/base/fwdrows.h"
#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class EquipGrowRow;
class EquipStar;
class HeroEquipSkillInfo;
class RedNodeController;
struct User_equip;

namespace equipsystem {

/// The base class for sections of the overview. A section without content is hidden.
class EquipMainInfoCell : public UIDataController<User_equip> { };

/// An overview of the selected piece, with buttons for the panels that improve it.
class EquipMainInfoController : public UIDataController<User_equip> {
public:
    /// Updates all sections.
    void Redraw();
    void UpdateRedMessage();

private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<Widget> obj_non, obj_have, obj_equiped, btnStar, btnEvo, btnStone, btnWash;
    Ref<CommonCell> cell;
    Ref<Label> txt_name, txt_type;
    Ref<EquipStar> star;
    std::vector<Ref<RedNodeController>> redNodes;
    std::vector<Ref<EquipMainInfoCell>> cells;
};

/// The section with the description of a piece.
class EquipMainInfoCell_Info : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};

/// The section with the attributes and the bonus for the level.
class EquipMainInfoCell_Base : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_prop;
};

/// The section with the level, and the experience for the next one.
class EquipMainInfoCell_Strengthen : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_lv, txtExp;
    Ref<Bar> slide;
};

/// The section with the additional attributes, whose values are random.
class EquipMainInfoCell_Grow : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    std::vector<Ref<EquipGrowRow>> obj_prop;
};

/// The section with the gems. It is hidden until a slot is unlocked.
class EquipMainInfoCell_Gem : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    std::vector<Ref<Image>> imgs, lockObjs;
};

/// The section with a weapon's skill. A click on the picture opens the skill's description.
class EquipMainInfoCell_Skill : public EquipMainInfoCell {
public:
    void OnClickBtnSkillIcon();
    void HideSkillInfo();

private:
    void UpdateUI() override;
    void OnDisable() override { HideSkillInfo(); }

    Ref<Label> txt_info;
    Ref<Image> rimg_skill;
    Ref<HeroEquipSkillInfo> info;
};

/// The section with the effect of a second skill.
class EquipMainInfoCell_Add : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};

}

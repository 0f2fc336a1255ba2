#pragma once

#include "data/tables/fwd.h"
#include "platform/data.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class EquipGrowRow;
class EquipStar;
class HeroEquipSkillInfo;
class RedNodeController;
struct User_equip;

namespace equipsystem {

/// A section of the overview. One that has nothing to show takes no place.
class EquipMainInfoCell : public UIDataController<User_equip> { };

/// The chosen piece: what it is, what it can do, and the ways to the panels that work on it.
class EquipMainInfoController : public UIDataController<User_equip> {
public:
    /// Draws the present piece anew.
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

/// Shows the description of a piece.
class EquipMainInfoCell_Info : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};

/// Its attributes, and what its level adds.
class EquipMainInfoCell_Base : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_prop;
};

/// Its level, and the experience for the next one.
class EquipMainInfoCell_Strengthen : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_lv, txtExp;
    Ref<Bar> slide;
};

/// Its rolled attributes.
class EquipMainInfoCell_Grow : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    std::vector<Ref<EquipGrowRow>> obj_prop;
};

/// Its gems. Shown once a slot is open.
class EquipMainInfoCell_Gem : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    std::vector<Ref<Image>> imgs, lockObjs;
};

/// The weapon's own skill. A click on its picture opens the skill's tip.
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

/// What a second skill does.
class EquipMainInfoCell_Add : public EquipMainInfoCell {
private:
    void UpdateUI() override;

    Ref<Label> txt_info;
};

}

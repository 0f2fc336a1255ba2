#pragma once

#include "data/tables/fwd.h"
#include "features/skills/screens/tips/pointtip.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;
struct User_skill;

struct TipSkillInfoVo {
    glm::vec2 position { 0 }; // on the screen
    Ptr<User_skill> uSkill;
};

/// One skill: what it does now and at its next level, and what opens that.
class TipSkillInfo : public PointTip {
public:
    void Show(const TipSkillInfoVo& vo);

private:
    void ShowNext(const User_skill& skill);

    Ref<Label> txtSkillName, txtLv, txtContent, txtNextInfo;
};

struct TipTacticsInfoVo {
    glm::vec2 position { 0 };
    Ptr<User_pet> up; // the main role
    Ptr<Base_skill_tactics> bst;
    int32_t tacticsIndex = 0; // its slot
};

/// One tactic of the main role. A slot without a rule stays closed and has no tip.
class TipTacticsInfo : public PointTip {
public:
    void Show(const TipTacticsInfoVo& vo);

private:
    Ref<Label> txtSkillName, txtContent, txtNextInfo, txtMainCD;
};

/// A skill of somebody whom the player may not have: a record, or a table row.
class TipPetHeroSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> img_skillIcon;
    Ref<Label> txt_name, txt_info;
};

/// All that a hero can learn, as it will be at level 60.
class TipPetSkillInfo : public UIDataController<Base_pet> {
public:
    Ref<List> tableView;

private:
    void UpdateUI() override;
    void UpdateUINull() override;
};

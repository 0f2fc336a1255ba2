#pragma once

#include "data/base/fwdrows.h"
#include "features/skills/screens/tips/pointtip.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;
struct User_skill;

struct TipSkillInfoVo {
    glm::vec2 position { 0 }; // a point of the screen
    Ptr<User_skill> uSkill;
};

/// A tip about one skill: its effect now and at the next level, and the condition for that level.
class TipSkillInfo : public PointTip {
public:
    void Show(const TipSkillInfoVo& vo);

private:
    void ShowNext(const User_skill& skill);

    Ref<Label> txtSkillName, txtLv, txtContent, txtNextInfo;
};

struct TipTacticsInfoVo {
    glm::vec2 position { 0 };
    Ptr<User_pet> up; // the main hero
    Ptr<Base_skill_tactics> bst;
    int32_t tacticsIndex = 0; // the tactic's slot
};

/// A tip about one of the main hero's tactics. A slot that can't be unlocked has no tip.
class TipTacticsInfo : public PointTip {
public:
    void Show(const TipTacticsInfoVo& vo);

private:
    Ref<Label> txtSkillName, txtContent, txtNextInfo, txtMainCD;
};

/// The cell of a skill in a tip about a hero whom the player may not have. Accepts a User_skill or a table row.
class TipPetHeroSkillCell : public Cell {
public:
    void Show(const Any& given) override;

private:
    Ref<Image> img_skillIcon;
    Ref<Label> txt_name, txt_info;
};

/// The list of all skills that a hero can learn, with their values at level 60.
class TipPetSkillInfo : public UIDataController<Base_pet> {
public:
    Ref<List> tableView;

private:
    void UpdateUI() override;
    void UpdateUINull() override;
};

#pragma once

#include "data/base/fwdrows.h"
#include "data/heroes/records.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/views/uiviewcontroller.h"

class TipSkillInfo;
struct User_skill;

/// A list that can't be scrolled while `movable` is false.
class StillList : public List {
public:
    bool movable = true;

private:
    bool TakesDrag(glm::vec2 way) const override { return movable && List::TakesDrag(way); }
};

/// The icon of a skill, while it is dragged from the list and when it is in a slot.
class HeroSkillIcon : public FollowObjRes {
public:
    const Ptr<User_skill>& UserSkill() const { return uSkill; }
    void UserSkill(const Ptr<User_skill>& skill);
    void SetSelect(bool visible, float shine);

private:
    Ref<Image> icon;
    Ref<Widget> fx_select;
    Ptr<User_skill> uSkill;
};

/// Shows how many points of one kind the hero needs for the burst mode.
class SkillPointCell : public Row {
public:
    void Show(const User_skill_pointData& need);

private:
    Ref<Image> img_icon;
    Ref<Label> txt_num;
};

class SkillPointPage;

/// A skill in the list: its level, and the button that learns or raises it.
class HeroSkillCell : public UIDataController<User_skill> {
protected:
    void UpdateUI() override;
    /// Shows the level, the button and the conditions. Ordinary heroes and the main hero have different ones.
    virtual void ShowLevel();
    virtual void OnUpgradeClick();
    Ref<SkillPointPage> Page() const;
    const User_pet& Hero() const;
    /// Returns the rule that unlocks the skill for this kind of hero, or null.
    Ptr<Base_skill_open> Rule() const;

    Ref<Image> icon;
    Ref<Label> txtName, txtLv, txtInfo, txtCost, txtOpen, txt_coldDown;
    Ref<FollowObjDrag> followDrag;
    Ref<Button> btnUpgrade;
    Ref<Widget> objIsEquipped;
};

/// The base class of the pages for skill points. It has the list of skills, the slots into which skills are dragged, and the points that
/// the burst mode needs.
class SkillPointPage : public UIDataController<User_pet> {
public:
    void OnLearnSkill(const Ref<HeroSkillCell>& cell);
    virtual void OnUpgradeSkill(const Ref<HeroSkillCell>& cell);
    /// Returns the slot of an equipped skill, or 0. Skills may have other positions, which only matter in battles.
    int32_t SlotOf(const User_skill& skill) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void UpdateUI() override;
    virtual std::vector<Ptr<User_skill>> Listed() const { return data->Skills(); }
    virtual std::string FormatSkillPoint() const = 0;
    void UpdateUISkillPoint() { txtSkillLeastInfo->text = FormatSkillPoint(); }
    /// Called after a skill was learnt or raised.
    virtual void OnGrown() { }
    /// Adds the parameters of the request for a skill `from` that is dropped on the skill `to`.
    virtual void Replace(json::object& params, const Ref<FollowObjRes>& from, const Ref<FollowObjRes>& to) const;

    Ref<StillList> tbView;

private:
    void OnChanged(const Ptr<User_pet>& hero);
    void ShowEquipped();
    void ShowBurstNeeds(const Base_pet& row);
    void Send(json::object params);
    void Grown(Widget& from);
    void Tell(const Ref<FollowObjRes>& icon);

    Ref<TipSkillInfo> info;
    std::vector<Ref<FollowObjTarget>> transEquipedSkill; // the slots for equipped skills
    Ref<Image> CareerImg;
    Ref<Label> txtSkillLeastInfo;
    Ref<Widget> fx_select, spcContainer, burstContainer;
    Ptr<FollowObjVoSetting> setting;
};

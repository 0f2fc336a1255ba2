#pragma once

#include "features/skills/screens/points/skillpointpage.h"

class Countdown;

struct TipBuySkillDialogVo {
    std::function<void()> OnClickBuySkill, OnClickVIP;
};

/// A window that sells skill points for pearls (the premium currency). The VIP level limits the number of purchases a day.
class TipBuySkillDialog : public UIViewController<TipBuySkillDialogVo> {
private:
    void UpdateUI() override;
    void OnClickBuy();
    void OnClickVip();

    Ref<Label> txtContent;
    Ref<Button> btnBuy, btnVip;
    int32_t price_ = 0;
};

/// The page for the skill points that all ordinary heroes share. New points are added with time.
class HeroSkillController : public SkillPointPage {
private:
    void OnEnable() override;
    void OnDisable() override;
    void UpdateUI() override;
    void OnGrown() override { UpdateSkillTime(); }
    std::string FormatSkillPoint() const override;
    void UpdateSkillTime();
    void OnClickAddSkillStudyPoint();
    void Buy();

    Ref<Widget> skillAdd;
};

/// A skill of the main hero, who has separate skill points.
class HeroSkillCell_MainRole : public HeroSkillCell {
private:
    void ShowLevel() override;
    void OnUpgradeClick() override;
    Ptr<Base_skill_lv> NextLv() const;
    int32_t NeededLv() const;

    Ref<Widget> canUpgrade;
};

/// The page for the main hero's skill points.
class HeroSkillControllerMainRole : public SkillPointPage {
public:
    int32_t Points() const;

private:
    void OnDisable() override;
    void OnFrame() override;
    std::vector<Ptr<User_skill>> Listed() const override;
    std::string FormatSkillPoint() const override;
    void OnUpgradeSkill(const Ref<HeroSkillCell>& cell) override;
    void OnGrown() override;
    void Replace(json::object& params, const Ref<FollowObjRes>& from, const Ref<FollowObjRes>& to) const override;
    void OnClickResetEquipedSkill();
    void OnClickResetSkillPoint();
    void OnClickAddSkillStudyPoint();
    void Ask(const char* request);

    float misMoveEnable = 0; // seconds until the list can be scrolled again
};

/// Requests the next shared skill point from the server when it is due. The component belongs to the main screen.
class HeroSkillReNew : public Component {
private:
    void OnStart() override { Repeat(0, 2, "UpdateTime"); }
    void UpdateTime();
};

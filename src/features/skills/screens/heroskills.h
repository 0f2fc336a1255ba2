#pragma once

#include "ui/common/heroes/heropanelpage.h"

struct User_skill;

/// A skill with the way to its next level.
class HeroSkillCell : public Cell {
public:
    void Show(const Any& given) override;
    const Ptr<User_skill>& Skill() const { return skill_; }

    Signal<Ref<HeroSkillCell>> raise;
    Ref<Button> btnLvUp;

private:
    void OnClickLvUp() { raise(*this); }

    Ref<Image> skillIcon;
    Ref<Label> txtName, txtLV, txtInfo, txtMoney, txtCD;
    Ptr<User_skill> skill_;
};

/// All that a hero has learnt, and what each further level costs.
class HeroSkillPage : public HeroPanelPage {
private:
    void UpdateUI() override;
    void ClickLeUp(Ref<HeroSkillCell> cell);
    /// Why it can't rise now; empty if it can.
    std::string Hindrance(const User_skill& skill) const;

    Ref<Column> rows;
};

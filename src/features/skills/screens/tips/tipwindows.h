#pragma once

#include "data/base/fwdrows.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class TipPetSkillInfo;
struct User_pet;
struct User_skill;

/// Small tips about heroes, skills and equipment.
namespace TipWindows {

/// A tip with a title and two lines. A touch closes it.
class SimpleSkillTip : public Column {
public:
    void setInfo(const std::string& title, const std::string& content, const std::string& content2);
    void hidden() { Shown(false); }

private:
    bool TakesPress() const override { return true; }
    void OnClick(const Touch&) override { hidden(); }

    Ref<Label> txt_title, txt_content, txt_content2;
};

class Tip_Skill : public Column {
public:
    /// Shows the effect that the skill has when this hero uses it.
    void display(const Base_skill& bSkill, const User_pet& hero);

private:
    Ref<Label> title, info;
};

class Tip_BibleEquip : public Column {
public:
    /// Shows the badge of this rank; 0 hides it.
    void SetRank(int32_t rank);

private:
    Ref<Image> imgRank;
    std::vector<std::string> ranks; // the pictures for the ranks, beginning with rank 1
};

/// A text with lines about bonds, which give heroes an advantage together.
class fetterContent : public Column {
public:
    enum class addTextType : int32_t { gray, white, golden, coffee };

    /// Returns the Chinese numeral for a single digit, or an empty text for other numbers.
    static std::string starToChs(int32_t star);
    /// Returns an attribute's name in Chinese, such as "基础物攻" (base attack) for "atkW" or "$atkW".
    static std::string pre(std::string_view key);
    /// Appends a text in one of the colours. With `coffee`, the text has the label's own colour.
    static void appendText(Label& txt, addTextType type, const std::string& info);
    Ref<Label> AddLine();
    void clear();
};

/// A tip about a hero from the tables, with two sides: one describes the hero, the other one the hero's bonds. A touch on a skill shows its
/// description.
class Tip_Hero : public UIViewController<Base_pet> {
public:
    /// Shows a hero's description, skills and bonds. `relation` is ignored.
    void setEventNData(const Ptr<Base_pet>& bp, const std::string& relation);
    /// Shows a skill's description for level 1 and for its present level.
    void showSkillTip(const User_skill& skill);

private:
    void UpdateUI() override;
    void Toggle();
    void ShowSide(bool isFetter);
    void OnPick(int32_t row);

    Ref<CommonCell> itemcell;
    Ref<Label> baseInfo, info;
    Ref<Widget> baseContent;
    Ref<TipPetSkillInfo> skillPanel;
    Ref<fetterContent> fetter;
    Ref<SimpleSkillTip> simpleSkillTip;
    Ref<Button> btn_HeroFetter;
};

}

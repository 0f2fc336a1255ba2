#include "features/skills/screens/tips/tipwindows.h"

#include "data/base/dataport.h"
#include "data/heroes/bondsport.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/screens/tips/skilltips.h"
#include "game/func.h"
#include "platform/values/lists.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(TipWindows::SimpleSkillTip, txt_title, txt_content, txt_content2)
DESCRIBE(TipWindows::Tip_Skill, title, info)
DESCRIBE(TipWindows::Tip_BibleEquip, imgRank, ranks)
DESCRIBE(TipWindows::fetterContent)
DESCRIBE(TipWindows::Tip_Hero, itemcell, baseInfo, info, baseContent, skillPanel, fetter, simpleSkillTip, btn_HeroFetter, Toggle, OnPick)

namespace TipWindows {

using M::Language;

void SimpleSkillTip::setInfo(const std::string& title, const std::string& content, const std::string& content2)
{
    txt_title->text = title;
    txt_content->text = content;
    txt_content2->text = content2;
    txt_content2->Shown(!content2.empty());
    Shown(true);
}

void Tip_Skill::display(const Base_skill& bSkill, const User_pet& hero)
{
    title->text = bSkill.name;
    info->text = User_skill(hero.lv, hero.pid, bSkill.id, /*equip=*/0).Info();
}

void Tip_BibleEquip::SetRank(int32_t rank)
{
    imgRank->Shown(rank != 0);
    if (rank != 0)
        imgRank->src = ranks.at(size_t(rank) - 1);
}

// ---- Lines about bonds between heroes ----

std::string fetterContent::starToChs(int32_t star)
{
    constexpr const char* digits[] { "零", "一", "二", "三", "四", "五", "六", "七", "八", "九" };
    return star >= 0 && star <= 9 ? digits[star] : "";
}

std::string fetterContent::pre(std::string_view key)
{
    constexpr std::pair<std::string_view, const char*> names[] { { "hp", "生命" }, { "atkW", "物攻" }, { "atkM", "魔攻" },
        { "defW", "物防" }, { "defM", "魔防" }, { "spd", "速度" }, { "lucky", "幸运" }, { "skillPr", "特技" } };
    if (key.starts_with('$'))
        key.remove_prefix(1);
    const auto found = std::ranges::find(names, key, [](const auto& each) { return each.first; });
    return std::string("基础") + (found == std::end(names) ? "" : found->second);
}

void fetterContent::appendText(Label& txt, addTextType type, const std::string& info)
{
    constexpr const char* colors[] { "#CECECEFF", "#FFFFFFFF", "#FFBA30FF" };
    txt.text += type == addTextType::coffee ? info : fmt::format("<color=\"{}\">{}</color>", colors[size_t(type)], info);
}

Ref<Label> fetterContent::AddLine()
{
    const auto line = AddChild<Label>();
    line->wrap = true;
    return line;
}

void fetterContent::clear()
{
    while (!Kids().empty())
        Kids().front()->object->Destroy(When::Now);
}

// ---- The tip about a hero ----

void Tip_Hero::UpdateUI()
{
    skillPanel->tableView->pick.RemoveAll();
    skillPanel->tableView->pick.Add(*this, &Tip_Hero::OnPick);
    setEventNData(data, "");
}

void Tip_Hero::setEventNData(const Ptr<Base_pet>& bp, const std::string&)
{
    itemcell->Data(New<CommonCellData>(bp));
    baseInfo->text = Func::ColorQuality(bp->name, bp->quality);
    info->text = bp->info;
    skillPanel->Data(bp);
    fetter->clear();
    for (const int32_t id : values::Numbers(bp->fettersid))
        if (const auto bond = DataPort::fetter->ListFetters.Find(id)) {
            const auto line = fetter->AddLine();
            fetterContent::appendText(*line, fetterContent::addTextType::golden, bond->name);
            fetterContent::appendText(*line, fetterContent::addTextType::gray, "  " + bond->info);
        }
    simpleSkillTip->hidden();
    ShowSide(false);
}

void Tip_Hero::Toggle()
{
    simpleSkillTip->hidden();
    ShowSide(baseContent->Shown());
}

/// Shows the hero's bonds, or the description and the skills.
void Tip_Hero::ShowSide(bool isFetter)
{
    baseContent->Shown(!isFetter);
    fetter->Shown(isFetter);
    btn_HeroFetter->frame = isFetter ? "tabon" : "quiet";
    btn_HeroFetter->text = Language::DebugGet(isFetter ? "skills/skills" : "heroes/bonds");
}

void Tip_Hero::OnPick(int32_t row) { showSkillTip(*skillPanel->tableView->Rows().at(size_t(row)).Record<User_skill>()); }

void Tip_Hero::showSkillTip(const User_skill& skill)
{
    const auto info = [&](int32_t lv) {
        return Language::DebugGet(11022, // "{0}{1}: {2}"
            { "", Language::DebugGet(340, { int64_t(lv) }), User_skill(lv, skill.pid, skill.skillid, /*equip=*/0).Info() }); // "Lv. {0}"
    };
    simpleSkillTip->setInfo(skill.BSkill()->name, info(1), info(skill.lv));
}

}

#include "features/skills/screens/tips/skilltips.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "features/skills/model/tactics.h"

#include <fmt/format.h>

DESCRIBE(TipSkillInfo, txtSkillName, txtLv, txtContent, txtNextInfo)
DESCRIBE(TipTacticsInfo, txtSkillName, txtContent, txtNextInfo, txtMainCD)
DESCRIBE(TipPetHeroSkillCell, img_skillIcon, txt_name, txt_info)
DESCRIBE(TipPetSkillInfo, tableView)

using M::Language;

void TipSkillInfo::Show(const TipSkillInfoVo& vo)
{
    const User_skill& skill = *vo.uSkill;
    txtSkillName->text = skill.BSkill()->name;
    txtLv->text = fmt::format("L{}", skill.lv);
    ShowNext(skill);
    Place(vo.position, { 0, -1 }, *txtSkillName);
}

namespace {

/// Returns the hero's level that is needed for the skill's next level. Main heroes' skills have their own rules for the levels that skill
/// points can reach.
int32_t LevelForNext(const User_skill& skill)
{
    constexpr int32_t highestByPoints = 20;
    const auto hero = Rows<Base_pet>().Find(skill.pid);
    const auto rule = hero && hero->IsRole() && skill.lv < highestByPoints
        ? DataPort::pet->ListBaseSkillLv.First(
              [&](const Base_skill_lv& row) { return row.sort == skill.BSkill()->sort && row.lv == skill.lv + 1; })
        : nullptr;
    return rule ? rule->pet_lv : skill.lv + 1;
}

}

/// Shows the next level of a skill. If the skill is locked and no rule unlocks it, the texts stay unchanged.
void TipSkillInfo::ShowNext(const User_skill& skill)
{
    const int32_t sort = skill.BSkill()->sort;
    if (skill.lv >= skill.BSkill()->maxlv) {
        txtNextInfo->text = Language::DebugGet(1053); // "Highest level"
        txtContent->text = skill.Info();
    } else if (skill.lv == 0) {
        const auto opens = DataPort::pet->ListBaseSkillOpen.First(
            [=](const Base_skill_open& row) { return row.sort == sort && row.type == 0; }); // type 0: by level
        if (!opens)
            return;
        txtNextInfo->text = fmt::format("({})", Language::DebugGet(1052, { int64_t(opens->lv) })); // "Opens at level {0}"
        txtContent->text = skill.Info();
    } else {
        const auto later = skill.Copy();
        ++later->lv;
        txtNextInfo->text = fmt::format("({})", Language::DebugGet(1054, { int64_t(LevelForNext(skill)) })); // "Next level at hero…"
        txtContent->text = Language::DebugGet(1055, { skill.Info(), later->Info() }); // "{0}  Next: {1}"
    }
}

void TipTacticsInfo::Show(const TipTacticsInfoVo& vo)
{
    txtSkillName->text = vo.bst->name;
    const auto rule = TacticsRule(vo.up->pid, vo.tacticsIndex);
    if (!rule)
        return Hide();
    txtNextInfo->text = vo.up->lv > rule->openlv ? "" : Language::DebugGet(400, { int64_t(rule->openlv) }); // "Opens at level {0}."
    txtNextInfo->Shown(!txtNextInfo->text.empty());
    const User_skill_tactics tactics(0, vo.bst->id);
    txtContent->text = Language::WithBreaks(tactics.Info());
    const auto skill = tactics.GetMainSkill();
    // The cooldown is omitted if the tactic's text contains it already, as part of the skill's description.
    const auto has = [](const std::string& text, const std::string& part) { return text.find(part) != text.npos; };
    const bool isTold = skill && has(skill->BSkill()->info, "#s_cd#") && has(vo.bst->info, fmt::format("#s_{}#", skill->BSkill()->id));
    txtMainCD->text = skill && !isTold ? Language::DebugGet(417, { int64_t(skill->CD()) }) : ""; // "Cooldown: {0} s"
    txtMainCD->Shown(!txtMainCD->text.empty());
    Place(vo.position, { 0, -1 }, *txtSkillName); // above the slot, so that its neighbours and the button aren't covered
}

void TipPetHeroSkillCell::Show(const Any& given)
{
    const auto skill = given.Record<User_skill>();
    const auto row = skill ? skill->BSkill() : given.Record<Base_skill>();
    if (skill)
        txt_info->text = skill->Info();
    txt_name->text = row->name;
    AssetBundleTrack::GetSetImageSprite(img_skillIcon, "icon/skill", row->urlPic);
}

void TipPetSkillInfo::UpdateUI()
{
    constexpr int32_t shownLevel = 60;
    std::vector<Ptr<User_skill>> skills;
    for (const auto& row : data->GetListSkills(data->career))
        skills.push_back(New<User_skill>(shownLevel, data->id, row->id, /*equip=*/0));
    tableView->Rows(skills);
}

void TipPetSkillInfo::UpdateUINull() { tableView->Rows(std::vector<Any>()); }

#include "features/skills/screens/heroskills.h"

#include "assets/packs/assetbundletrack.h"
#include "core/awards.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/pet.h"
#include "data/records/skill.h"
#include "data/records/user.h"
#include "data/tables/dbhandle.h"
#include "data/tables/language.h"
#include "data/tables/skills.h"
#include "features/gems-items/model/itemport.h"
#include "features/tutorials/model/teach.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(HeroSkillCell, btnLvUp, skillIcon, txtName, txtLV, txtInfo, txtMoney, txtCD, OnClickLvUp)
DESCRIBE(HeroSkillPage, rows)

using M::Language;

void HeroSkillCell::Show(const Any& given)
{
    skill_ = given.Record<User_skill>();
    const auto row = skill_->BSkill();
    const bool isFull = skill_->lv >= row->maxlv;
    AssetBundleTrack::GetSetImageSprite(skillIcon, "icon/skill", row->urlPic);
    skillIcon->grey = skill_->lv < 1;
    txtName->text = row->name;
    txtLV->text = isFull ? Language::DebugGet(61) : Language::DebugGet(340, { int64_t(skill_->lv) });
    txtInfo->text = skill_->Info();
    txtCD->text = row->cd > 0 ? Language::DebugGet(1033, { int64_t(row->cd) }) : "";
    txtMoney->text = std::to_string(row->GoldGet(std::max(1, skill_->lv)));
    txtMoney->Parent()->Shown(!isFull);
    btnLvUp->grey = isFull || skill_->lv < 1;
}

void HeroSkillPage::UpdateUI()
{
    std::vector<Ptr<User_skill>> skills;
    for (const User_pet::Skillset* set : { &data->DicSkillNormal(), &data->DicSkillAoyi() }) {
        if (const auto career = set->find(data->curCareer()); career != set->end())
            std::ranges::copy(career->second->listUser, std::back_inserter(skills));
    }
    for (size_t i = 0; i < std::max(skills.size(), rows->Kids().size()); ++i) {
        if (i == rows->Kids().size())
            templates.Make<HeroSkillCell>("HeroSkillCell", *rows)->raise.Add(*this, &HeroSkillPage::ClickLeUp);
        auto* const cell = static_cast<HeroSkillCell*>(rows->Kids()[i]);
        cell->Shown(i < skills.size());
        if (i < skills.size())
            cell->Show(skills[i]);
    }
}

std::string HeroSkillPage::Hindrance(const User_skill& skill) const
{
    const auto row = skill.BSkill();
    if (data->lv == 0)
        return Language::DebugGet(1010);
    if (skill.lv < 1)
        return Language::DebugGet(1026);
    if (skill.lv >= row->maxlv)
        return Language::DebugGet(1028);
    if (skill.lv >= data->lv)
        return Language::DebugGet(1029);
    const auto rule = DBH().SelectFirstDB<Base_skill_lv>("base_skill_lv", fmt::format("lv = {}", skill.lv));
    if (rule && data->lv < rule->pet_lv)
        return Language::DebugGet(1030, { int64_t(rule->pet_lv) });
    if (DataPort::user->data->gold < row->GoldGet(skill.lv))
        return Language::DebugGet(62);
    for (const Award& cost : ReadAwards(row->ResourcesGet(skill.lv, data->pid), "base_skill.upneeditem")) {
        if (DataPort::item->GetUserHasNum(cost.Head()) < cost.count)
            return Language::DebugGet(348);
    }
    return "";
}

void HeroSkillPage::ClickLeUp(Ref<HeroSkillCell> cell)
{
    const auto skill = cell->Skill();
    if (const std::string hindrance = Hindrance(*skill); !hindrance.empty())
        return TipPort::ViewSys(hindrance);
    constexpr int32_t ultimate = 3;
    const auto row = skill->BSkill();
    Request("Skill.UpdateSkillLv",
        { { "career", data->curCareer() }, { "pid", data->pid }, { "skillid", row->id }, { "type", row->type == ultimate ? 1 : 0 } })
        .Locks(cell->btnLvUp)
        .Send(*this, [cell](HeroSkillPage& page, const json::object& reply) {
            page.world.Get<audio::Mixer>().Play("HeroExpUp");
            page.Gained(reply, *cell);
            cell->scale = glm::vec2(1.04f);
            page.world.tweens.To(*cell, &Widget::scale, glm::vec2(1), .4).With(Ease::BackOut);
            Teach::StepNext("SkillLvUp");
        });
}

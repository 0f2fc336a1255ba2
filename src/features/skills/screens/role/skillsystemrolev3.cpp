#include "core/above/teach.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/ultimates.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/skills/screens/role/skillsystemrole.h"
#include "net/request.h"
#include "platform/audio/mixer.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

DESCRIBE(SkillSystemRoleV3, aoyiSkillCells, skillPuts, toApi2, onClickDownAllSkill)

void SkillSystemRoleV3::OnCreate()
{
    SkillSystemRole::OnCreate();
    using Icon = Ref<FollowObjRes>;
    const Ref<SkillSystemRoleV3> self(*this);
    setting->onPutRes = [self](const Ref<FollowObjTarget>&, const Icon&) { self->toApi(); };
    setting->onReplaceRes = [self](const Icon&, const Icon&) { self->toApi(); };
    setting->onRemoveRes = [self](const Icon&) { self->toApi(); };
    for (const auto& cell : aoyiSkillCells)
        cell->OnClickCell = &SkillSystemRole::OpenSkill;
}

/// Discards changes that haven't been sent to the server yet.
void SkillSystemRoleV3::OnDisable()
{
    SkillSystemRole::OnDisable();
    CancelLater("toApi2");
}

/// Shows the skills. If a master's ultimate skill is in use, it is on the last button, in place of the hero's own.
void SkillSystemRoleV3::ShowSkills()
{
    listVo = Skills(SkillStatuVo::Normal);
    const auto ultimates = Skills(SkillStatuVo::Aoyi);
    listVo.insert(listVo.end(), ultimates.begin(), ultimates.end());
    Fill(aoyiSkillCells, listVo);
    if (const auto chosen = ChosenUltimate(*data, Career())) {
        const auto vo = New<SkillSystemCellVo>();
        vo->bs = chosen;
        vo->type = SkillSystemCellVo::Ultimate;
        vo->skillLv = vo->putPos = 1; // so that Before() finds it on the last button
        listVo.push_back(vo);
    }
    initSkillPut();
}

/// Puts the icons of the chosen skills onto the buttons to which they are assigned.
void SkillSystemRoleV3::initSkillPut()
{
    for (const auto& slot : skillPuts)
        removeFollow(slot);
    for (const auto& [button, skill] : Before())
        if (button <= std::ssize(skillPuts))
            addFollow(skillPuts[button - 1], SkillSystemCellVo::Find(listVo, skill));
    for (size_t i = 0; i < std::min<size_t>(2, skillPuts.size()); ++i)
        skillPuts[i]->Enabled(!TeachStepManage::IsTeach()); // During the tutorial, the player can't drop skills on the first two buttons.
}

/// Puts a skill's icon onto a button.
void SkillSystemRoleV3::addFollow(const Ref<FollowObjTarget>& slot, const Ptr<SkillSystemCellVo>& vo)
{
    const auto icon = templates.Make<SkillPutCell_Res>("SkillPutCell_Res", *slot);
    icon->tag = slot->tag;
    icon->SetTarget(slot);
    icon->GoHome();
    icon->setData(vo);
}

/// Removes the icon from a button. Returns false if there is none.
bool SkillSystemRoleV3::removeFollow(const Ref<FollowObjTarget>& slot)
{
    if (!slot->curRes)
        return false;
    std::exchange(slot->curRes, nullptr)->object->Destroy();
    return true;
}

/// Returns the skills that the buttons have according to the hero's record.
SkillPuts SkillSystemRoleV3::Before() const
{
    SkillPuts puts;
    for (const auto& vo : listVo)
        if (vo->isPutOn() && vo->skillLv > 0)
            puts[vo->type == SkillSystemCellVo::Ultimate ? ultimateButton : vo->putPos] = vo->bs->id;
    return puts;
}

/// Returns the skills whose icons are on the buttons now.
SkillPuts SkillSystemRoleV3::Now() const
{
    SkillPuts puts;
    for (size_t i = 0; i < skillPuts.size(); ++i)
        if (const auto icon = skillPuts[i]->curRes ? skillPuts[i]->curRes->object->Find<SkillPutCell_Res>() : nullptr; icon && icon->VO())
            puts[static_cast<int32_t>(i) + 1] = icon->VO()->bs->id;
    return puts;
}

/// Sends the changes after a tenth of a second, together with others that are made in the meantime.
void SkillSystemRoleV3::toApi()
{
    CancelLater("toApi2");
    Later(.1, "toApi2");
}

/// Sends which buttons have other skills now. If the server refuses, the icons return to their old buttons.
void SkillSystemRoleV3::toApi2()
{
    const SkillPuts before = Before(), now = Now();
    ShowPut(before, now);
    Request("Skill.equipSKillOrAoyi", SkillChanges(Career(), before, now))
        .Send(*this, [](SkillSystemRoleV3&) { Teach::StepNext("SkillPut"); }, &SkillSystemRoleV3::initSkillPut);
}

/// Plays an effect on each button that has another skill than before.
void SkillSystemRoleV3::ShowPut(const SkillPuts& before, const SkillPuts& now)
{
    bool isPut = false;
    for (const auto& [button, skill] : now) {
        const auto old = before.find(button);
        if (old != before.end() && old->second == skill)
            continue;
        templates.Make("SkillPutEffect", *skillPuts[button - 1]);
        isPut = true;
    }
    if (isPut)
        world.Get<audio::Mixer>().Play("SkillPut");
}

/// Takes all skills off their buttons.
void SkillSystemRoleV3::onClickDownAllSkill()
{
    if (!guard_.Takes())
        return;
    bool hasChanged = false;
    for (const auto& slot : skillPuts)
        hasChanged |= removeFollow(slot);
    if (hasChanged)
        toApi();
}

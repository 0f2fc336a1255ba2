#include "features/skills/screens/role/skillcells.h"

#include "assets/packs/assetbundletrack.h"
#include "core/above/teach.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(SkillSystemCell_MainRole, follow, rimg_icon, txt_skillName, txtLv, lvUpTip, contLock, select, maxLvSkill, maxLvSkill6, maxLvAoyi)
DESCRIBE(SkillSystemCellAoyi_MainRole, rimg_icon, txt_skillName, txt_skillInfo, obj_select, contLock)
DESCRIBE(SkillPutCell_Res, rimg_icon)

using M::Language;

/// Returns the highest level for skills of this type.
int32_t SkillSystemCell_MainRole::MaxLv() const
{
    const int32_t type = data->bs->type;
    return type == SkillType::Ultimate ? maxLvAoyi : type == SkillType::Extra ? maxLvSkill6 : maxLvSkill;
}

std::string SkillSystemCell_MainRole::Condition() const
{
    if (data->bs->type != SkillType::Ultimate)
        return data->skillUser ? data->skillUser->GetBaseOpenTip(data->index) : "";
    const auto rule = DBH().SelectFirstDB<Base_skill_aoyiopen>("base_skill_aoyiopen", "pid = ?", {}, { data->bp->id });
    return rule ? rule->infoGet() : Language::DebugGet(1026); // "This skill is still locked."
}

/// Shows the skill with its level, or what unlocks it. A learnt skill that isn't on a button yet can be dragged.
void SkillSystemCell_MainRole::UpdateUI()
{
    const auto& row = *data->bs;
    const bool isLearnt = data->skillLv != 0, isFull = data->skillLv == MaxLv();
    AssetBundleTrack::GetSetImageSprite(rimg_icon, "icon/skill", row.urlPic);
    rimg_icon->Shown(true);
    rimg_icon->grey = !isLearnt;
    txt_skillName->text = row.name;
    const bool hasShortCondition = data->bs->type != SkillType::Ultimate && data->skillUser;
    txtLv->text = !isLearnt ? hasShortCondition ? data->skillUser->GetBaseOpenSkillIconInfo(data->index) : Condition()
        : isFull ? Language::DebugGet("满级") // English: "Highest level"
                            : Language::DebugGet(340, { int64_t(data->skillLv) }); // "Lv. {0}"
    follow->dragEnable = isLearnt && !data->isPutOn();
    follow->tagCurr = data->type; // Ultimate skills fit only on their own button.
    contLock->Shown(!isLearnt);
    lvUpTip->Shown(isLearnt && !isFull && data->skillLv != DataPort::user->data->lv);
    UpdataSelect();
}

void SkillSystemCell_MainRole::UpdateUINull()
{
    follow->dragEnable = false;
    txt_skillName->text = txtLv->text = "";
    for (const Ref<Widget>& each : { lvUpTip, select, Ref<Widget>(rimg_icon) })
        each->Shown(false);
    contLock->Shown(true);
}

/// Reports a tap on a learnt skill. For a locked one, tells what unlocks it.
void SkillSystemCell_MainRole::OnClickBtnCell()
{
    if (!data)
        return;
    if (data->skillLv == 0) {
        if (onClickLockSkill)
            onClickLockSkill(Condition());
        else if (data->type != SkillSystemCellVo::Ultimate)
            TipPort::ViewSys(Condition());
        return;
    }
    if (OnClickCell)
        OnClickCell(data);
    Teach::StepNext("ClickSkill");
}

// ---- The slot of a master's skill ----

/// Shows the ultimate skill of a master. It is grey until the main hero may use it.
void SkillSystemCellAoyi_MainRole::UpdateUI()
{
    const auto skill = DBH().GetBaseData<Base_skill>(data->bp->aoyi);
    if (!skill || data->up->BasePet()->aoyi == 0)
        return;
    AssetBundleTrack::GetSetImageSprite(rimg_icon, "icon/skill", skill->urlPic);
    txt_skillName->text = skill->name;
    txt_skillInfo->text = Language::DebugGet("师承--") + data->bp->name; // English: "Taught by "
    const auto& careers = data->up->DicAoyiStatus();
    const auto status = careers.find(data->career);
    const bool isOpen = status != careers.end() && status->second.GetCurStatus(data->pos) != 0;
    rimg_icon->grey = !isOpen;
    contLock->Shown(!isOpen);
    obj_select->Shown(status != careers.end() && status->second.pos == data->pos);
}

void SkillSystemCellAoyi_MainRole::OnClick(const Touch&)
{
    if (OnClickCell && data)
        OnClickCell(data);
}

// ---- The icon of a skill ----

void SkillPutCell_Res::setData(const Ptr<SkillSystemCellVo>& value)
{
    vo = value;
    AssetBundleTrack::GetSetImageSprite(rimg_icon, "icon/skill", vo->bs->urlPic);
}

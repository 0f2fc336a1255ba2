#include "features/skills/screens/role/heroequipmainskill.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/skills/rows.h"
#include "features/skills/screens/panel/skilllvuppanel.h"
#include "platform/values/lists.h"
#include "ui/common/equipment/weaponskill.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(HeroEquipMainSkill, cell, skillIcon, img_skillstate, obj_skillIcon, skillDot, OnClickBtnSkillIcon)

void HeroEquipMainSkill::OnCreate()
{
    DataPort::equip->OnValueChange.Add(*this, &HeroEquipMainSkill::UpdateUI);
    DataPort::pet->onValueChanged.Add(*this, &HeroEquipMainSkill::onChangeValuePet);
}

void HeroEquipMainSkill::onChangeValuePet(const Ptr<User_pet>& hero)
{
    if (hero == DataPort::pet->GetRoleMain())
        UpdateUI();
}

/// Shows the weapon, and the skill of the first piece of worn equipment that has one.
void HeroEquipMainSkill::UpdateUI()
{
    const auto role = DataPort::pet->GetRoleMain();
    if (!role || !Shown())
        return;
    const auto weapon = role->GetWeapon();
    cell->Shown(bool(weapon));
    if (weapon) {
        cell->Data(New<CommonCellData>(weapon));
        cell->onPointerClick = [weapon, role](Ref<CommonCell>) { TipPort::ViewTipEquipCompare(/*from=*/0, weapon, role); };
    }
    const auto& worn = role->Equips();
    const auto found = std::ranges::find_if(worn, [](const auto& piece) { return !piece->BaseEquip()->skillid.empty(); });
    uWeaponSkillEquip = found == worn.end() ? nullptr : *found;
    const auto skill
        = uWeaponSkillEquip ? DBH().GetBaseData<Base_skill>(values::Entry(uWeaponSkillEquip->BaseEquip()->skillid, 0)) : nullptr;
    obj_skillIcon->Shown(skill && !skill->urlPic.empty());
    if (!obj_skillIcon->Shown())
        return;
    // A skill with a state has a button in battles; without one, it is always active.
    img_skillstate->src = skill->state.empty() ? "ui/eqpassive" : "ui/eqactive";
    AssetBundleTrack::GetSetImageSprite(skillIcon, "icon/skill", skill->urlPic);
    skillDot->SetNodeName(fmt::format("root/hero/p_{}/skill/career_{}/aoyi_0", role->pid, uWeaponSkillEquip->BaseEquip()->career));
}

/// Opens the description of the weapon's skill, with a button to raise it if that is possible.
void HeroEquipMainSkill::OnClickBtnSkillIcon()
{
    if (!uWeaponSkillEquip)
        return;
    if (!info)
        info = HeroEquipSkillInfo::Make();
    const auto skill = SkillSystemCellVo::WeaponOf(DataPort::pet->GetRoleMain());
    const bool canRise = skill && !SkillRise(*skill).IsFull();
    if (info)
        info->Show(New<HeroEquipSkillInfoVo>(HeroEquipSkillInfoVo {
            uWeaponSkillEquip, canRise ? std::function<void()>([skill] { SkillLvUpPanel::Open(skill); }) : nullptr }));
}

void HeroEquipMainSkill::HideSkillInfo()
{
    if (info)
        std::exchange(info, nullptr)->object->Destroy();
}

/*
 * Fills the tip for a weapon's skill. Show sets the data, from which UpdateUI decides whether the
 * tip and its button are visible. The button hides the tip before it runs the callback.
 */
#include "ui/common/equipment/weaponskill.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/rows.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/equipment/texts.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/uicontroller.h"

DESCRIBE(HeroEquipSkillInfo, txt_name, txt_info, rimg_skill, btnRaise, HideInfo, OnClickRaise)

Ref<HeroEquipSkillInfo> HeroEquipSkillInfo::Make()
{
    const auto canvas = UIController::CanvasFront();
    return canvas ? templates.Make<HeroEquipSkillInfo>("HeroEquipSkillInfo", *canvas->Find<Widget>()) : nullptr;
}

void HeroEquipSkillInfo::Show(const Ptr<HeroEquipSkillInfoVo>& vo)
{
    Data(vo);
    alpha = 1;
}

void HeroEquipSkillInfo::UpdateUI()
{
    btnRaise->Shown(bool(data->raise));
    const auto& skills = data->ue->BaseEquip()->ListSkillID();
    // A piece without a skill hides the tip, as the labels may still hold the texts of an earlier
    // piece.
    Shown(!data->ue->BaseEquip()->skillid.empty());
    if (skills.empty())
        return;
    const auto& skill = *skills.front();
    AssetBundleTrack::GetSetImageSprite(rimg_skill, "icon/skill", skill.urlPic);
    txt_name->text = EquipTexts::SkillName(*data->ue);
    txt_info->text = EquipTexts::SkillInfo(*data->ue);
}

void HeroEquipSkillInfo::OnClickRaise()
{
    // Copied first, so that the call does not depend on the data once the tip is hidden.
    const auto raise = data->raise;
    HideInfo();
    raise();
}

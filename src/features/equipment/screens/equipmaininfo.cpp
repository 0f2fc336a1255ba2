/*
 * Draws the overview of one selected piece. The controller fills the header itself, then passes
 * the same piece to each section, which reads what it needs from the record and its table rows.
 * Sections for random attributes, gems and skills hide themselves when they have nothing to show.
 * Without a piece, the controller swaps the whole content for a placeholder and clears the red
 * dots' names.
 */
#include "features/equipment/screens/equipmaininfo.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/equipment/texts.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/rows.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "features/equipment/screens/growthrow.h"
#include "game/func.h"
#include "platform/values/lists.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/equipment/weaponskill.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

using M::Language;
using namespace equipsystem;

DESCRIBE(equipsystem::EquipMainInfoCell)
DESCRIBE(equipsystem::EquipMainInfoController, obj_non, obj_have, obj_equiped, btnStar, btnEvo, btnStone, btnWash, cell, txt_name, txt_type,
    star, redNodes, cells)
DESCRIBE(equipsystem::EquipMainInfoCell_Info, txt_info)
DESCRIBE(equipsystem::EquipMainInfoCell_Base, txt_prop)
DESCRIBE(equipsystem::EquipMainInfoCell_Strengthen, txt_lv, txtExp, slide)
DESCRIBE(equipsystem::EquipMainInfoCell_Grow, obj_prop)
DESCRIBE(equipsystem::EquipMainInfoCell_Gem, imgs, lockObjs)
DESCRIBE(equipsystem::EquipMainInfoCell_Skill, txt_info, rimg_skill, OnClickBtnSkillIcon)
DESCRIBE(equipsystem::EquipMainInfoCell_Add, txt_info)

/// Shows the piece in all sections of the overview.
void EquipMainInfoController::UpdateUI()
{
    const auto row = data->BaseEquip();
    obj_non->Shown(false);
    obj_have->Shown(true);
    cell->Data(New<CommonCellData>(data));
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    txt_name->text = EquipTexts::Name(*row);
    txt_type->text = Number2String::EquipEvoType(row->evoType);
    star->SetImageShow(*row);
    obj_equiped->Shown(data->position >= 1);
    // The look and the touch state are both set on each update, in both directions, so the button
    // works again when a piece at its highest level is followed by one that can still rise.
    const bool isHighest = data->lv >= row->maxlv;
    Func::SetGrey(btnStar->object, isHighest);
    btnStar->touch = isHighest ? Touchable::Off : Touchable::On;
    for (const auto& section : cells)
        section->Data(data);
    // Runs here and in UpdateUINull(), because the node names contain the id of the piece and
    // would otherwise still point to the previous one.
    UpdateRedMessage();
}

void EquipMainInfoController::UpdateUINull()
{
    obj_non->Shown(true);
    obj_have->Shown(false);
    UpdateRedMessage();
}

// For a piece whose values have changed while it stays selected: the sections get the same record
// again and read it anew. Without a piece it does nothing.
void EquipMainInfoController::Redraw()
{
    if (data)
        UpdateUI();
}

void EquipMainInfoController::UpdateRedMessage()
{
    // The order must match that of `redNodes`, since the two are paired by index. For the piece
    // with id 17, the first node is named "root/equip/ue_17/ue_17_strengthen". Nodes beyond the
    // third are left alone.
    constexpr const char* works[] { "strengthen", "evo", "stone" };
    for (size_t i = 0; i < std::min(redNodes.size(), std::size(works)); ++i)
        redNodes[i]->SetNodeName(data ? fmt::format("root/equip/ue_{0}/ue_{0}_{1}", data->id, works[i]) : "");
}

void EquipMainInfoCell_Info::UpdateUI() { txt_info->text = data->BaseEquip()->info; }

void EquipMainInfoCell_Base::UpdateUI() { txt_prop->text = EquipTexts::BaseWithBonus(*data, "  +", "FFE50AFF"); }

/// Shows the piece's level, and the experience that it has and needs for the next one.
void EquipMainInfoCell_Strengthen::UpdateUI()
{
    const auto row = data->BaseEquip();
    // Cleared first, so that if no row is found for the next level, the text and the bar stay
    // empty instead of showing the values of an earlier piece.
    txtExp->text = "";
    slide->value = 0;
    txt_lv->text = Language::DebugGet(340, { fmt::format("({}/<color=#FFE50AFF>{}</color>)", data->lv, row->maxlv) }); // "Lv. {0}"
    if (data->lv >= row->maxlv) {
        txtExp->text = Language::DebugGet(61); // "Highest level"
        slide->value = 1;
        return;
    }
    // The experience needed is stored in the row of the level to be reached: a piece at level 9
    // looks for level 10 with its own star and strength.
    const auto next = DataPort::equip->ListBaseEquipExp.First(
        [&](const Base_equip_exp& each) { return each.star == row->star && each.strength == row->strength && each.lv == data->lv + 1; });
    if (!next)
        return;
    txtExp->text = fmt::format("{}/{}", data->exp, next->exp);
    // With 30 of 120 the bar stands at 0.25. The casts prevent an integer division, which would
    // give 0, and a need of 0 fills the bar instead of dividing by zero.
    slide->value = next->exp > 0 ? std::clamp(float(data->exp) / float(next->exp), 0.f, 1.f) : 1;
}

/// Shows the additional attributes of the piece, whose values are random.
void EquipMainInfoCell_Grow::UpdateUI()
{
    const auto& lines = data->DicUserEquipGrow();
    Shown(!lines.empty());
    // Goes through the rows on the screen, not the attributes, so rows left over from a piece with
    // more attributes are hidden.
    for (size_t i = 0; i < obj_prop.size(); ++i) {
        obj_prop[i]->Shown(i < lines.size());
        if (i < lines.size())
            obj_prop[i]->Show(*lines[i], data->evolv, EquipGrowRow::UpTo);
    }
}

/// Shows the slots for gems: "0" is locked, "1" is empty, any other number is the id of a gem.
void EquipMainInfoCell_Gem::UpdateUI()
{
    const std::vector<std::string> slots = values::Split(data->gem);
    bool isAnyOpen = false;
    for (size_t i = 0; i < imgs.size(); ++i) {
        // A missing entry counts as locked. With four images and the entries 1201, 1 and 0, the
        // first slot shows its gem, the second is open but empty, and the third and fourth are
        // locked.
        const std::string slot = i < slots.size() ? slots[i] : "0";
        const auto gem = slot == "0" || slot == "1" ? nullptr : DataPort::gem->ListBaseGem.Find(values::ParseInt(slot));
        isAnyOpen |= slot != "0";
        // There must be at least as many locks as images, because at() throws otherwise.
        lockObjs.at(i)->Shown(slot == "0");
        imgs[i]->Shown(bool(gem));
        if (gem)
            AssetBundleTrack::GetSetImageSprite(imgs[i], "icon/gem", gem->urlPic);
    }
    Shown(isAnyOpen);
}

void EquipMainInfoCell_Skill::UpdateUI()
{
    const auto& skills = data->BaseEquip()->ListSkillID();
    Shown(!skills.empty());
    if (skills.empty())
        return;
    // A skill may have no picture, and then the image is hidden while the text still appears.
    rimg_skill->Shown(!skills.front()->urlPic.empty());
    AssetBundleTrack::GetSetImageSprite(rimg_skill, "icon/skill", skills.front()->urlPic);
    txt_info->text = EquipTexts::SkillInfo(*data);
}

void EquipMainInfoCell_Skill::OnClickBtnSkillIcon()
{
    if (!data || data->BaseEquip()->ListSkillID().empty())
        return;
    // The window is created on the first click and reused by later ones. Make() may return null,
    // hence the second test.
    if (!info)
        info = HeroEquipSkillInfo::Make();
    if (info)
        info->Show(New<HeroEquipSkillInfoVo>(data));
}

// Also called when the section is disabled, so the window doesn't outlive it. Clearing `info`
// makes the next click create a new window.
void EquipMainInfoCell_Skill::HideSkillInfo()
{
    if (info)
        info->object->Destroy();
    info = nullptr;
}

/// Shows the second skill, if the piece has one. EquipMainInfoCell_Skill shows the first.
void EquipMainInfoCell_Add::UpdateUI()
{
    const auto& skills = data->BaseEquip()->ListSkillID();
    // The test must come before the access to index 1: a piece with one skill hides this section
    // and leaves its text untouched.
    Shown(skills.size() > 1);
    if (skills.size() > 1)
        txt_info->text = skills[1]->info;
}

#include "features/equipment/screens/equipinfo.h"

#include "assets/packs/assetbundletrack.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/equipsystemvo.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/equipment/texts.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "data/unlocks/openfunc.h"
#include "features/equipment/model/equiphint.h"
#include "features/equipment/screens/growthrow.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(EquipTipGemMain, cells)
DESCRIBE(EquipTipGemCell, icon, lockObj, txtName, txtPro)
DESCRIBE(EquipInfoController, cell, txt_name, txt_lv, txt_type, txt_power_lv, txt_base_prop, txt_info, txt_skill_name, txt_skill_info, star,
    obj_equip, gridObj, skillBlock, growBlock, buttons, img_skill_icon, skillTypeIcon, obj_growProp_container, gems, btn_Sell, btn_replace,
    btn_dress, btn_unDress, btnGem, btnStrong, btnEvo, OnClickBtnUnDress, OnClickBtnDress, OnClickBtnReplace, OnClickBtnGem,
    OnClickBtnStrong, OnClickBtnEvo, OnClickSell)

using M::Language;

// ---- The gems of a piece ----

/// Shows the slots for gems, whose states are separated by commas.
void EquipTipGemMain::UpdateUI()
{
    const std::vector<std::string> slots = values::Split(data->gem);
    Shown(!slots.empty());
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->Shown(i < slots.size());
        if (i < slots.size())
            cells[i]->Data(slots[i]);
    }
}

/// Shows a slot for gems: "0" is locked, "1" is empty, any other number is the id of its gem.
void EquipTipGemCell::UpdateUI()
{
    const auto gem = data == "0" || data == "1" ? nullptr : DataPort::gem->ListBaseGem.Find(values::ParseInt(data));
    icon->Shown(bool(gem));
    lockObj->Shown(data == "0");
    txtPro->text = "";
    if (!gem) {
        txtName->text = data == "0" ? fmt::format("<color=#F8EAC0>{}</color>", Language::DebugGet(2039)) // "Not opened"
                                    : fmt::format("<color=#22E931>{}</color>", Language::DebugGet(3020)); // "Empty socket"
        return;
    }
    AssetBundleTrack::GetSetImageSprite(icon, "icon/gem", gem->urlPic);
    Property property;
    property.InitValueFromJson(gem->property);
    txtName->text = fmt::format("<color=#FFBF00>{}</color>", gem->name);
    txtPro->text = fmt::format("<color=#FFBF00>{}</color>", values::Join(property.ToStringArray(":"), "\n"));
}

// ---- The piece ----

void EquipInfoController::UpdateUI()
{
    const auto row = data->ue->BaseEquip();
    const auto shown = New<CommonCellData>(data->ue);
    shown->hideLv = true;
    cell->Data(shown);
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    txt_name->text = EquipTexts::Name(*row);
    txt_lv->text = Language::DebugGet(204, { int64_t(data->ue->lv) }); // "Lv{0}"
    star->SetImageShow(*row);
    txt_power_lv->text = fmt::format("{}/{}", data->ue->lv, row->maxlv);
    txt_type->text = Number2String::EquipEvoType(row->evoType);
    obj_equip->Shown(data->ue->position >= 1 && data->upet && data->ue->uid == data->upet->uid);
    txt_base_prop->text = EquipTexts::BaseWithBonus(*data->ue, ":", "F8EAC0FF");
    txt_info->text = row->info;
    txt_info->Shown(!row->info.empty());
    ShowGrowth();
    ShowSkill();
    gems->Data(data->ue);
    ShowButtons();
    SetBtnStatus();
}

/// Shows the additional attributes of the piece, whose values are random.
void EquipInfoController::ShowGrowth()
{
    const auto& lines = data->ue->DicUserEquipGrow();
    growBlock->Shown(!lines.empty());
    for (size_t i = 0; i < obj_growProp_container.size(); ++i) {
        obj_growProp_container[i]->Shown(i < lines.size());
        if (i < lines.size())
            obj_growProp_container[i]->Show(*lines[i], data->ue->evolv, EquipGrowRow::Highest);
    }
}

/// Shows the skill that the piece gives, if it has one.
void EquipInfoController::ShowSkill()
{
    const auto& skills = data->ue->BaseEquip()->ListSkillID();
    skillBlock->Shown(!skills.empty());
    if (skills.empty())
        return;
    const Base_skill& skill = *skills.front();
    img_skill_icon->Shown(!skill.urlPic.empty());
    skillTypeIcon->Shown(!skill.urlPic.empty());
    skillTypeIcon->src = skill.state.empty() ? "ui/eqpassive" : "ui/eqactive";
    AssetBundleTrack::GetSetImageSprite(img_skill_icon, "icon/skill", skill.urlPic);
    txt_skill_name->text = EquipTexts::SkillName(*data->ue);
    txt_skill_info->text = EquipTexts::SkillInfo(*data->ue);
}

/// Returns whether the piece belongs to the player, since the panel also shows those of other players.
bool EquipInfoController::IsOwn() const { return DataPort::user->data && data->ue->uid == DataPort::user->data->uid; }

/// Shows the buttons that put a piece on, take it off or sell it.
void EquipInfoController::ShowButtons()
{
    // `from` is 0 for a piece that a hero wears, and 1 for one in the bag or of another player.
    const bool isWorn = data->ue->position >= 1, isFromBag = data->from == 1;
    const auto type = data->ue->BaseEquip()->type;
    const bool isPlaceTaken
        = data->upet && AnyOf(data->upet->Equips(), [type](const User_equip& worn) { return worn.BaseEquip()->type == type; });
    const bool isSpare = isFromBag && !isWorn && IsOwn();
    btn_unDress->Shown(data->from == 0 && IsOwn());
    btn_Sell->Shown(isSpare);
    btn_dress->Shown(isSpare && data->upet && !isPlaceTaken);
    btn_replace->Shown(isSpare && isPlaceTaken);
    buttons->Shown(isSpare || (data->from == 0 && IsOwn()));
}

/// Shows the buttons that lead to gems, strengthening and evolution, which are only for worn pieces.
void EquipInfoController::SetBtnStatus()
{
    const auto row = data->ue->BaseEquip();
    const bool isOffered = data->from == 0 && IsOwn(); // 0: a hero wears it
    const bool isHighest = data->ue->lv >= row->maxlv;
    btnGem->Shown(isOffered && OpenFunc::IsOpen(GemFunction));
    btnStrong->Shown(isOffered && !isHighest && OpenFunc::IsOpen(StrengthenFunction));
    btnEvo->Shown(isOffered && isHighest && row->evo_id != 0 && OpenFunc::IsOpen(EvolutionFunction));
    gridObj->Shown(isOffered);
}

void EquipInfoController::Run(const Action& action) const
{
    if (action)
        action(data);
}

/// Opens the equipment screen for this piece, with the page for one kind of improvement (see EquipSystemVo).
void EquipInfoController::Jump(int32_t openChild) const
{
    const auto piece = data->ue;
    MainController::CloseUI(UIViewName::TIP_EQUIP_COMPARE);
    MainController::OpenUI(UIViewName::EQUIP_SYSTEM, { .data = New<EquipSystemVo>(openChild, piece) });
}

// ---- Selling ----

/// Requests the price, then asks the player to confirm it. The panel may show another piece when he answers, so the id is kept.
void EquipInfoController::OnClickSell()
{
    if (!guard_.Takes()) // the last click was less than two seconds ago
        return;
    const int32_t id = data->ue->id;
    Request("Equip.sellEquip", { { "id", id }, { "issell", 0 } }).Send(*this, [id](EquipInfoController& panel, const json::object& reply) {
        panel.AskForSale(id, reply);
    });
}

/// Asks the player whether to sell the piece for the price that the server has named.
void EquipInfoController::AskForSale(int32_t id, const json::object& reply)
{
    const json::value* awards = reply.if_contains("addawards_string");
    if (!awards)
        return;
    std::string list;
    for (const std::string& entry : values::Split(values::Text(*awards))) {
        const CommonCellData thing(entry);
        list += fmt::format("{}{}*{}", list.empty() ? "" : "  ", thing.name, thing.num);
    }
    TipPort::ViewAnswer(Language::DebugGet(2087, { list }), [self = Ref<EquipInfoController>(*this), id] { // "Sell it? You get: {0}"
        if (self)
            self->Sell(id);
    });
}

/// Sells the piece after the player has agreed.
void EquipInfoController::Sell(int32_t id)
{
    Request("Equip.sellEquip", { { "id", id }, { "issell", 1 } }).Send(*this, [](EquipInfoController&, const json::object& reply) {
        TipPort::ShowAwards(reply);
        MainController::CloseUIToView(UIViewName::TIP_EQUIP_COMPARE, { .additional = true, .queued = true });
    });
}

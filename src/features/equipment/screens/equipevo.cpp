#include "features/equipment/screens/equipevo.h"

#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/equipment/texts.h"
#include "data/gems-items/port.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "data/texts/number2string.h"
#include "features/equipment/screens/equiplvupeff.h"
#include "features/equipment/screens/growthrow.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/equipment/equipstar.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tipitem.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(EquipEvoPropertyCell, cell, txtName, txtLv, txtType, txtProBase, txtProUp, nextObj, equipStar)
DESCRIBE(EquipEvoMatCell, cell, txt_num, tipNo)
DESCRIBE(EquipEvoController, cellEquipL, cellEquipR, cell_evo, obj_evoCell, obj_full, growth, btnObj, txt_gold, obj_prop, ofNext,
    OnClickBtnEvo, DelayChangeValue)

using M::Language;

// ---- The piece before and after ----

/// Shows a piece at this level. `shown` is the player's record or the row of the piece.
void EquipEvoPropertyCell::Draw(const Base_equip& row, Any shown, int32_t lv)
{
    cell->Data(New<CommonCellData>(std::move(shown)));
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    equipStar->SetImageShow(row);
    txtName->text = EquipTexts::Name(row);
    txtLv->text = Language::DebugGet(175, { fmt::format(" {}", lv), std::to_string(row.maxlv) }); // "Lv{0}/{1}"
    txtType->text = Number2String::EquipEvoType(row.evoType);
    txtProBase->text = values::Join(Property(row).GetFirstProBuyEquip("  +", /*isPercent=*/false, "FFE50AFF"), "\n");
    // each level after the first one adds to the attributes
    txtProUp->text = lv > 1 ? EquipTexts::LevelBonusText(row, lv, /*hasNamesAlone=*/false, "\n") : "";
    nextObj->Shown(lv > 1);
}

void EquipEvoPropertyCell::currUI(const Ptr<User_equip>& data) { Draw(*data->BaseEquip(), data, data->lv); }
void EquipEvoPropertyCell::nextUI(const Ptr<Base_equip>& data) { Draw(*data, data, data->maxlv); }

// ---- A material ----

/// Shows a material, and how many the player has and needs.
void EquipEvoMatCell::UpdateUI()
{
    const auto shown = New<CommonCellData>(data->cost);
    shown->hideNum = true;
    cell->Data(shown);
    cell->onPointerClick = [self = Ref<EquipEvoMatCell>(*this)](auto) { self->ClickItem(); };
    needCost = shown->num;
    num = static_cast<int32_t>(std::min<int64_t>(DataPort::item->GetUserHasNum(std::string_view(data->cost)), INT32_MAX));
    if (shown->originData.Is<Base_equip>())
        num = DataPort::equip->HasEquipMatNum(*data->data, shown->baseId);
    const bool isShort = num < needCost;
    tipNo->Shown(isShort);
    txt_num->text = fmt::format(
        "<color=#{}>{}/{}</color>", isShort ? "FFD92BFF" : "E7CA96FF", !isShort && num >= 1000 ? "999+" : std::to_string(num), needCost);
}

/// Opens the description of the material. If the player lacks a piece of equipment, it shows where to get it instead, since that is missing
/// in the description.
void EquipEvoMatCell::ClickItem()
{
    if (num < needCost && cell->Data()->originData.Is<Base_equip>())
        return TipPort::ViewGetWayTo(fmt::format("{}:{}", cell->Data()->award, needCost));
    TipItem::Needs(fmt::format("{}:{}", cell->Data()->award, needCost));
    cell->OpenTip();
}

// ---- The panel ----

void EquipEvoController::OnCreate()
{
    DataPort::item->OnItemValueChange.Add(*this, &EquipEvoController::ChangeValue);
    DataPort::user->onValueChanged.Add(*this, &EquipEvoController::ChangeValue);
}

void EquipEvoController::OnDisable() { TipItem::Needs(""); }

/// Updates the panel a moment later, once for all changes of a reply.
void EquipEvoController::ChangeValue()
{
    CancelLater("DelayChangeValue");
    Later(.1, "DelayChangeValue");
}

void EquipEvoController::DelayChangeValue()
{
    if (data && Shown())
        UpdateUI();
}

/// Shows the piece, and what it becomes by its next evolution.
void EquipEvoController::UpdateUI()
{
    const auto row = data->BaseEquip();
    const auto next = row->evo_id != 0 ? DataPort::equip->ListBaseEquip.Find(row->evo_id) : nullptr;
    cellEquipL->currUI(data);
    cellEquipR->Shown(bool(next));
    for (const auto& part : ofNext)
        part->Shown(bool(next));
    btnObj->Shown(bool(next));
    obj_evoCell->Shown(bool(next));
    obj_full->Shown(!next);
    if (next) {
        cellEquipR->nextUI(next);
        ShowCost();
        btnObj->grey = !DataPort::equip->IsEquipCanEvo(data);
    }
    SetCurrProperty();
}

/// Shows the materials and the gold that the evolution costs.
void EquipEvoController::ShowCost()
{
    const std::vector<std::string> costs = values::Split(data->BaseEquip()->cost);
    for (size_t i = 0; i < cell_evo.size(); ++i) {
        const bool isUsed = i + 1 < costs.size(); // the first entry is the price in gold
        cell_evo[i]->Shown(isUsed);
        if (isUsed)
            cell_evo[i]->Data(New<EquipEvoMatCellVo>(costs[i + 1], data));
    }
    const std::string_view gold = costs.empty() ? std::string_view() : costs.front();
    txt_gold->text = Func::NumAddUint(values::ParseDouble(gold.substr(std::min(gold.size(), gold.find(':') + 1))));
}

// The first half of the rows is for the present growth, the second half for that after the evolution.
void EquipEvoController::SetCurrProperty()
{
    const auto& lines = data->DicUserEquipGrow();
    const size_t half = obj_prop.size() / 2;
    growth->Shown(!lines.empty());
    for (size_t k = 0; k < half; ++k) {
        obj_prop[k]->Shown(k < lines.size());
        obj_prop[k + half]->Shown(k < lines.size() && cellEquipR->object->Active());
        if (k >= lines.size())
            continue;
        obj_prop[k]->Show(*lines[k], data->evolv, EquipGrowRow::Highest);
        obj_prop[k + half]->Show(*lines[k], data->evolv, data->evolv + 1, EquipGrowRow::Highest);
    }
}

/// Lets the piece evolve, or tells what is missing for that.
void EquipEvoController::OnClickBtnEvo()
{
    const auto row = data->BaseEquip();
    if (data->lv < row->maxlv)
        return TipPort::ViewSys(Language::DebugGet(2024)); // "It can evolve once it has reached its highest level."
    if (row->evo_id == 0)
        return;
    const int32_t missing = DataPort::equip->EvoMatEnough(row->cost, data.get()); // -1 if nothing is missing, 0 for gold
    if (missing == -1)
        toapiLvUp(row);
    else
        TipPort::ViewSys(Language::DebugGet(missing == 0 ? 62 : 348)); // "Not enough gold.", "Not enough materials."
}

/// Requests the evolution. The reply has already updated the piece's record when the result is shown.
void EquipEvoController::toapiLvUp(const Ptr<Base_equip>& beBefore)
{
    Request("Equip.RiseLv", { { "id", data->id } }).Send(*this, [beBefore, piece = data](EquipEvoController& panel) {
        panel.UpdateUI();
        if (const auto result = TipEquipLvUpEff::Make()) {
            const auto vo = New<TipEquipLvUpEffVo>();
            vo->ue = piece;
            vo->ei = panel;
            result->EquipStrengthenHandle(vo);
            result->EquipEvolveHandle(beBefore, piece->BaseEquip());
        }
    });
}

/*
 * Shows the pieces a hero wears, one cell for each slot widget, and a separate cell with the
 * details of one piece. Slot widgets and cells share an index, the type of equipment minus 1, so
 * the order of equipsTrans must follow the types. A click on a worn piece first goes through
 * SetCurPosition, which stores the piece, moves the mark and schedules the message to the guide,
 * and then reaches the owner's callback.
 */
#include "ui/common/equipment/equipslots.h"

#include "core/above/weaktip.h"
#include "data/base/search.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "platform/ui/templates.h"

#include <fmt/format.h>

DESCRIBE(EquipDataListController, equipsTrans, isOpenCircle, OnClickEquipNull, weakTipTo)
DESCRIBE(EquipDataCell, txtName, txtProperty, cell)

void EquipDataListController::OnCreate()
{
    for (const auto& place : equipsTrans) {
        const auto cell = CommonCell::Create(*place);
        cell->Shown(false);
        commonCells.push_back(cell);
    }
}

// Searches by the type in each piece's row, so the list may come in any order and lack types.
// Callers take null to mean that the slot is empty.
Ptr<User_equip> EquipDataListController::PieceAt(int32_t type) const
{
    return First(data, [type](const User_equip& piece) { return piece.BaseEquip()->type == type; });
}

void EquipDataListController::UpdateRoleEquipList()
{
    for (size_t i = 0; i < commonCells.size(); ++i) {
        const auto piece = PieceAt(static_cast<int32_t>(i) + 1); // the types are numbered from 1
        commonCells[i]->Shown(bool(piece));
        if (!piece)
            continue;
        commonCells[i]->Data(New<CommonCellData>(piece));
        // The cell keeps this handler, so it tests its Ref in case the controller is gone by then.
        commonCells[i]->onPointerClick = [self = Ref<EquipDataListController>(*this)](Ref<CommonCell> cell) {
            if (self)
                self->OnClickSelectOtherEquip(*cell);
        };
    }
}

/// Handler of a click on a worn piece. Selects its slot.
void EquipDataListController::OnClickSelectOtherEquip(CommonCell& cell)
{
    const auto piece = cell.Data() ? cell.Data()->originData.Record<User_equip>() : nullptr;
    // A cell without a record gives -1, which clears the selection; the callback still runs, with
    // null.
    SetCurPosition(piece ? piece->BaseEquip()->type : -1);
    if (onClickEquipCell)
        onClickEquipCell(piece);
}

void EquipDataListController::OnClickEquipNull(int32_t position)
{
    if (OnClickBtnNull)
        OnClickBtnNull(position);
}

void EquipDataListController::SetCurPosition(int32_t index)
{
    // This and the removal of the old mark come before the range check, so that -1 clears both.
    curEquip = PieceAt(index);
    if (fx_circle)
        fx_circle->object->Destroy(When::Now);
    // With six slots, 1 to 6 pass and become the indices 0 to 5.
    if (index < 1 || index > std::ssize(equipsTrans))
        return;
    Later(.1, "weakTipTo"); // the panel for the piece opens before that, and the guide may point at its buttons
    if (isOpenCircle)
        fx_circle = templates.Make<Widget>("EquipCircle", *equipsTrans[index - 1]);
}

/// Tells the guide, which may be waiting for that, that a slot was selected.
void EquipDataListController::weakTipTo() { WeakTip::onClickBtnNext(object, "equipSelect"); }

void EquipDataListController::SetEquipedEffect(int32_t type)
{
    if (type >= 1 && type <= std::ssize(equipsTrans))
        templates.Make("EquipedEffect", *equipsTrans[type - 1]);
}

/// Shows a piece with its attributes, and in brackets how much higher they are than those of the other piece.
void EquipDataCell::UpdateUI()
{
    const auto piece = data->equipData.Record<User_equip>();
    if (!piece)
        return UpdateUINull();
    for (const Ref<Widget>& part : { Ref<Widget>(txtName), Ref<Widget>(txtProperty), Ref<Widget>(cell) })
        part->Shown(true);
    cell->Data(New<CommonCellData>(piece));
    txtName->text = piece->BaseEquip()->name;
    // Without both sets of attributes there is nothing to subtract, and the empty list leaves each
    // line without brackets.
    const Property::Texts difference = data->p1 && data->p2 ? (*data->p1 - *data->p2).ToDictionary() : Property::Texts();
    std::string text;
    for (const auto& [name, value] : data->p1 ? data->p1->ToDictionary() : Property::Texts()) {
        // Matches by name, not by position. A value 120 whose difference reads 20 gives 120
        // followed by a coloured (+20).
        const auto gain = std::ranges::find(difference, name, [](const auto& each) { return each.first; });
        text += fmt::format(
            "{}:{}{}\n", name, value, gain == difference.end() ? "" : fmt::format("<color=#FFE50AFF>(+{})</color>", gain->second));
    }
    txtProperty->text = text;
}

void EquipDataCell::UpdateUINull()
{
    for (const Ref<Widget>& part : { Ref<Widget>(txtName), Ref<Widget>(txtProperty), Ref<Widget>(cell) })
        part->Shown(false);
}

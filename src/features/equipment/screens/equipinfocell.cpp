/*
 * Fills a cell with one piece of equipment: name, attribute lines and gem slots, or blanks it when
 * there is no piece. The attribute text sets the base values beside the difference from the full
 * values. The red dot is worked out separately from the spare pieces, and a click is handed to the
 * owner through a callback.
 */
#include "features/equipment/screens/equipinfocell.h"

#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "platform/values/lists.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(EquipInfoCell, txtEquipName, txtEquipProperty, btnEquipChange, cCell, equipStoneSlotCell, OnClickChangeEquip)

/// Shows the piece with its attributes and its gems. If it is refined, the additions to its attributes are shown in green.
void EquipInfoCell::UpdateUI()
{
    btnEquipChange->Shown(false);
    cCell->Shown(true);
    cCell->Data(New<CommonCellData>(data));
    txtEquipName->text = data->BaseEquip()->name;

    // With a base value of 100 and a full value of 130, a refined piece gets the line "100"
    // followed by a green "+30". Entries are matched by name, and a name that the difference lacks
    // counts as "+0".
    const auto extra = (data->Property() - data->BaseProperty()).ToDictionary();
    const bool isRefined = data->RankCoefficient() > 0;
    std::vector<std::string> lines;
    for (const auto& [name, value] : data->BaseProperty().ToDictionary()) {
        const auto added = std::ranges::find(extra, name, [](const auto& entry) { return entry.first; });
        lines.push_back(fmt::format("{}:{}", name, value));
        if (isRefined)
            lines.back() += fmt::format(" <color=#a5ffa7ff>+{}</color>", added == extra.end() ? "0" : added->second);
    }
    txtEquipProperty->text = values::Join(lines, "\n");

    const auto level = data->BaseEquipLv();
    for (int32_t i = 0; i < std::ssize(equipStoneSlotCell); ++i) {
        // Without a level row no slot is shown. With `slot` = 2 and three cells, cells 0 and 1
        // appear and cell 2 is hidden.
        const bool hasSlot = level && i < level->slot;
        equipStoneSlotCell[i]->Shown(hasSlot);
        if (hasSlot)
            equipStoneSlotCell[i]->Data(std::string(values::Entry(data->gem, i)));
    }
}

void EquipInfoCell::UpdateUINull()
{
    btnEquipChange->Shown(false);
    cCell->Shown(false);
    txtEquipName->text = txtEquipProperty->text = "";
    for (const auto& slot : equipStoneSlotCell)
        slot->Shown(false);
}

// Needs a piece in `data`. UpdateUI() doesn't call this, so the owner must do so when the piece or
// the spare ones change.
void EquipInfoCell::UpdateReadMessage()
{
    const auto row = data->BaseEquip();
    const auto spare = DataPort::equip->GetUserEquipList(row->career, row->type, /*includeEquiped=*/false);
    // Only a strictly higher quality counts: for a piece of quality 3, a spare 3 gives no dot, a
    // spare 4 does.
    cCell->dot = std::ranges::any_of(spare, [&](const auto& piece) { return piece->BaseEquip()->quality > row->quality; });
}

void EquipInfoCell::OnClickChangeEquip()
{
    // The callback is optional, and calling an empty std::function would throw.
    if (changeEquip)
        changeEquip(data);
}

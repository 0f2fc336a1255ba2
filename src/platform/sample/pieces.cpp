#include "platform/sample/pieces.h"

#include <fmt/format.h>

DESCRIBE(Purse, src, icon, txtCount)
DESCRIBE(ItemCell, icon, lock, txtCount, mark)
DESCRIBE(StatRow, txtName, txtValue)

void ItemCell::Show(const Any& data)
{
    const auto item = data.Record<Item>();
    frame = item ? "slot" : "empty";
    tint = item ? theme::Color::Read(fmt::format("q{}", item->quality)) : theme::Color();
    icon->src = item ? item->icon : "";
    icon->tint = item ? theme::Mix(tint, {}, .25f) : theme::Color();
    txtCount->text = item && item->count > 1 ? std::to_string(item->count) : "";
    lock->Shown(item && item->isLocked);
    mark->Shown(isChosen);
}

void StatRow::Show(const std::string& name, const std::string& value)
{
    txtName->text = name;
    txtValue->text = value;
}

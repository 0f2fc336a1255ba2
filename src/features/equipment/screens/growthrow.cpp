/*
 * Puts one attribute's name, value and highest possible value into a row's labels; the shorter
 * Show() uses one evolution count for both value and limit.
 */
#include "features/equipment/screens/growthrow.h"

#include "data/equipment/records.h"
#include "data/equipment/texts.h"
#include "data/texts/language.h"

#include <fmt/format.h>

DESCRIBE(EquipGrowRow, txt_propName, txt_propNum, txt_max)

void EquipGrowRow::Show(const User_equip_grow& line, int32_t evolv, Limit limitText) { Show(line, evolv, evolv, limitText); }

void EquipGrowRow::Show(const User_equip_grow& line, int32_t evolv, int32_t limitOf, Limit limitText)
{
    const GrowthText text = EquipTexts::Growth(line, evolv);
    const int32_t limit = EquipTexts::GrowthLimit(line.type, limitOf);
    txt_propName->text = text.name;
    txt_propNum->text = text.value;
    // A limit of 0 or less leaves txt_max empty, without stray brackets around nothing.
    const std::string shown = limit > 0 ? M::Language::DebugGet(limitText, { int64_t(limit) }) : "";
    txt_max->text = limit > 0 && limitText == Highest ? fmt::format("({})", shown) : shown;
}

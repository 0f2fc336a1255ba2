/*
 * Builds the rich texts with which screens describe a piece: its attributes, level gains, rolled
 * lines and skill. Numbers come from the piece or its definition, pass through
 * Property::ToDictionary() as pairs of name and value, and are then wrapped in colour tags.
 * LevelBonus() supplies the gains for both BaseWithBonus() and LevelBonusText(). The skill texts
 * use only the first skill of a piece and are empty if it has none.
 */
#include "data/equipment/texts.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

int32_t EquipTexts::GrowthLimit(int32_t type, int32_t evolv)
{
    const auto row = Rows<Base_equip_pgrow>().First([&](const Base_equip_pgrow& each) { return each.grow == evolv && each.ptype == type; });
    return row ? row->maxnum : 0;
}

GrowthText EquipTexts::Growth(const User_equip_grow& line, int32_t evolv)
{
    const int32_t limit = GrowthLimit(line.type, evolv);
    // The colour depends on the percentage of the limit: 150 of 200 gives 75. The product is
    // calculated in 64 bits so that it can't overflow, and a missing limit gives white instead of
    // a division by zero.
    const std::string color = limit > 0 ? EquipPort::GetGrowPropColor(static_cast<int32_t>(int64_t(line.num) * 100 / limit)) : "ffffffff";
    GrowthText text { .maxnum = limit };
    // A line sets a single attribute, so assigning is enough; with several entries, the last would
    // win.
    for (const auto& [name, value] : line.GetProperty().ToDictionary()) {
        text.name = fmt::format("<color=#{}>{}</color>", color, name);
        text.value = fmt::format("<color=#{}>+{}</color>", color, value);
    }
    return text;
}

// Takes a row and a level, so that it also works without a piece, unlike
// User_equip::StrengthenProperty(). Level 1 has a factor of 0.
Property::Texts EquipTexts::LevelBonus(const Base_equip& row, int32_t lv)
{
    Property perLevel;
    perLevel.InitValueFromJson(row.propertyUp, "", /*isUpRate=*/true, /*keepJson=*/true);
    return (perLevel * static_cast<float>(lv - 1)).ToDictionary();
}

std::string EquipTexts::BaseWithBonus(const User_equip& piece, std::string_view separator, std::string_view color)
{
    // A working copy: each gain that matches a base attribute is removed, so the last loop adds
    // only attributes that the piece has through its level alone.
    Property::Texts bonus = LevelBonus(*piece.BaseEquip(), piece.lv);
    std::string text;
    for (const auto& [name, value] : piece.BaseProperty().ToDictionary()) {
        text += fmt::format("{}<color=#{}>{}{}</color>", name, color, separator, value);
        const auto gain = std::ranges::find(bonus, name, [](const auto& each) { return each.first; });
        if (gain != bonus.end()) {
            if (values::ParseInt(gain->second) >= 1)
                text += fmt::format("<color=green>(+{})</color>", gain->second);
            // Gains below 1 are not shown, but must be removed too, or the last loop would print
            // them. The iterator is invalid afterwards, so its text has to be used before.
            bonus.erase(gain);
        }
        text += "   ";
    }
    for (const auto& [name, value] : bonus)
        text += fmt::format("<color=green>{}(+{})</color>   ", name, value);
    return text;
}

std::string EquipTexts::LevelBonusText(const Base_equip& row, int32_t lv, bool hasNamesAlone, std::string_view separator)
{
    std::string text;
    for (const auto& [name, value] : LevelBonus(row, lv)) {
        // The separator follows only attributes with a gain of at least 1, not names that stand
        // alone.
        if (values::ParseInt(value) >= 1)
            text += fmt::format("{}<color=#FFE50AFF>  +{}</color>   {}", name, value, separator);
        else if (hasNamesAlone)
            text += fmt::format("{}   ", name);
    }
    return text;
}

std::string EquipTexts::Name(const Base_equip& row) { return Func::ColorQuality(row.name, row.quality); }

std::string EquipTexts::SkillInfo(const User_equip& piece)
{
    const auto& skills = piece.BaseEquip()->ListSkillID();
    const auto role = DataPort::user->Role();
    // Both checks come first because front() needs a skill and the text needs the role's pid.
    return skills.empty() || !role ? "" : User_skill(piece.skillLv, role->pid, skills.front()->id, /*equip=*/0).Info();
}

std::string EquipTexts::SkillName(const User_equip& piece)
{
    const auto& skills = piece.BaseEquip()->ListSkillID();
    if (skills.empty())
        return "";
    // The highest level is searched in all rows, so their order doesn't matter. If the skill has
    // no rows, 0 remains and the text shows the current level alone.
    int32_t top = 0;
    for (const auto& step : Rows<Base_wskill_lvup>().All())
        top = step->id == skills.front()->id ? std::max(top, step->lv) : top;
    const std::string level = top > 0 ? M::Language::DebugGet(175, { int64_t(piece.skillLv), int64_t(top) }) // "Lv{0}/{1}"
                                      : M::Language::DebugGet(204, { int64_t(piece.skillLv) }); // "Lv{0}"
    return fmt::format("{} <color=#B1FE00>{}</color>", skills.front()->name, level);
}

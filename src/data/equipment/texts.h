#pragma once

#include "data/fights/property.h"

#include <cstdint>
#include <string>

struct Base_equip;
struct User_equip;
struct User_equip_grow;

/// An additional attribute of a piece, whose value is random. The colour of the text shows how near it is to the highest possible value.
struct GrowthText {
    std::string name, value;
    int32_t maxnum = 0; // the highest possible value, or 0 if the table has none
};

/// Texts that describe equipment on several screens.
class EquipTexts {
public:
    /// Returns the text for an additional attribute. `evolv` is the number of the piece's evolutions, which raise the limit.
    static GrowthText Growth(const User_equip_grow& line, int32_t evolv);
    /// Returns the highest value of an attribute after that number of evolutions, or 0.
    static int32_t GrowthLimit(int32_t type, int32_t evolv);

    /// Returns all attributes of a piece in one text, with the bonus for its level in green.
    static std::string BaseWithBonus(const User_equip& piece, std::string_view separator, std::string_view color);
    /// Returns the attributes that a piece of this kind gains by its level.
    static Property::Texts LevelBonus(const Base_equip& row, int32_t lv);
    /// Returns the attributes of LevelBonus() as one text: "Attack  +120   ". Attributes without a gain are left out, or only named if
    /// `hasNamesAlone`.
    static std::string LevelBonusText(const Base_equip& row, int32_t lv, bool hasNamesAlone, std::string_view separator = "");

    /// Returns the name in the colour of the quality.
    static std::string Name(const Base_equip& row);
    /// Returns the name of a piece's first skill with its level and the highest level, or an empty text.
    static std::string SkillName(const User_equip& piece);
    /// Returns the description of that skill at its level, or an empty text.
    static std::string SkillInfo(const User_equip& piece);
};

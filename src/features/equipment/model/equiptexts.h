#pragma once

#include "data/base/property.h"

#include <cstdint>
#include <string>

struct Base_equip;
struct User_equip;
struct User_equip_grow;

/// One rolled attribute of a piece, with its colour, which tells how near it is to the highest possible value.
struct GrowthText {
    std::string name, value;
    int32_t maxnum = 0; // 0: the table has no limit
};

/// How equipment is described in words. Several screens write the same lines.
class EquipTexts {
public:
    /// An attribute that a piece with so many evolutions rolled.
    static GrowthText Growth(const User_equip_grow& line, int32_t evolv);
    /// The highest value of an attribute at that number of evolutions, or 0.
    static int32_t GrowthLimit(int32_t type, int32_t evolv);

    /// The attributes of a piece in one flowing text; in green, what its level adds to each.
    static std::string BaseWithBonus(const User_equip& piece, std::string_view separator, std::string_view color);
    /// What a level adds to a piece of that kind.
    static Property::Texts LevelBonus(const Base_equip& row, int32_t lv);
    /// The same in one text: "Attack  +120   ". Attributes without a gain are left out, or stand there by name alone.
    static std::string LevelBonusText(const Base_equip& row, int32_t lv, bool hasNamesAlone, std::string_view separator = "");

    /// The name in the colour of its quality.
    static std::string Name(const Base_equip& row);
    /// The first skill of a piece with its level and the highest one. Empty without one.
    static std::string SkillName(const User_equip& piece);
    /// What that skill does, at its level. Empty without one.
    static std::string SkillInfo(const User_equip& piece);
};

#include "data/dress/dresstable.h"

#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"

DressTable DressTable::Read(std::string_view text)
{
    DressTable table; // of a text such as "Hat1,Coat1,Wings1,11,Blade1", whose fourth entry is the held weapon
    if (text == "0")
        return table;
    for (const int32_t part : { Head, Body, Back })
        table[part] = values::EntryOfAll(text, size_t(part) - 1, ',');
    table.held = values::EntryOfAll(text, 3, ',');
    table[Weapon] = values::EntryOfAll(text, 4, ',');
    return table;
}

DressTable DressTable::Of(const User_pet& hero)
{
    DressTable table;
    if (!hero.IsRole())
        return table;
    const auto base = hero.BasePet();
    for (const auto& dress : hero.UserDresses()) {
        const auto row = dress->BaseDress();
        const bool fits = row && (row->sex == 0 || !base || row->sex == base->sex); // the costume may be for a main role of the other sex
        if (fits && row->part >= Head && row->part <= Weapon)
            table[row->part] = row->urlswf;
    }
    if (const auto weapon = hero.GetWeapon())
        table.held = std::to_string(weapon->BaseEquip()->urlswf);
    return table;
}

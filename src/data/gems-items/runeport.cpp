#include "data/gems-items/runeport.h"

#include "core/awards.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"

#include <fmt/format.h>

static const bool registered = DataPort::rune.Register() && Loads("user_rune", DataPort::rune, &Port_Rune::Load);

void Port_Rune::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserEquip(row); });
    onValueChangedN();
}

/// Loads the record of a rune, or removes it if the player has none left. Unknown runes are ignored.
void Port_Rune::AddUserEquip(const json::object& row)
{
    if (!SelectFirstBase(values::ParsedInt(row.at("runeId"))))
        return;
    const auto [rune, isNew] = queue.Load(row);
    const bool isUsedUp = !isNew && rune->num < 1;
    if (isUsedUp)
        queue.Remove(rune->id);
    onValueChanged(isUsedUp ? nullptr : rune);
}

Ptr<Base_runeUpgrade> Port_Rune::SelectFirstBaseRuneUpgrade(int32_t grow, int32_t herotype)
{
    return ListBaseRuneUpgrade.First([&](const Base_runeUpgrade& row) { return row.grow == grow && row.heroType == herotype; });
}

Ptr<User_rune> Port_Rune::getUserRune(int32_t runeId) const
{
    return First(queue, [&](const User_rune& rune) { return rune.runeId == runeId; });
}

std::vector<Ptr<User_rune>> Port_Rune::GetAll() const
{
    return Where(queue, [](const User_rune& rune) { return rune.num > 0; });
}

bool Port_Rune::isCheckWearRuneEnough(const User_pet& hero) { return std::ranges::find(hero.rune, "0") == hero.rune.end(); }

int32_t Port_Rune::GetNeedRuneNum(int32_t index, const User_pet& hero)
{
    const auto row = hero.BasePet();
    const auto grade = row ? SelectFirstBaseRuneUpgrade(hero.upgrade + 1, row->heroType) : nullptr;
    const bool has = grade && index >= 0 && static_cast<size_t>(index) < grade->runeNumList().size();
    return has ? grade->runeNumList()[index] : 0;
}

Property Port_Rune::RuneProperty(const User_pet& hero)
{
    Property sum;
    const auto row = hero.BasePet();
    if (!row)
        return sum;
    for (int32_t grow = 1; grow <= hero.upgrade; ++grow) {
        const auto grade = SelectFirstBaseRuneUpgrade(grow, row->heroType);
        if (!grade)
            break; // the hero has completed the highest grade
        for (size_t slot = 0; slot < grade->runeIdList().size(); ++slot)
            ChangeProperty(sum, *grade, slot, /*isComplete=*/true);
    }
    const auto grade = SelectFirstBaseRuneUpgrade(hero.upgrade + 1, row->heroType);
    for (size_t slot = 0; grade && slot < hero.rune.size(); ++slot) {
        if (hero.rune[slot] != "0")
            ChangeProperty(sum, *grade, slot, /*isComplete=*/false);
    }
    return sum;
}

namespace {

struct Attribute {
    std::string_view key;
    float Property::* value;
    PropertyField field;
};

/// The attributes that runes can raise. Texts of rewards leave out the movement speed.
constexpr Attribute attributes[] = {
    { "hp", &Property::hp, PropertyField::Hp },
    { "energy", &Property::energy, PropertyField::Energy },
    { "pAtk", &Property::pAtk, PropertyField::PAtk },
    { "pDef", &Property::pDef, PropertyField::PDef },
    { "mAtk", &Property::mAtk, PropertyField::MAtk },
    { "mDef", &Property::mDef, PropertyField::MDef },
    { "pArP", &Property::pArP, PropertyField::PArP },
    { "mArP", &Property::mArP, PropertyField::MArP },
    { "crit", &Property::crit, PropertyField::Crit },
    { "tenacity", &Property::tenacity, PropertyField::Tenacity },
    { "mov", &Property::mov, PropertyField::Mov },
};

json::object Read(const Ptr<Base_rune>& rune)
{
    return rune && !rune->property.empty() ? json::parse(rune->property).as_object() : json::object();
}

}

/// Adds the attributes of the runes in one slot. In a completed grade, each attribute also gets the bonus "up".
void Port_Rune::ChangeProperty(Property& sum, const Base_runeUpgrade& grade, size_t slot, bool isComplete)
{
    if (slot >= grade.runeIdList().size() || slot >= grade.runeNumList().size())
        return;
    const json::object data = Read(SelectFirstBase(grade.runeIdList()[slot]));
    const auto count = static_cast<float>(grade.runeNumList()[slot]);
    const json::value* up = isComplete ? data.if_contains("up") : nullptr;
    const float bonus = up ? values::ParsedFloat(*up) * count : 0;
    for (const Attribute& each : attributes) {
        if (const json::value* value = data.if_contains(each.key))
            sum.*each.value += bonus + values::ParsedFloat(*value) * count;
    }
}

std::string Port_Rune::GetRuneProStr(std::string_view award)
{
    std::vector<std::string> parts;
    for (const Award& each : ReadAwards(award, "a rune award")) {
        const json::object data = Read(SelectFirstBase(each.id));
        for (const Attribute& attribute : attributes) {
            const json::value* value = attribute.field == PropertyField::Mov ? nullptr : data.if_contains(attribute.key);
            if (value)
                parts.push_back(fmt::format("{} +{}", Property::GetFieldName(attribute.field),
                    values::Shown(values::ParsedFloat(*value) * static_cast<float>(each.count))));
        }
    }
    return values::Join(parts);
}

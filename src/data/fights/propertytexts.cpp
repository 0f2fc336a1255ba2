/*
 * Turns the attributes of a Property into texts for players and for the log. One constant table
 * gives the order, the names and the members, and the list builders walk it, so a new row there
 * reaches them together. ShownFields chooses what players see, and the methods after it differ
 * mainly in format and in what they leave out. Names come from the language texts, with a cache
 * for numbers outside the table.
 */
#include "data/fights/property.h"

#include "core/log.h"
#include "data/base/dataport.h"
#include "data/texts/language.h"
#include "platform/values/format.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <map>

namespace {

// Links an attribute to its member and its names: `name` is for the log, while `key` with `keySub`
// added is the name in JSON and in ToDictionaryS.
struct NamedField {
    PropertyField field;
    std::string_view name, key;
    float Property::* value;
    int32_t text; // the number of the name that players read
    /// Whether ToStringArrayF always shows the attribute as a percentage.
    bool isShare = false;
};

/// The attributes in the order in which players see them.
constexpr NamedField fields[] = {
    { PropertyField::Hp, "Hp", "hp", &Property::hp, 329 },
    { PropertyField::Energy, "Energy", "energy", &Property::energy, 330, true },
    { PropertyField::PAtk, "PAtk", "pAtk", &Property::pAtk, 331 },
    { PropertyField::PDef, "PDef", "pDef", &Property::pDef, 332 },
    { PropertyField::MAtk, "MAtk", "mAtk", &Property::mAtk, 334, true },
    { PropertyField::MDef, "MDef", "mDef", &Property::mDef, 335, true },
    { PropertyField::PArP, "PArP", "pArP", &Property::pArP, 333, true },
    { PropertyField::MArP, "MArP", "mArP", &Property::mArP, 336, true },
    { PropertyField::Crit, "Crit", "crit", &Property::crit, 337, true },
    { PropertyField::Tenacity, "Tenacity", "tenacity", &Property::tenacity, 338, true },
    { PropertyField::HitRecover, "HitRecover", "hitRecover", &Property::hitRecover, 354 },
    { PropertyField::Mov, "Mov", "mov", &Property::mov, 339 },
};

/// Cached texts of ids that aren't in `fields`, by id.
std::map<int32_t, std::string> otherNames;

// Registers Destroy for a reset, so that names cached before it are looked up again afterwards.
const bool forgets = DataPort::AtReset(&Property::Destroy);

std::string ValueText(float value, bool isPercent) { return isPercent ? values::Percent(value) : values::Fixed(value, 0); }

}

// The reference points into the constant table `fields`, so a list of these stays valid after
// ShownFields returns.
struct Property::Shown {
    const NamedField& field;
    float value;
};

/// Returns the attributes that are listed for players: those above 0, and with `isKeepJson` also those that the text has named.
std::vector<Property::Shown> Property::ShownFields() const
{
    std::vector<Shown> shown;
    for (const NamedField& each : fields) {
        const float value = this->*each.value;
        // An attribute at 0 or below passes only through the JSON: with `isKeepJson`, "hp"
        // followed by `keySub` in `jdata` is enough to list a health of 0.
        if (value > 0 || (isKeepJson && jdata && jdata->contains(std::string(each.key) + keySub)))
            shown.push_back({ each, value });
    }
    return shown;
}

Property::Lines Property::ToStringArray(std::string_view strSplit, bool isPercent) const
{
    Lines lines;
    for (const auto& [field, value] : ShownFields()) {
        // Mov is left out of this list, while GetFirstProBuyEquip and ToStringArrayF do show it.
        if (field.field != PropertyField::Mov)
            lines.push_back(fmt::format("{}{}{}", GetFieldName(field.field), strSplit, ValueText(value, isPercent)));
    }
    return lines;
}

Property::Lines Property::GetFirstProBuyEquip(std::string_view strSplit, bool isPercent, std::string_view color) const
{
    Lines lines;
    for (const auto& [field, value] : ShownFields())
        lines.push_back(fmt::format("{}<color=#{}>{}{}</color>", GetFieldName(field.field), color, strSplit, ValueText(value, isPercent)));
    return lines;
}

Property::Lines Property::ToStringArrayF(std::string_view strSplit, bool isPercent, std::string_view f0) const
{
    Lines lines;
    for (const auto& [field, value] : ShownFields()) {
        // A field marked `isShare` is a percentage even when the caller passes false; `f0` matters
        // only for the remaining ones.
        const std::string text = isPercent || field.isShare ? values::Percent(value) : values::Formatted(value, f0);
        lines.push_back(fmt::format("{}{}{}", GetFieldName(field.field), strSplit, text));
    }
    return lines;
}

Property::Texts Property::ToDictionary(bool isPercent, int32_t atkType) const
{
    Texts texts;
    for (const auto& [field, value] : ShownFields()) {
        // Attack type 0 keeps PAtk and drops MAtk, and 1 does the reverse. Any other number drops
        // both, except -1, which turns the filter off in the next line.
        const bool isOfOther = (field.field == PropertyField::PAtk && atkType != 0) || (field.field == PropertyField::MAtk && atkType != 1);
        if (atkType == -1 || !isOfOther)
            texts.emplace_back(GetFieldName(field.field), ValueText(value, isPercent));
    }
    return texts;
}

Property::Texts Property::ToDictionaryS(bool isPercent) const
{
    Texts texts;
    for (const auto& [field, value] : ShownFields())
        texts.emplace_back(std::string(field.key) + keySub, ValueText(value, isPercent));
    return texts;
}

std::vector<std::pair<PropertyField, std::string>> Property::ToFieldDictionary() const
{
    std::vector<std::pair<PropertyField, std::string>> texts;
    for (const NamedField& each : fields) {
        // Unlike ShownFields this ignores `isKeepJson`, so an attribute of 0 never appears, even
        // if the JSON names it.
        if (this->*each.value > 0)
            texts.emplace_back(each.field, ValueText(this->*each.value, /*isPercent=*/false));
    }
    return texts;
}

std::string Property::ToStringArrayValueOnly() const
{
    const auto texts = ToFieldDictionary();
    // "First" follows the order of `fields`: with hp 100 and pAtk 20 the result is "100". Without
    // an attribute above 0 it is empty.
    return texts.empty() ? "" : texts.front().second;
}

std::string Property::Print(bool print) const
{
    std::string text;
    // The search can't fail, because ToFieldDictionary takes its fields from the same table.
    for (const auto& [field, value] : ToFieldDictionary())
        text += fmt::format("{}:{}\n", std::ranges::find(fields, field, &NamedField::field)->name, value);
    if (print)
        spdlog::info("{}", text);
    return text;
}

std::string Property::PrintDebug(bool print) const
{
    using values::Shown;
    // Unlike Print, this lists a fixed set of values, zeros included. The labels mean health,
    // attack, defence, critical hits, tenacity, critical damage bonus and critical damage
    // reduction.
    const std::string text = fmt::format("\n生命:{}\n攻击:{}\n防御:{}\n\n暴击:{}\n韧性:{}\n\n暴伤加成:{}\n暴伤减免:{}", Shown(hp),
        Shown(pAtk), Shown(pDef), Shown(crit), Shown(tenacity), Shown(critDamageRate), Shown(critReductionRate));
    if (print)
        spdlog::info("{}", text);
    return text;
}

std::string Property::GetFieldName(int32_t field)
{
    const auto known = std::ranges::find(fields, static_cast<PropertyField>(field), &NamedField::field);
    // For Hp this asks for text 329. If that text is empty, or the field isn't in the table, the
    // field's number itself serves as the text id below.
    if (const std::string name = known == std::end(fields) ? "" : GetLanguage(known->text); !name.empty())
        return name;
    // One lookup both finds and reserves the entry, so the language is asked only for a new id. An
    // empty answer is cached as well, until Destroy.
    const auto [other, isNew] = otherNames.try_emplace(field);
    if (isNew)
        other->second = GetLanguage(field);
    return other->second;
}

std::string Property::GetLanguage(int32_t value) { return M::Language::DebugGet(value); }

void Property::Destroy() { otherNames.clear(); }

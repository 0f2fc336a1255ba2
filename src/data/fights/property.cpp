#include "data/fights/property.h"

#include "data/base/dataport.h"
#include "data/dress/rows.h"
#include "data/equipment/rows.h"
#include "data/fights/rows.h"
#include "data/heroes/rows.h"
#include "data/player/constantsport.h"
#include "data/social/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace {

/// Whether an attribute changes when a Property is multiplied by a number: always, only in rate records, or only in rate records and then
/// by the number plus 1.
enum class Scales : uint8_t { Always, Rates, RatesOnTop };

struct Attribute {
    std::string_view key;
    float Property::* value;
    Scales scales = Scales::Rates;
};

constexpr Attribute attributes[] = {
    { "hp", &Property::hp, Scales::Always },
    { "energy", &Property::energy },
    { "pAtk", &Property::pAtk, Scales::Always },
    { "pDef", &Property::pDef, Scales::Always },
    { "mAtk", &Property::mAtk, Scales::Always },
    { "mDef", &Property::mDef, Scales::Always },
    { "pArP", &Property::pArP },
    { "mArP", &Property::mArP },
    { "crit", &Property::crit },
    { "tenacity", &Property::tenacity },
    { "critDamageRate", &Property::critDamageRate },
    { "critReductionRate", &Property::critReductionRate },
    { "hitRecover", &Property::hitRecover },
    { "cdRate", &Property::cdRate },
    { "cd", &Property::cd },
    { "mov", &Property::mov },
    { "atkSpeed", &Property::atkSpeed, Scales::RatesOnTop },
};

/// An attribute that grows with the level, and the columns with its base value and its growth in a hero's or enemy's row.
template <class Row>
struct Growing {
    float Property::* value;
    float Row::* base;
    float Row::* growth;
};
template <class Row>
constexpr Growing<Row> growing[] = {
    { &Property::hp, &Row::hp, &Row::hpAdvanceRate },
    { &Property::pAtk, &Row::pAtk, &Row::pAtkUp },
    { &Property::pDef, &Row::pDef, &Row::pDefUp },
    { &Property::mAtk, &Row::mAtk, &Row::mAtkUp },
    { &Property::mDef, &Row::mDef, &Row::mDefUp },
    { &Property::pArP, &Row::pArP, &Row::pArPUp },
    { &Property::mArP, &Row::mArP, &Row::mArPUp },
    { &Property::crit, &Row::crit, &Row::critUp },
    { &Property::tenacity, &Row::tenacity, &Row::tenacityUp },
};

/// The attributes that a text of five factors such as "1,1,1,1,1" multiplies, in its order.
constexpr float Property::* factored[] = { &Property::pAtk, &Property::mAtk, &Property::pDef, &Property::mDef, &Property::hp };

/// Computes the attributes at a level: the base values and the growth of each level above 1. `ratioStrs` are optional factors.
template <class Row>
void FillAtLevel(Property& property, const Row& row, int32_t lv, std::span<const std::string> ratioStrs)
{
    const auto grown = static_cast<float>(std::max(0, lv - 1));
    for (const auto& each : growing<Row>)
        property.*each.value = row.*each.base + row.*each.growth * grown;
    for (size_t i = 0; ratioStrs.size() == std::size(factored) && i < ratioStrs.size(); ++i)
        property.*factored[i] *= values::ParseFloat(ratioStrs[i]);
    property.mov = row.mov;
    property.hitRecover = row.hitRecover;
}

}

Property::Property(const Base_equip& row) { InitValueFromJson(row.property); }
Property::Property(const Base_dress& row) { InitValueFromJson(row.property); }
Property::Property(const Base_title& row) { InitValueFromJson(row.property, "", /*isUpRate=*/true); }

Property::Property(const Base_pet& row, bool growth)
{
    for (const auto& each : growing<Base_pet>)
        this->*each.value = growth ? row.*each.growth : row.*each.base;
    if (growth)
        return;
    energy = row.energy;
    hitRecover = row.hitRecover;
    mov = row.mov;
}

Property::Property(const Base_pet& row, int32_t lv, std::span<const std::string> ratioStrs)
{
    FillAtLevel(*this, row, lv, ratioStrs);
    energy = row.energy;
}

Property::Property(const Base_enemy& row, int32_t lv, std::span<const std::string> ratioStrs)
{
    FillAtLevel(*this, row, lv, ratioStrs);
    hpNum = row.hpNum;
}

Property Property::Read(std::string_view json)
{
    Property property;
    property.InitValueFromJson(json);
    return property;
}

void Property::InitValueFromJson(std::string_view json, std::string_view keySub, bool isUpRate, bool keepJson)
{
    if (json.empty())
        return;
    const Ptr<const json::object> read = New<json::object>(json::parse(json).as_object());
    this->isUpRate = isUpRate;
    this->keySub = keySub;
    isKeepJson = keepJson;
    if (keepJson)
        jdata = read;
    std::string key;
    for (const Attribute& each : attributes) {
        if (const json::value* value = read->if_contains(key.assign(each.key).append(keySub)))
            this->*each.value = values::ParsedFloat(*value);
    }
}

Property operator+(const Property& a, const Property& b)
{
    Property sum;
    for (const Attribute& each : attributes)
        sum.*each.value = a.*each.value + b.*each.value;
    return sum;
}

Property operator-(const Property& a, const Property& b)
{
    Property difference;
    for (const Attribute& each : attributes)
        difference.*each.value = a.*each.value - b.*each.value;
    return difference;
}

/// Multiplies attribute by attribute. If `b` is a rate record, its value 0.1 means 10% more.
Property operator*(const Property& a, const Property& b)
{
    Property product = a.Copy();
    for (const Attribute& each : attributes)
        product.*each.value *= b.isUpRate ? b.*each.value + 1 : b.*each.value;
    return product;
}

/// Multiplies by a number: all attributes of a rate record, but only life, attack and defence of any other.
Property operator*(const Property& a, float factor)
{
    Property product = a.Copy();
    for (const Attribute& each : attributes) {
        if (each.scales == Scales::Always || a.isUpRate)
            product.*each.value *= each.scales == Scales::RatesOnTop ? factor + 1 : factor;
    }
    return product;
}

Property Property::Copy() const
{
    Property copy = *this;
    copy.keySub.clear();
    copy.fight_power = copy.fight_power_nonPerson = -1;
    return copy;
}

void Property::SetBase(const Property* other)
{
    if (!other)
        return;
    hpNum = other->hpNum;
    for (const Attribute& each : attributes) {
        if (each.value != &Property::hitRecover && each.value != &Property::cdRate && each.value != &Property::cd
            && each.value != &Property::atkSpeed)
            this->*each.value = other->*each.value;
    }
}

void Property::SetRobotCoe(std::string_view coe)
{
    const std::vector<std::string> factors = values::Split(coe);
    for (size_t i = 0; i < std::size(factored); ++i)
        this->*factored[i] *= values::ParseFloat(factors.at(i));
}

float Property::GetValue(std::string_view key) const
{
    if (key == "critDamageRate" || key == "critReductionRate") // these two never count here
        return 0;
    const auto found = std::ranges::find(attributes, key, &Attribute::key);
    return found == std::end(attributes) ? 0 : this->*found->value;
}

float Property::FightPower() const { return Power(fight_power); }

float Property::FightPowerNonPerson() const { return Power(fight_power_nonPerson); }

/// Returns the sum of these attributes, weighted by the game's configuration. It is cached in `kept`, where -1 means that it is unknown.
float Property::Power(float& kept) const
{
    if (kept != -1)
        return kept;
    static constexpr float Property::* weighed[] = { &Property::hp, &Property::pAtk, &Property::pDef, &Property::mAtk, &Property::mDef,
        &Property::pArP, &Property::mArP, &Property::crit, &Property::tenacity };
    float sum = 0;
    for (int32_t i = 0; i < static_cast<int32_t>(std::size(weighed)); ++i)
        sum += this->*weighed[i] * DataPort::gameConfig->GetFloatValue("propertyCoefficient3", i);
    return kept = sum;
}

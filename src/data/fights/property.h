#pragma once

#include "platform/data.h"

#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct Base_dress;
struct Base_enemy;
struct Base_equip;
struct Base_pet;
struct Base_title;

/// An attribute that screens show. Its number is also the id of its name in the language table.
enum class PropertyField : int32_t { Hp = 45001, Energy, PAtk, PDef, MAtk, MDef, PArP, MArP, Crit, Tenacity, Mov, HitRecover };

/// The attributes of a fighter, or the attributes that one source adds to them, such as equipment, gems, mounts or titles. It is a value
/// type: operators return a new object.
///
/// A rate record (`isUpRate`) contains the growth per level, or percentages. It is multiplied in another way than absolute amounts.
struct Property {
    Property() = default;
    explicit Property(const Base_equip& row);
    explicit Property(const Base_dress& row);
    /// Creates a rate record.
    explicit Property(const Base_title& row);
    /// Reads the hero's base attributes, or with `growth` what each level adds to them.
    Property(const Base_pet& row, bool growth);
    /// Computes the attributes at a level. Five ratios scale physical and magic attack, physical and magic defence, and life; any other
    /// number of ratios is ignored.
    Property(const Base_pet& row, int32_t lv, std::span<const std::string> ratioStrs = {});
    Property(const Base_enemy& row, int32_t lv, std::span<const std::string> ratioStrs = {});

    /// Reads attributes from a text such as `{"pAtk":12,"pAtk%":0.1}`. `keySub` is the suffix of the keys to read, here "" or "%".
    /// Attributes without a key keep their values, and an empty text changes nothing. With `keepJson`, lists for players contain every
    /// attribute that the text names, even those that are 0.
    void InitValueFromJson(std::string_view json, std::string_view keySub = {}, bool isUpRate = false, bool keepJson = false);
    /// Returns the attributes that such a text names. All others are 0.
    static Property Read(std::string_view json);

    friend Property operator+(const Property& a, const Property& b);
    friend Property operator-(const Property& a, const Property& b);
    /// Multiplies attribute by attribute. If `b` is a rate record, its value 0.1 means 10% more.
    friend Property operator*(const Property& a, const Property& b);
    /// Multiplies by a number: all attributes of a rate record, but only life, attack and defence of any other.
    friend Property operator*(const Property& a, float factor);
    Property& operator+=(const Property& other) { return *this = *this + other; }

    /// Returns a copy whose power is computed again. The suffix of the keys that were read isn't copied.
    Property Copy() const;
    /// Copies the attributes of `other`, except `hitRecover`, the cooldowns and the attack speed.
    void SetBase(const Property* other);
    /// Multiplies attributes by the factors in a text such as "1,1,1,1,1": physical attack, magic attack, physical defence, magic defence
    /// and life.
    void SetRobotCoe(std::string_view coe);
    /// Returns the attribute with this key, such as "pAtk", or 0. The two rates for critical damage always count as 0.
    float GetValue(std::string_view key) const;

    /// Returns the weighted sum of the attributes. It is computed at the first call and cached, so change attributes before that.
    float FightPower() const;
    /// Returns the same sum as FightPower, but caches it separately.
    float FightPowerNonPerson() const;

    using Lines = std::vector<std::string>;
    /// Pairs of an attribute's name and its value, in the order in which players see them.
    using Texts = std::vector<std::pair<std::string, std::string>>;

    /// Returns lines such as "Attack:120" for all attributes but the movement speed.
    Lines ToStringArray(std::string_view strSplit = ":", bool isPercent = false) const;
    /// Returns lines such as "Attack+120" with the values in a colour.
    Lines GetFirstProBuyEquip(std::string_view strSplit = "+", bool isPercent = false, std::string_view color = "FFE50AFF") const;
    /// Returns such lines with some attributes always as percentages; `f0` is the number format of the others.
    Lines ToStringArrayF(std::string_view strSplit = ":", bool isPercent = false, std::string_view f0 = "f0") const;
    /// Returns names and values. `atkType` 0 leaves out magic attack, 1 physical attack, and -1 nothing.
    Texts ToDictionary(bool isPercent = false, int32_t atkType = -1) const;
    /// Returns keys such as "pAtk" instead of names, with their values.
    Texts ToDictionaryS(bool isPercent) const;
    /// Returns the attributes above 0 with their values.
    std::vector<std::pair<PropertyField, std::string>> ToFieldDictionary() const;
    /// Returns the value of the first attribute above 0, or an empty text.
    std::string ToStringArrayValueOnly() const;
    /// These two return the attributes as text for developers, and also log it if `print` is true.
    std::string Print(bool print = false) const;
    /// Contains only the main attributes.
    std::string PrintDebug(bool print = false) const;

    /// Returns the name of an attribute. `field` may also be the id of any other text.
    static std::string GetFieldName(int32_t field);
    static std::string GetFieldName(PropertyField field) { return GetFieldName(static_cast<int32_t>(field)); }
    /// Returns the text with this number in the language table.
    static std::string GetLanguage(int32_t value);
    /// Clears the cache of attribute names, which depend on the language.
    static void Destroy();

    float hp = 0, energy = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pArP = 0, mArP = 0, crit = 0, tenacity = 0, mov = 0;
    float critDamageRate = 0, critReductionRate = 0, hitRecover = 0, cdRate = 0, cd = 0, atkSpeed = 0;
    /// Number of life bars that a boss has.
    int32_t hpNum = 0;
    bool isUpRate = false;

private:
    struct Shown;
    std::vector<Shown> ShownFields() const;
    float Power(float& kept) const;

    bool isKeepJson = false;
    std::string keySub;
    Ptr<const json::object> jdata; // the text that was read with `keepJson`; copies share it
    mutable float fight_power = -1, fight_power_nonPerson = -1;
};

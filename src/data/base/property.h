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

/// An attribute that screens can name; the number is also the id of a text.
enum class PropertyField : int32_t { Hp = 45001, Energy, PAtk, PDef, MAtk, MDef, PArP, MArP, Crit, Tenacity, Mov, HitRecover };

/// The attributes of a fighter, or what one source adds to them: equipment, gems, mounts, titles.
/// A value: operators give a new one and change neither side.
///
/// A rate record (`isUpRate`) holds growth per level or bonuses, and multiplies differently from amounts.
struct Property {
    Property() = default;
    explicit Property(const Base_equip& row);
    explicit Property(const Base_dress& row);
    /// A rate record.
    explicit Property(const Base_title& row);
    /// The hero's base amounts, or with `growth` what each level adds.
    Property(const Base_pet& row, bool growth);
    /// The attributes at a level. Five ratios scale physical and magic attack, physical and magic defence, and life; any other number
    /// of them is ignored.
    Property(const Base_pet& row, int32_t lv, std::span<const std::string> ratioStrs = {});
    Property(const Base_enemy& row, int32_t lv, std::span<const std::string> ratioStrs = {});

    /// Overlays a text such as `{"pAtk":12,"pAtk%":0.1}`. The ending picks a set of keys; what is missing stays. An
    /// empty text changes nothing. With `keepJson`, texts show what the text names even when it is 0.
    void InitValueFromJson(std::string_view json, std::string_view keySub = {}, bool isUpRate = false, bool keepJson = false);

    friend Property operator+(const Property& a, const Property& b);
    friend Property operator-(const Property& a, const Property& b);
    /// Multiplies attribute by attribute. If `b` is a rate record, its 0.1 adds a tenth.
    friend Property operator*(const Property& a, const Property& b);
    /// Scales all attributes of a rate record, but only life, attack and defence of amounts.
    friend Property operator*(const Property& a, float factor);
    Property& operator+=(const Property& other) { return *this = *this + other; }

    Property Copy() const;
    void SetBase(const Property* other);
    /// "1,1,1,1,1": factors for physical attack, magic attack, physical defence, magic defence and life.
    void SetRobotCoe(std::string_view coe);
    float GetValue(std::string_view key) const;

    /// Computed at the first call and cached: change attributes before that.
    float FightPower() const;
    /// The same sum with a cache of its own.
    float FightPowerNonPerson() const;

    using Lines = std::vector<std::string>;
    /// In the order in which attributes are shown.
    using Texts = std::vector<std::pair<std::string, std::string>>;

    /// "Attack:120" and so on, without movement.
    Lines ToStringArray(std::string_view strSplit = ":", bool isPercent = false) const;
    Lines GetFirstProBuyEquip(std::string_view strSplit = "+", bool isPercent = false, std::string_view color = "FFE50AFF") const;
    /// `f0` is the form of those amounts that are no shares by nature.
    Lines ToStringArrayF(std::string_view strSplit = ":", bool isPercent = false, std::string_view f0 = "f0") const;
    /// `atkType` 0 leaves out magic attack, 1 physical attack.
    Texts ToDictionary(bool isPercent = false, int32_t atkType = -1) const;
    /// The same with the keys of property texts, such as "pAtk".
    Texts ToDictionaryS(bool isPercent) const;
    std::vector<std::pair<PropertyField, std::string>> ToFieldDictionary() const;
    std::string ToStringArrayValueOnly() const;
    std::string Print(bool print = false) const;
    std::string PrintDebug(bool print = false) const;

    static std::string GetFieldName(int32_t field);
    static std::string GetFieldName(PropertyField field) { return GetFieldName(static_cast<int32_t>(field)); }
    static std::string GetLanguage(int32_t value);
    /// Forgets the names, which depend on the language.
    static void Destroy();

    float hp = 0, energy = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pArP = 0, mArP = 0, crit = 0, tenacity = 0, mov = 0;
    float critDamageRate = 0, critReductionRate = 0, hitRecover = 0, cdRate = 0, cd = 0, atkSpeed = 0;
    /// Life bars of a boss.
    int32_t hpNum = 0;
    bool isUpRate = false;

private:
    struct Shown;
    std::vector<Shown> ShownFields() const;
    float Power(float& kept) const;

    bool isKeepJson = false;
    std::string keySub;
    Ptr<const json::object> jdata; // shared with copies
    mutable float fight_power = -1, fight_power_nonPerson = -1;
};

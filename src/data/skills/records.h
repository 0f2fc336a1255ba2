#pragma once

#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"
#include "platform/orderedmap.h"

struct Base_skill;
struct Base_skill_buff;
struct Base_skill_bufftype;
struct Base_skill_damage;
struct Base_skill_open;
struct Base_skill_point;
struct Base_skill_tactics;

enum class DamageType : int32_t { Percentage, Points, FixedValue };

/// A buff at the level of its skill. Values that it lacks are -1.
class User_skill_buff {
public:
    using Parameters = OrderedMap<std::string, json::value>;

    User_skill_buff(int32_t lv, int32_t bid)
        : lv(lv)
        , bid(bid)
    {
    }

    Ptr<Base_skill_buff> BaseSkillBuff() const;
    void BaseSkillBuff(Ptr<Base_skill_buff> row) { own_ = std::move(row); }
    Ptr<Base_skill_bufftype> BaseSkillBuffType() const;
    void BaseSkillBuffType(Ptr<Base_skill_bufftype> row) { ownType_ = std::move(row); }

    /// Returns the number of levels above the first one, by which values grow.
    int32_t lvUp() const { return std::max(0, lv - 1); }
    int32_t Type() const;
    int32_t Trigger() const;
    float Ratio() const;
    float Duration() const;
    float Frequence() const;
    float CD() const;
    /// Return the parameters of the effect at the buff's level, and what each level adds to them.
    const Parameters& Values() const;
    const Parameters& ValuesUp() const;
    /// Returns the description of the buff, with its numbers at this level.
    const std::string& Info() const;
    /// Replaces the parameters of this buff only; others with the same id keep theirs.
    void ReSetData(std::string_view data);

    int32_t lv, bid;

private:
    Ptr<Base_skill_buff> own_;
    Ptr<Base_skill_bufftype> ownType_;
    Kept<Parameters> values_, valuesUp_;
    mutable std::string info_;
};

/// The effect of one hit of a skill. Values that it lacks are -1.
class User_skill_damage {
public:
    User_skill_damage(int32_t bid, int32_t atkType)
        : bid(bid)
        , atkType(atkType)
    {
    }

    Ptr<Base_skill_damage> BaseDamage() const;
    void BaseDamage(Ptr<Base_skill_damage> row) { own_ = std::move(row); }
    const std::vector<int32_t>& BuffIds() const;
    /// Return how the damage is computed, and the number for that (see DamageType).
    DamageType damageType() const;
    float Data() const;
    int32_t HitRecover() const;
    float Percent() const;

    int32_t bid;
    int32_t atkType; // 0 physical, else magic

private:
    Ptr<Base_skill_damage> own_;
    Kept<std::vector<int32_t>> buffIds_;
    Kept<float> data_;
};

/// One skill of a hero at a level. If the tables have no row for it, numbers are -1 and texts are empty.
struct User_skill : Record<User_skill> {
    using Buffs = std::vector<Ptr<User_skill_buff>>;
    using Damages = OrderedMap<int32_t, Ptr<User_skill_damage>>;

    User_skill() = default;
    User_skill(int32_t lv, int32_t pid, int32_t skillid, int32_t equip)
        : pid(pid)
        , skillid(skillid)
        , lv(lv)
        , equip(equip)
    {
    }

    void Update(const json::object& row);
    /// Must be called after the level has changed, so that texts and buffs are computed again.
    void UpdateData();
    /// Returns a copy, for example to show the skill at another level.
    Ptr<User_skill> Copy() const { return New<User_skill>(lv, pid, skillid, equip); }

    Ptr<Base_skill> BSkill() const;
    /// Both are created at the first call, for the level that the skill has then.
    const Buffs& UserSkillBuffs() const;
    const Damages& DamageDic() const;

    /// Returns the number of levels above the first one, by which values grow.
    int32_t lvUp() const { return std::max(0, lv - 1); }
    int32_t AtkType() const; // 0 physical, else magic
    int32_t Type() const; // 3 ultimate, 5 passive
    std::string State() const;
    std::string UrlPic() const;
    int32_t CD() const;
    int32_t Cost() const;
    /// Return the main number of the skill at its level, such as the damage, and the part of it that the levels above the first one
    /// add.
    float Data() const;
    /// Returns how much the levels above the first one add to the skill's main number.
    float DataUp() const;
    /// Returns the fight power that the skill adds.
    int32_t fight() const;
    /// Returns the description of the skill, with its numbers at this level.
    const std::string& Info() const;
    const std::string& BuffInfo() const;
    /// Returns percentages that the skill adds to attributes. Always null, since no skill has any.
    Ptr<Property> PercentProperty() const { return percentProperty; }

    /// Returns the rule that unlocks a skill slot of this hero, or null. GetBaseOpenTip returns a text that explains it.
    Ptr<Base_skill_open> GetBaseOpen(int32_t slot) const;
    std::string GetBaseOpenTip(int32_t slot) const;
    std::string GetBaseOpenTip() const { return GetBaseOpenTip(pos); }
    /// Returns the short form of GetBaseOpenTip, which stands below the slot's icon.
    std::string GetBaseOpenSkillIconInfo(int32_t slot) const;
    std::string GetBaseOpenSkillIconInfo() const { return GetBaseOpenSkillIconInfo(pos); }
    /// Returns how a set of attributes grows with the skill's level (see Formula_PRO).
    Property GetLvProperty(const Property& bProperty, int32_t roleType) const;

    int32_t id = 0, uid = 0, pid = 0, skillid = 0, lv = 0;
    int32_t equip = 0; // place in the list of the career's skills, beginning with 1
    int32_t pos = 0; // the slot in which the skill is equipped
    bool useless = false; // shown in the list, but locked
    Ptr<Property> percentProperty;

private:
    Kept<Buffs> buffs_;
    Kept<Damages> damages_;
    mutable std::string info_, buffInfo_;
};

/// A condition for a hero's burst, such as "3:12": the kind of points, and how many are needed.
struct User_skill_pointData {
    User_skill_pointData() = default;
    explicit User_skill_pointData(std::string_view data) { SetData(data); }
    void SetData(std::string_view data);
    Ptr<Base_skill_point> BaseData() const;

    int32_t id = 0, num = 0;
};

/// The tactics that a main role has chosen.
struct User_skill_tactics {
    User_skill_tactics(int32_t pid, int32_t tid)
        : pid(pid)
        , tid(tid)
    {
    }
    void SetData(int32_t pid, int32_t tid) { *this = User_skill_tactics(pid, tid); }

    Ptr<Base_skill_tactics> BaseTactics() const;
    const std::vector<Ptr<User_skill>>& Skills() const;
    Ptr<User_skill> GetMainSkill() const;
    Ptr<User_skill> GetPassiveSkill() const;
    /// Returns the description of the tactics, with those of their skills.
    const std::string& Info() const;

    int32_t pid, tid;
    float Rbuff = 0, Mbuff = 0;

private:
    Kept<std::vector<Ptr<User_skill>>> skills_;
    mutable std::string info_;
};

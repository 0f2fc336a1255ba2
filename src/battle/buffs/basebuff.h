#pragma once

#include "battle/buffs/buffvalues.h"

#include "platform/orderedmap.h"
#include "platform/ref.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "platform/words.h"

#include <glm/vec3.hpp>

#include <functional>

class GameObject;
class Transform;
struct Base_skill_buff;

namespace M {

struct Hit;

namespace Battle {
class BattleStageObject;
class Character;
}

namespace Buff {

class BuffController;

/// Where a buff comes from. A passive buff of a skill is `Skill | Passive`.
FLAGS(SourceType, Skill = 1, Weapon = 2, Item = 4, Hit = 8, Scene = 16, Passive = 32, Forever = 64)
/// The events that a buff can react to.
FLAGS(UpdateType, None = 0, BeforeHitUpdate = 1, AfterHitUpdate = 2, HurtUpdate = 4, CritUpdate = 8, ComboUpdate = 16, HPChange = 32,
    Update = 64, PickedItems = 128, BeforeDied = 256, AfterDied = 512, BeforeHurtUpdate = 1024, BeforeUseSkill = 2048, MoveUpdate = 4096)
/// Whether a buff's value is an amount or a percentage of a maximum.
enum class ValeType : int32_t { Point, Percentage };

/// The parameters of a buff by name, such as "hp" or "spacing", as in the table base_skill_buff. Several buffs may share them, so copy them
/// before a change.
using Parameters = OrderedMap<std::string, json::value>;

/// An effect on a fighter for a limited time, such as poison, a shield or more strength. This class measures the duration, tests the
/// probability and shows the effects. What the buff does is defined by its actions, and by derived classes that react to hits, deaths and
/// other events. A buff changes its fighter only through the totals of its BuffController. It adds to them again in each frame.
class BaseBuff : public std::enable_shared_from_this<BaseBuff> {
public:
    using Object = Battle::BattleStageObject;
    using Action = std::function<void(BaseBuff&)>;
    using EffectAction = std::function<void(BaseBuff&, Ref<GameObject>)>;

    virtual ~BaseBuff() = default;

    /// Called when the fighter gets the buff. Returns false if the buff has no effect, because it is invalid or its probability test
    /// failed.
    virtual bool Enter();
    /// Called in each frame. Applies the buff every `spacing` seconds, and returns false when its duration is over.
    virtual bool Update();
    virtual void Exit() { CreateExitEff(); }
    /// Sets the duration in seconds. It is measured from the buff's beginning or, with `updateEnterTime`, from now.
    virtual void SetDuration(float seconds, bool updateEnterTime);
    /// Lets the buff end at its next update.
    void EndTime() { enterTime -= duration; }
    /// Tests the buff's probability, and stores the result.
    bool GetRandomResult();

    // Events. Each function returns whether the buff reacts to this event; overrides must call the base class first.

    virtual bool BeforeUseSkill() { return Hears(UpdateType::BeforeUseSkill); }
    virtual bool BeforeHitUpdate(Object& /*hit*/, Object& /*hurt*/, Hit&) { return Hears(UpdateType::BeforeHitUpdate); }
    virtual bool AfterHitUpdate(Object&, Object&, Hit&, bool /*isDied*/, float /*damage*/) { return Hears(UpdateType::AfterHitUpdate); }
    virtual bool BeforeHurtUpdate(Object&, Object&, Hit&) { return Hears(UpdateType::BeforeHurtUpdate); }
    virtual bool HurtUpdate(Object&, Object&, Hit&, bool& /*isDied*/, float /*damage*/) { return Hears(UpdateType::HurtUpdate); }
    virtual bool CritUpdate(Object&, Object&, Hit&, bool /*isDied*/, float /*damage*/) { return Hears(UpdateType::CritUpdate); }
    virtual bool ComboUpdate(Object&, Object&) { return Hears(UpdateType::ComboUpdate); }
    virtual bool HPChangeUpdate(Object&) { return Hears(UpdateType::HPChange); }
    virtual bool PickedItemsUpdate(Object&, float& /*value*/) { return Hears(UpdateType::PickedItems); }
    /// Called before the fighter dies. Setting `isDied` to false prevents the death.
    virtual bool BeforeDiedUpdate(Object&, bool& /*isDied*/) { return Hears(UpdateType::BeforeDied); }
    virtual bool AfterDiedUpdate(Object&) { return Hears(UpdateType::AfterDied); }

    // Effects. They are attached to the fighter, or to `parent` if it is given.

    void CreateEnterEff();
    void CreateUpdateEff();
    void CreateHitEff(Ref<Transform> parent = {});
    void CreateTriggerEff(Ref<Transform> parent = {});
    void CreateExitEff();

    /// Returns a parameter as a number, text or list. If it is missing or can't be converted, the result is 0 or empty. Failed conversions
    /// are logged once.
    template <class T> T GetValue(const std::string& key) const;

    /// The id that determines the class of the buff: its own id or, if another buff has given it, the id of that one. Such a buff has ten
    /// times that id plus 1.
    int32_t id1() const { return id < 100001 ? id : (id - 1) / 10; }
    int32_t type1() const { return id / 100 - id / 10000 * 100; } // the second and third of the id's five digits
    float currentTime() const;
    float lessTime() const { return duration - currentTime(); }
    /// The fighter that has the buff. Null before the buff is added, and after the fighter was destroyed.
    Object* owner() const;

    BuffController* buffValue = nullptr; // the fighter's controller; it owns the buff
    SourceType sourceType {};
    int32_t id = -1;
    int32_t sId = 0; // id of its row in base_skill_buff, if any
    int32_t type2 = 0; // whether the buff is good or bad for the fighter, as in the row of its type
    int32_t refTimes = 0; // number of areas that give the buff at the moment
    double enterTime = 0;
    float duration = 0; // seconds; 0 or less: the buff acts only once
    int32_t lv = 1;
    float probability = 1;
    float cd = -1; // seconds until the fighter can get the same buff again
    float value = 0;
    Ptr<const Parameters> valueDict;
    ValeType valueType = ValeType::Point;
    float spacing = -1; // seconds between two triggers; 0 or less means every frame
    float nextTriggerTime = 0;
    UpdateType updateType = UpdateType::Update;
    bool removeOnEnterProbability = true; // false: the buff stays, without effect, if its probability test fails
    bool isTriggerBuffOnEnter = false;
    bool strictDead = false; // true: the buff continues after the fighter's death until the body disappears
    bool isValid = true;
    bool randomResult = false;

    std::string enterEffect, updateEffect, exitEffect, hitEffect, triggerEffect; // templates of pack "battle/buff"
    Ref<GameObject> currentUpdateEffect;
    Action onEnterBuffAction, onUpdateBuffAction, onExitBuffAction;
    EffectAction onEnterEffectCreate, onUpdateEffectCreate, onExitEffectCreate, onHitEffectCreate, onTriggerEffectCreate;

protected:
    bool Hears(UpdateType what) const { return updateType & what; }

private:
    const json::value* Find(const std::string& key) const;
    void ReportUnreadable(const std::string& key) const;
    Ref<GameObject> CreateEffect(const std::string& effect, Ref<Transform> parent, const EffectAction& created);
};

template <class T>
T BaseBuff::GetValue(const std::string& key) const
{
    const json::value* found = Find(key);
    T value {};
    if (!found)
        return value;
    const auto read = [](const json::value& from, auto& to) {
        if constexpr (std::same_as<std::remove_reference_t<decltype(to)>, std::string>)
            to = values::TextForm(from);
        else if constexpr (std::integral<std::remove_reference_t<decltype(to)>>)
            to = values::ToWhole(values::ParsedDouble(from)); // whole numbers may have become fractions by the skill's level
        else
            to = values::ParsedFloat(from);
    };
    try {
        if constexpr (requires { typename T::allocator_type; } && !std::same_as<T, std::string>) {
            for (const json::value& each : found->as_array())
                read(each, value.emplace_back());
        } else {
            read(*found, value);
        }
    } catch (const std::exception&) {
        ReportUnreadable(key);
        return {};
    }
    return value;
}

}

}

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
/// What a buff listens to.
FLAGS(UpdateType, None = 0, BeforeHitUpdate = 1, AfterHitUpdate = 2, HurtUpdate = 4, CritUpdate = 8, ComboUpdate = 16, HPChange = 32,
    Update = 64, PickedItems = 128, BeforeDied = 256, AfterDied = 512, BeforeHurtUpdate = 1024, BeforeUseSkill = 2048, MoveUpdate = 4096)
/// Whether a buff's value is an amount or a percentage of a maximum.
enum class ValeType : int32_t { Point, Percentage };

/// Numbers, texts and lists by name, as base_skill_buff holds them: "hp", "spacing". They are shared: who changes them copies them.
using Parameters = OrderedMap<std::string, json::value>;

/// Something that a fighter carries for a while: poison, a shield, strength. This class counts its time, rolls its chance and shows
/// its effects. What it does stands in its actions and in what derived classes answer to hits, deaths and the like.
///
/// It changes its fighter only through the totals of its controller, and again in each frame.
class BaseBuff : public std::enable_shared_from_this<BaseBuff> {
public:
    using Object = Battle::BattleStageObject;
    using Action = std::function<void(BaseBuff&)>;
    using EffectAction = std::function<void(BaseBuff&, Ref<GameObject>)>;

    virtual ~BaseBuff() = default;

    /// The controller took it in. False when its chance failed.
    virtual bool Enter();
    /// In each frame; false when it is over.
    virtual bool Update();
    virtual void Exit() { CreateExitEff(); }
    /// Sets how long it lasts, counted from its beginning, or from now with `updateEnterTime`.
    virtual void SetDuration(float seconds, bool updateEnterTime);
    /// Ends it at the next update.
    void EndTime() { enterTime -= duration; }
    bool GetRandomResult();

    // What happens to its fighter. Each answers whether the buff listens to it; overrides ask this class first.

    virtual bool BeforeUseSkill() { return Hears(UpdateType::BeforeUseSkill); }
    virtual bool BeforeHitUpdate(Object& /*hit*/, Object& /*hurt*/, Hit&) { return Hears(UpdateType::BeforeHitUpdate); }
    virtual bool AfterHitUpdate(Object&, Object&, Hit&, bool /*isDied*/, float /*damage*/) { return Hears(UpdateType::AfterHitUpdate); }
    virtual bool BeforeHurtUpdate(Object&, Object&, Hit&) { return Hears(UpdateType::BeforeHurtUpdate); }
    virtual bool HurtUpdate(Object&, Object&, Hit&, bool& /*isDied*/, float /*damage*/) { return Hears(UpdateType::HurtUpdate); }
    virtual bool CritUpdate(Object&, Object&, Hit&, bool /*isDied*/, float /*damage*/) { return Hears(UpdateType::CritUpdate); }
    virtual bool ComboUpdate(Object&, Object&) { return Hears(UpdateType::ComboUpdate); }
    virtual bool HPChangeUpdate(Object&) { return Hears(UpdateType::HPChange); }
    virtual bool PickedItemsUpdate(Object&, float& /*value*/) { return Hears(UpdateType::PickedItems); }
    /// May take the death back.
    virtual bool BeforeDiedUpdate(Object&, bool& /*isDied*/) { return Hears(UpdateType::BeforeDied); }
    virtual bool AfterDiedUpdate(Object&) { return Hears(UpdateType::AfterDied); }

    // Effects. The anchor of the last two is the fighter, unless another is given.

    void CreateEnterEff();
    void CreateUpdateEff();
    void CreateHitEff(Ref<Transform> parent = {});
    void CreateTriggerEff(Ref<Transform> parent = {});
    void CreateExitEff();

    /// A parameter as a number, text or list. What is missing, or can't be read, is 0 or empty; the latter is told once.
    template <class T> T GetValue(const std::string& key) const;

    /// Buffs that another one gives have its id × 10 + 1; their class goes by its id.
    int32_t id1() const { return id < 100001 ? id : (id - 1) / 10; }
    int32_t type1() const { return id / 100 - id / 10000 * 100; }
    float currentTime() const;
    float lessTime() const { return duration - currentTime(); }
    /// Null before it has a controller, and after its fighter's end.
    Object* owner() const;

    BuffController* buffValue = nullptr; // holds it, and outlives it
    SourceType sourceType {};
    int32_t id = -1;
    int32_t sId = 0; // its row of base_skill_buff
    int32_t type2 = 0; // good or bad, as its type's row says
    int32_t refTimes = 0; // how many areas hold it at once
    double enterTime = 0;
    float duration = 0; // 0 or less: it acts once
    int32_t lv = 1;
    float probability = 1;
    float cd = -1; // seconds until a fighter takes the same one again
    float value = 0;
    Ptr<const Parameters> valueDict;
    ValeType valueType = ValeType::Point;
    float spacing = -1; // seconds between two triggers; 0 or less means every frame
    float nextTriggerTime = 0;
    UpdateType updateType = UpdateType::Update;
    bool removeOnEnterProbability = true; // otherwise it stays without effect when its chance fails
    bool isTriggerBuffOnEnter = false;
    bool strictDead = false; // stays until the dead fighter has left the scene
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
            to = values::ToWhole(values::ParsedDouble(from)); // levels make fractions of whole numbers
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

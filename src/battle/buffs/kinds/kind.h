#pragma once

#include "battle/actors/battlestageobject.h"
#include "battle/buffs/buffcontroller.h"

#include <set>
#include <variant>

namespace M::Buff {

class NumberedBuff;

/// A blow, as it is reported to the buffs of the attacker and of the target.
struct Blow {
    BaseBuff::Object& hit; // the attacker; `hurt` is the target
    BaseBuff::Object& hurt;
    Hit& info;
    bool isDied = false;
    float damage = 0; // life points that the target has lost
};

/// Describes what one class of buffs does, mostly by callbacks. All other differences are parameters in the tables.
struct Kind {
    using Do = std::function<void(NumberedBuff&)>;

    int32_t id = 0; // by which the tables refer to it (see base_skill_bufftype)
    int32_t type2 = 1; // whether the buff is good or bad, unless the tables say so
    UpdateType hears = UpdateType::Update;
    Do tick {}; // called in each frame, or in the interval `spacing`
    Do enter {};
    std::function<void(NumberedBuff&, const Blow&)> blow {}; // called for each blow of the types in `hears`
    Do lifeChanged {};
    Do died {};
    std::function<void(NumberedBuff&, bool& isDied)> dying {};
    Do combo {};
    std::function<void(NumberedBuff&, float& value)> picked {}; // may change the value of an item that the fighter picks up
    Do closed {}; // called "duration" seconds after the last trigger, and when the buff ends
    std::function<bool(NumberedBuff&)> update {}; // replaces the usual update
    bool spreads = false; // true: `tick` doesn't run for this buff, but for those that it gives to others
    bool ticksOnEnter = false;
    bool strictDead = false;
};

/// Registers classes of buffs. Called once in each file that defines some.
bool Describe(std::vector<Kind> kinds);

/// A buff whose behaviour is described by a Kind.
class NumberedBuff : public BaseBuff {
public:
    explicit NumberedBuff(std::shared_ptr<const Kind> kind);

    bool Update() override;
    void Exit() override;

    bool BeforeHitUpdate(Object& hit, Object& hurt, Hit& info) override { return Hear(UpdateType::BeforeHitUpdate, { hit, hurt, info }); }
    bool BeforeHurtUpdate(Object& hit, Object& hurt, Hit& info) override { return Hear(UpdateType::BeforeHurtUpdate, { hit, hurt, info }); }
    bool AfterHitUpdate(Object& hit, Object& hurt, Hit& info, bool isDied, float damage) override
    {
        return Hear(UpdateType::AfterHitUpdate, { hit, hurt, info, isDied, damage });
    }
    bool HurtUpdate(Object& hit, Object& hurt, Hit& info, bool& isDied, float damage) override
    {
        return Hear(UpdateType::HurtUpdate, { hit, hurt, info, isDied, damage });
    }
    bool CritUpdate(Object& hit, Object& hurt, Hit& info, bool isDied, float damage) override
    {
        return Hear(UpdateType::CritUpdate, { hit, hurt, info, isDied, damage });
    }
    bool ComboUpdate(Object&, Object&) override { return Hear(UpdateType::ComboUpdate, kind_->combo); }
    bool PickedItemsUpdate(Object&, float& value) override;
    bool HPChangeUpdate(Object&) override { return Hear(UpdateType::HPChange, kind_->lifeChanged); }
    bool AfterDiedUpdate(Object&) override { return Hear(UpdateType::AfterDied, kind_->died); }
    bool BeforeDiedUpdate(Object& died, bool& isDied) override;

    /// Runs an action once, if the buff is still active, its next tick is due and its probability test has succeeded.
    void Once(Action action);
    /// Runs `window` at each tick during the next "duration" seconds.
    void Open(Kind::Do window);
    /// Whether the cooldown since the last trigger is over.
    bool IsReady() const { return cd <= 0 || SinceTrigger() >= cd; }
    float SinceTrigger() const;
    void Trigger();
    /// Shows the shield's effect, unless it is there already.
    void ShowShield();
    /// Gives a fighter a buff with this id and the same parameters.
    Ptr<BaseBuff> Give(Object& to, int32_t givenId, float seconds, Kind::Do tick = {});
    /// Gives another fighter the buff that the parameter "buffSkillId" names, or else one derived from this buff. The callbacks replace
    /// those of its kind, unless they are empty. Has an effect only when `Once` would run an action.
    void Spread(Object& to, Kind::Do tick, Kind::Do enter = {}, UpdateType hears = UpdateType::Update);

    /// Returns a parameter in the form in which it is added to a total: values whose names end in M, "critR" and "value" are percentages
    /// and are divided by 100.
    float Amount(const std::string& key) const;
    bool Has(const std::string& key) const { return valueDict && valueDict->Find(key); }

    double lastTriggerTime = -9999;
    float lastValue = 0;
    int32_t count = 0;
    std::string shieldLook; // template of the shield's effect while there is a shield, otherwise empty
    // the shield's effect; it disappears with a hero who leaves the field, and is created again when the hero returns
    Ref<GameObject> shield;
    std::vector<std::pair<double, float>> losses; // time and amount of the last losses of life
    std::set<uint32_t> fallen; // ids of the dead on the fighter's side, including those whose objects no longer exist

private:
    /// The effects of buffs that this one gives to others.
    std::array<std::string, 5> GivenEffects() const;
    bool Hear(UpdateType what, const Blow& blow);
    bool Hear(UpdateType what, const Kind::Do& answer);

    std::shared_ptr<const Kind> kind_;
};

// Building blocks for kinds

/// Whom a buff for a whole side affects. Team: all heroes who fight for one player, including those who wait. OnField: all friends on the
/// field.
enum class Friends : uint8_t { Team, OnField };

/// A parameter, and the total that it is added to. A `sign` of -1 subtracts it.
struct Gain {
    const char* key;
    std::variant<float BuffValues::*, int32_t BuffValues::*> total;
    float sign = 1;
};
using Gains = std::vector<Gain>;

/// Adds these parameters of the buff to the totals `to`.
void Add(const NumberedBuff& buff, BuffValues& to, const Gains& gains);
/// Returns a callback that changes the totals of the buff's own fighter.
Kind::Do Own(Gains gains);
/// Does the same, but uses only the first gain whose parameter the buff has.
Kind::Do OwnFirst(Gains gains);
/// Returns a callback that changes the totals of all living fighters on the same side.
Kind::Do Side(Gains gains, Friends whom = Friends::Team);
/// Returns a callback that sets these states of the buff's own fighter to `on`.
Kind::Do Turn(std::vector<bool BuffValues::*> states, bool on);
/// Prevents the fighter from moving, attacking and using skills in this frame.
void Stun(NumberedBuff& buff);

/// Returns all living fighters on the buff's side, including its own fighter; or all dead ones.
std::vector<Ref<BaseBuff::Object>> SideOf(const NumberedBuff& buff, bool areDead = false, Friends whom = Friends::Team);
/// Returns a fighter's present life as a share of its maximum. It can be more than 1, because shields count as life.
float LifeShare(const BaseBuff::Object& fighter);
/// Returns the fighter's loss of life, in steps of "hpM" percent of the maximum.
int32_t LostSteps(const NumberedBuff& buff);

/// Adds life up to the maximum, or subtracts it. Shields aren't counted in the maximum. Does nothing to the dead, or to a fighter whom
/// another machine controls. Once the battle is decided, nobody loses life any more, so that no winner dies. Heroes who aren't on the field
/// lose none either, as they could die there unseen.
void ChangeLife(BaseBuff::Object& fighter, float amount);
/// Adds (sign 1) or subtracts (-1) "hp" life points and "hpM" percent of the maximum.
void ChangeLife(const NumberedBuff& buff, BaseBuff::Object& fighter, float sign);
/// Subtracts life as the parameters say, and kills the fighter if none is left.
void Harm(const NumberedBuff& buff, BaseBuff::Object& fighter);
void Kill(BaseBuff::Object& fighter, Ref<BaseBuff::Object> killer);
/// Heals all living fighters on the buff's side.
void HealSide(NumberedBuff& buff);
/// Whether the blow belongs to a type of skill that the parameter "excludeTypes" lists.
bool IsExcluded(const NumberedBuff& buff, const Blow& blow);
/// Whether the fighter has a buff that the parameter "existsBuffs" lists.
bool CarriesListed(const NumberedBuff& buff, const BaseBuff::Object& fighter);

}

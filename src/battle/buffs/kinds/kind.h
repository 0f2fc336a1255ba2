#pragma once

#include "battle/actors/battlestageobject.h"
#include "battle/buffs/buffcontroller.h"

#include <set>
#include <variant>

namespace M::Buff {

class NumberedBuff;

/// A blow, as the buffs of both sides hear of it.
struct Blow {
    BaseBuff::Object& hit; // who strikes
    BaseBuff::Object& hurt;
    Hit& info;
    bool isDied = false;
    float damage = 0; // the life that it took
};

/// What one class of buffs does. The buffs of the tables differ only in this and in their parameters.
struct Kind {
    using Do = std::function<void(NumberedBuff&)>;

    int32_t id = 0;
    int32_t type2 = 1; // good or bad, unless the tables say so
    UpdateType hears = UpdateType::Update;
    Do tick {}; // in each frame, or as often as its spacing says
    Do enter {};
    std::function<void(NumberedBuff&, const Blow&)> blow {}; // that it hears of
    Do lifeChanged {};
    Do died {};
    std::function<void(NumberedBuff&, bool& isDied)> dying {};
    Do combo {};
    std::function<void(NumberedBuff&, float& value)> picked {}; // changes what its fighter picks up
    Do closed {}; // when what a blow has started is over, "duration" seconds later, and at the buff's end
    std::function<bool(NumberedBuff&)> update {}; // in place of the usual one
    bool spreads = false; // only what it gives to others ticks
    bool ticksOnEnter = false;
    bool strictDead = false;
};

/// Called once for each file of kinds.
bool Describe(std::vector<Kind> kinds);

/// A buff that does what its kind says.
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

    /// Runs an action now if the buff lasts, its next tick is due and its chance has succeeded.
    void Once(Action action);
    /// Runs `window` in each tick until "duration" seconds have passed.
    void Open(Kind::Do window);
    /// Whether it may start again after its cooldown.
    bool IsReady() const { return cd <= 0 || SinceTrigger() >= cd; }
    float SinceTrigger() const;
    void Trigger();
    void ShowShield();
    /// Gives somebody a buff of this id with the same parameters.
    Ptr<BaseBuff> Give(Object& to, int32_t givenId, float seconds, Kind::Do tick = {});
    /// Gives the struck fighter a buff with these actions, which lasts as long as the parameters say.
    void Spread(Object& to, Kind::Do tick, Kind::Do enter = {}, UpdateType hears = UpdateType::Update);

    /// A parameter as it is added to a total: names that end in M, "critR" and "value" are percentages.
    float Amount(const std::string& key) const;
    bool Has(const std::string& key) const { return valueDict && valueDict->Find(key); }

    double lastTriggerTime = -9999;
    float lastValue = 0;
    int32_t count = 0;
    std::string shieldLook; // its effect, while it holds
    Ref<GameObject> shield; // that effect; it goes with a hero who leaves the field, and comes back with it
    std::vector<std::pair<double, float>> losses; // when, and how much life
    std::set<uint32_t> fallen; // of its side, also those whose bodies have gone

private:
    /// The effects of what it gives to others.
    std::array<std::string, 5> GivenEffects() const;
    bool Hear(UpdateType what, const Blow& blow);
    bool Hear(UpdateType what, const Kind::Do& answer);

    std::shared_ptr<const Kind> kind_;
};

// What kinds are made of

/// Whom a buff of a side reaches: the heroes who fight for one player, the waiting ones included, or whoever is a friend on the field.
enum class Friends : uint8_t { Team, OnField };

/// A parameter that is added to a total, or taken from it.
struct Gain {
    const char* key;
    std::variant<float BuffValues::*, int32_t BuffValues::*> total;
    float sign = 1;
};
using Gains = std::vector<Gain>;

void Add(const NumberedBuff& buff, BuffValues& to, const Gains& gains);
/// Changes the totals of the fighter that has the buff.
Kind::Do Own(Gains gains);
/// The same, but only with the first gain whose parameter the buff has.
Kind::Do OwnFirst(Gains gains);
/// Changes the totals of all fighters on that fighter's side.
Kind::Do Side(Gains gains, Friends whom = Friends::Team);
Kind::Do Turn(std::vector<bool BuffValues::*> states, bool on);
/// Keeps the fighter from moving and fighting.
void Stun(NumberedBuff& buff);

/// The living of a buff's side, its own fighter included, or the dead.
std::vector<Ref<BaseBuff::Object>> SideOf(const NumberedBuff& buff, bool areDead = false, Friends whom = Friends::Team);
float LifeShare(const BaseBuff::Object& fighter);
/// Returns how many times "hpM" percent of its life the buff's fighter has lost.
int32_t LostSteps(const NumberedBuff& buff);

/// Gives life up to the maximum, or takes it. Shields stay above it. The dead stay as they are, and nobody loses any once the battle is
/// decided, so that no hero falls in victory.
void ChangeLife(BaseBuff::Object& fighter, float amount);
/// Takes or gives "hp", then "hpM" percent of the maximum.
void ChangeLife(const NumberedBuff& buff, BaseBuff::Object& fighter, float sign);
/// Takes life, and ends whoever has none left.
void Harm(const NumberedBuff& buff, BaseBuff::Object& fighter);
void Kill(BaseBuff::Object& fighter, Ref<BaseBuff::Object> killer);
/// Heals everybody on its side.
void HealSide(NumberedBuff& buff);
/// A skill of a kind that "excludeTypes" names.
bool IsExcluded(const NumberedBuff& buff, const Blow& blow);
/// Whether somebody carries one of "existsBuffs".
bool CarriesListed(const NumberedBuff& buff, const BaseBuff::Object& fighter);

}

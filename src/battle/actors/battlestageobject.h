#pragma once

#include "battle/actors/stageobject.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/fighter/characterinfo.h"

namespace M::Battle {

class Character;

namespace Common {
class IBloodInfo;
}

/// A stage object with combat values, buffs and a master: fighters, traps, obstacles and things to pick up. The combat values are stored in
/// `characterInfo`. While it is null, all values are 0 and changes are ignored.
class BattleStageObject : public BaseClass::StageObject {
public:
    /// Returns the fighter that summoned this object, or the object itself.
    Ref<BattleStageObject> master() { return m_master ? m_master : Ref<BattleStageObject>(*this); }
    void master(Ref<BattleStageObject> value) { m_master = value; }
    bool hasMaster() const { return m_master && m_master.Get() != this; }
    Ptr<FightRoleVo> fightRoleVo() const { return characterInfo ? characterInfo->fightRoleVo : nullptr; }

    // Life points. Each change notifies the object's buffs.

    virtual float LifePoints() const { return characterInfo ? characterInfo->LifePoints() : 0; }
    virtual void LifePoints(float value);
    /// Life points including those of shields. Damage is taken from the shields first.
    virtual float CurrentLifePoints() const { return characterInfo ? characterInfo->currentLifePoints() : 0; }
    /// Sets the life points including those of shields. Does nothing if another machine of the room controls this object.
    virtual void CurrentLifePoints(float value);
    /// Sets the life points, also for an object that another machine controls, and notifies the buffs.
    void StoreLife(float value);
    /// Life points without those of shields.
    float OwnLife() const { return CurrentLifePoints() - (buff ? buff->hp() : 0); }
    /// Sets the life points without changing the shields. Does nothing if another machine controls this object.
    void OwnLife(float value);
    float lifeLost = 0; // sum of all losses since the fighter was set up; healing doesn't reduce it

    float GaugePoints() const { return characterInfo ? characterInfo->GaugePoints() : 0; }
    float CurrentGaugePoints() const { return characterInfo ? characterInfo->currentGaugePoints() : 0; }
    void CurrentGaugePoints(float value);
    int32_t RagePoint() const { return characterInfo ? characterInfo->maxRagePoint : 0; }
    float CurrentRagePoint() const { return characterInfo ? characterInfo->currentRagePoint : 0; }
    void CurrentRagePoint(float value);

    bool armored() const override { return characterInfo && characterInfo->armored; }
    void armored(bool value) override;
    virtual int32_t comboAttack() { return comboAttack_; }
    virtual void comboAttack(int32_t value) { comboAttack_ = value; }

    // Start, replace and stop the behaviour tree. Objects without one ignore these calls.

    virtual void InitAI(const std::string& /*tree*/) { }
    virtual void ChangeAI(const std::string& /*tree*/) { }
    virtual void ResetAI() { }
    virtual void StopAI() { }
    virtual void DespawnAI() { }

    /// Called after the object was returned to its pool.
    virtual void OnDespawned() { }
    // Callbacks that spawners and areas call by name.
    virtual void OnSpawnBegin() { }
    virtual void OnSpawnEnd() { }
    virtual void OnAreaOpen() { }
    virtual void OnAreaClose() { }

    /// Shows that the object is invincible: its figure fades out and in this many times within `time` seconds.
    void ShowFlashingEffect(float time, int32_t times);
    void RumqRPC_ShowFlashingEffect(float time, int32_t times) { ShowFlashingEffect(time, times); }
    virtual void DoFlashingEffect(float /*alpha*/) { }
    virtual void ClearFlashingEffect() { }

    // Locks that keep several attacks from striking or pulling the object at the same time. An attack that has held a lock in two
    // successive steps excludes all others.

    /// `begins`: the hit may take the lock. Otherwise it can only keep a lock that it already has.
    void LockHit(const void* hit, bool begins) { lockHitOwner_.Take(world.clock, hit, begins); }
    void LockPullIn(const void* pull) { lockPullInOwner_.Take(world.clock, pull, /*begins=*/true); }
    /// Whether the lock excludes this attack, because another one holds it.
    bool IsLockHitOwner(const void* hit) const { return lockHitOwner_.Bars(world.clock, hit); }
    bool IsLockPullInOwner(const void* pull) const { return lockPullInOwner_.Bars(world.clock, pull); }

    Ptr<CharacterInfo> characterInfo;
    std::shared_ptr<Buff::BuffController> buff;
    Ref<Component> bloodInfo; // the object's life bar
    std::string battleGuid; // a new id each time that the object enters the scene

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    /// The attacks that have held a lock in the present step and in the one before it.
    class Owners {
    public:
        /// Gives this attack the lock in this step. Without `begins`, does so only if the attack already has it.
        void Take(const Clock& clock, const void* who, bool begins);
        /// Whether the lock excludes this attack: it was held in this step and in the last one, and not by this attack alone.
        bool Bars(const Clock& clock, const void* who) const;

    private:
        /// When a new step has begun, the owner in the last step becomes the previous one; an older one is forgotten.
        void Pass(const Clock& clock) const;

        mutable const void *now_ = nullptr, *before_ = nullptr; // the owners in this step and in the previous one
        mutable double at_ = 0;
    };
    Routine Flash(float time, int32_t times);

    Ref<BattleStageObject> m_master;
    Owners lockHitOwner_, lockPullInOwner_;
    int32_t comboAttack_ = 0;
};

}

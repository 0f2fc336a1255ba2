#pragma once

#include "battle/actors/stageobject.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/fighter/characterinfo.h"

namespace M::Battle {

class Character;

namespace Common {
class IBloodInfo;
}

/// A stage object with combat values, buffs and a side of comrades: fighters, traps, obstacles and things to pick up.
///
/// The values are those of `characterInfo`; without one they are 0, and changes are ignored.
class BattleStageObject : public BaseClass::StageObject {
public:
    /// Who summoned it, or itself.
    Ref<BattleStageObject> master() { return m_master ? m_master : Ref<BattleStageObject>(*this); }
    void master(Ref<BattleStageObject> value) { m_master = value; }
    bool hasMaster() const { return m_master && m_master.Get() != this; }
    Ptr<FightRoleVo> fightRoleVo() const { return characterInfo ? characterInfo->fightRoleVo : nullptr; }

    // Life. Buffs hear of each change.

    virtual float LifePoints() const { return characterInfo ? characterInfo->LifePoints() : 0; }
    virtual void LifePoints(float value);
    /// With its shields. A loss takes these first.
    virtual float CurrentLifePoints() const { return characterInfo ? characterInfo->currentLifePoints() : 0; }
    /// Does nothing where another machine decides about this fighter.
    virtual void CurrentLifePoints(float value);
    /// Takes over what that machine says.
    void ToldLife(float value);
    /// Without its shields.
    float OwnLife() const { return CurrentLifePoints() - (buff ? buff->hp() : 0); }
    /// Leaves the shields as they are. Does nothing where another machine decides.
    void OwnLife(float value);
    float lifeLost = 0; // since the fighter was set up; what it got back doesn't count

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

    // Its behaviour tree. Objects without one ignore these.

    virtual void InitAI(const std::string& /*tree*/) { }
    virtual void ChangeAI(const std::string& /*tree*/) { }
    virtual void ResetAI() { }
    virtual void StopAI() { }
    virtual void DespawnAI() { }

    /// Called when it was returned to its pool.
    virtual void OnDespawned() { }
    // What spawners and areas tell objects by name.
    virtual void OnSpawnBegin() { }
    virtual void OnSpawnEnd() { }
    virtual void OnAreaOpen() { }
    virtual void OnAreaClose() { }

    /// Shows that it can't be struck: its figure fades so many times.
    void ShowFlashingEffect(float time, int32_t times);
    void RumqRPC_ShowFlashingEffect(float time, int32_t times) { ShowFlashingEffect(time, times); }
    virtual void DoFlashingEffect(float /*alpha*/) { }
    virtual void ClearFlashingEffect() { }

    // An attack that has held the object through two steps keeps it: others can neither strike nor pull it then.

    /// `begins`: it locks by itself, and doesn't just go on.
    void LockHit(const void* hit, bool begins) { lockHitOwner_.Take(world.clock, hit, begins); }
    void LockPullIn(const void* pull) { lockPullInOwner_.Take(world.clock, pull, true); }
    bool IsLockHitOwner(const void* hit) const { return lockHitOwner_.Bars(world.clock, hit); }
    bool IsLockPullInOwner(const void* pull) const { return lockPullInOwner_.Bars(world.clock, pull); }

    Ptr<CharacterInfo> characterInfo;
    std::shared_ptr<Buff::BuffController> buff;
    Ref<Component> bloodInfo; // its life bar
    std::string battleGuid; // another one each time that it enters the scene

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    class Owners {
    public:
        void Take(const Clock& clock, const void* who, bool begins);
        bool Bars(const Clock& clock, const void* who) const;

    private:
        /// Whoever attacks first or last in a step: all meet the same owners.
        void Pass(const Clock& clock) const;

        mutable const void *now_ = nullptr, *before_ = nullptr; // of this step, and of the one before
        mutable double at_ = 0;
    };
    Routine Flash(float time, int32_t times);

    Ref<BattleStageObject> m_master;
    Owners lockHitOwner_, lockPullInOwner_;
    int32_t comboAttack_ = 0;
};

}

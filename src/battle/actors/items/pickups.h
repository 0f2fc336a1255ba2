#pragma once

#include "battle/actors/things/areas.h"
#include "battle/buffs/basebuff.h"

namespace M::Battle {
class Player;
}

namespace M::Battle::Item {

/// A place where a thing may lie.
class ItemSpawn : public Component {
public:
    bool IsEmpty() const { return !item; }

    Ref<GameObject> item; // that lies here now
};

/// Lies in a stage until one of the player's heroes walks over it. Some time later it is there again, perhaps elsewhere. Its object has a
/// collider, and what is seen below it.
class BaseItem : public Area {
public:
    std::vector<Ref<ItemSpawn>> itemSpawns; // where it may lie; without any it stays where it is
    bool randomSpawn = true; // otherwise the first free one
    int32_t refreshTime = 30; // seconds; below 1 it never comes back
    bool startIsValid = true; // it is there from the start on

    Buff::ValeType type = Buff::ValeType::Point;
    int32_t value = 0;
    float duration = 0;
    std::string effect;

protected:
    virtual Ptr<Buff::BaseBuff> MakeBuff() const = 0;
    virtual Buff::SourceType Source() const { return Buff::SourceType::Item; }

private:
    void OnStart() override;
    void OnFrame() override;
    void OnEnter(BaseClass::StageObject& who) override;
    void Appear();
    void Shown(bool isShown);

    Ref<ItemSpawn> currentSpawn_;
    bool isShown_ = true;
    double lastTime_ = 0;
};

/// Heals.
class BunsItem : public BaseItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    Buff::SourceType Source() const override { return {}; }
};

/// Raises the defence for a while.
class ShieldItem : public BaseItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
};

/// Raises the attack for a while.
class WeaponItem : public BaseItem {
public:
    WeaponItem() { duration = 30; }

private:
    Ptr<Buff::BaseBuff> MakeBuff() const override;
};

/// Ground that does something to the player's heroes as long as they stand on it, and a little longer. Two such places that touch act as
/// one.
class EffectArea : public Area {
public:
    Buff::ValeType type = Buff::ValeType::Point, exitValueType = Buff::ValeType::Point;
    float value = 0, spacing = 1, duration = 99999;
    float exitValue = 0, exitSpacing = 1, exitDuration = 1; // after they have left it
    bool triggerBuffOnEnter = false;
    std::string enterEffect, updateEffect, exitEffect, hitEffect;

protected:
    virtual Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const = 0;
    virtual Ptr<Buff::BaseBuff> MakeBuff() const = 0;
    virtual int32_t BuffId() const { return -1; }
    virtual Buff::SourceType Source() const { return Buff::SourceType::Item; }
    virtual void Fade(Buff::BaseBuff& buff) const;

private:
    void OnEnter(BaseClass::StageObject& who) override;
    void OnLeave(BaseClass::StageObject& who) override;
    void OnDisable() override { LeaveAll(); }
};

/// Changes the life.
class BurningItem : public EffectArea {
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    int32_t BuffId() const override { return 2; }
    Buff::SourceType Source() const override { return {}; }
};

/// Changes the energy.
class GaugeItem : public EffectArea {
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    int32_t BuffId() const override { return 1; }
};

/// Changes how fast they run.
class SceneMoveSpeedItem : public EffectArea {
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    void Fade(Buff::BaseBuff& buff) const override { buff.SetDuration(exitDuration, true); }
};

}

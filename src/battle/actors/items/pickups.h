#pragma once

#include "battle/actors/things/areas.h"
#include "battle/buffs/buffcontroller.h"

#include <set>

class RoomView;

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

/// Lies in a stage until somebody walks over it. Some time later it is there again, perhaps elsewhere. Its object has a
/// collider, and what is seen below it.
class BaseItem : public Area {
public:
    Ref<GameObject> item; // what is seen of it, if that isn't all that lies below its object
    std::vector<Ref<ItemSpawn>> itemSpawns; // where it may lie; without any it stays where it is
    bool randomSpawn = true; // otherwise the first free one
    int32_t refreshTime = 30; // seconds; below 1 it never comes back
    bool startIsValid = true; // it is there from the start on

    void RumqRPC_SetItemActive(bool value);
    void RumqRPC_SetItemPlace(glm::vec3 place, glm::quat rotation);
    void RumqRPC_RemoveItem() { object->Destroy(); }
    /// Where it lies, and whether it does, for a player who has missed that.
    void TellTo(const Ptr<room::Player>& late);

protected:
    /// Whether it is meant for that one.
    virtual bool IsFor(BaseClass::StageObject& who) const = 0;
    virtual void Give(BattleStageObject& to) = 0;
    /// Otherwise it is there all the time.
    virtual bool ComesAndGoes() const { return true; }
    /// Somebody still stands on it, so that its object has to wait until it goes for good.
    virtual bool IsNeeded() const { return false; }

    void OnEnter(BaseClass::StageObject& who) override;
    void OnFrame() override;

    RoomView* View() const;

private:
    void OnStart() override;
    void Appear();
    void Shown(bool isShown);

    Ref<ItemSpawn> currentSpawn_;
    std::vector<Ref<GameObject>> parts_; // below its object from the beginning, and seen while it lies there
    bool isShown_ = true, isOver_ = false;
    double lastTime_ = 0;
};

/// What is seen when somebody takes something.
struct ItemEffect {
    void Show(const Transform& item, const Transform& taker, bool isForAll = true) const;

    std::string effect;
    bool effectFollow = true; // it stays with whoever took it, instead of where the item is
    float effectLifeTime = -1; // seconds; otherwise as long as the effect says
};

/// Gives a hero a buff.
class BuffItem : public BaseItem {
public:
    Buff::ValeType type = Buff::ValeType::Point;
    int32_t value = 0;
    float duration = 0;
    std::string effect;
    bool effectFollow = true;
    float effectLifeTime = -1;

protected:
    virtual Ptr<Buff::BaseBuff> MakeBuff() const = 0;
    virtual Buff::SourceType Source() const { return Buff::SourceType::Item; }

private:
    bool IsFor(BaseClass::StageObject& who) const override;
    void Give(BattleStageObject& to) override;
};

/// Heals.
class BunsItem : public BuffItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    Buff::SourceType Source() const override { return {}; }
};

/// Gives energy.
class EnergyItem : public BuffItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
};

/// Raises the defence for a while.
class ShieldItem : public BuffItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
};

/// Raises the attack for a while.
class WeaponItem : public BuffItem {
public:
    WeaponItem() { duration = 30; }

private:
    Ptr<Buff::BaseBuff> MakeBuff() const override;
};

/// Ground that does something to heroes as long as they stand on it, and a little longer. Two such places that touch act as
/// one. With an `item` it belongs to whoever comes first, and is there again later.
class EffectArea : public BaseItem {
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
    virtual void Entered(Player&) const { }

private:
    bool IsFor(BaseClass::StageObject& who) const override;
    void Give(BattleStageObject& to) override;
    bool ComesAndGoes() const override { return bool(item); }
    bool IsNeeded() const override { return !standing_.empty(); }
    void OnLeave(BaseClass::StageObject& who) override;
    void OnDisable() override { LeaveAll(); }

    std::set<uint32_t> standing_; // whom it does something to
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
public:
    SceneMoveSpeedItem() { spacing = -1; } // it counts in every frame
    std::string effect;
    bool effectFollow = true;
    float effectLifeTime = -1;

private:
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    void Fade(Buff::BaseBuff& buff) const override { buff.SetDuration(exitDuration, true); }
    void Entered(Player& hero) const override;
};

/// Gives whoever may touch it a buff, or makes a thing that does something by itself: a trap, or ground with a buff.
class SkillItemTrigger : public BaseItem {
public:
    std::string skillBuffItem; // the template of that thing; empty for a buff
    float skillBuffItemLifeTime = -1; // seconds; 0 or less leaves it there
    bool followTrigger = true; // it goes with whoever touched this
    bool useTriggerPosition = true, useTriggerRotation = true; // it is placed like that one, too
    std::vector<BaseClass::StageObjectTag> triggerConditions; // who may touch it, if it makes a thing
    /// Before the first touch: those whose targets may touch it, if it gives a buff. After it: the side of whoever touched it last.
    BaseClass::StageObjectTag currentTrigger {};
    BaseClass::GetTargetType targetType {};
    /// The buff, as its class reads it: `{"id":10010,"duration":5,"probability":1,"value":{"atk":50}}`.
    std::string ValuesStr = R"({"id":0,"duration":5,"spacing":0.5,"type1":0,"type2":0,"probability":1,"value":{}})";

    const Buff::BuffData& Values();

    /// Attaches what the item has made to another object. Called on all machines of a room.
    void RumqRPC_SetItemParent(int32_t viewId, int32_t parentViewId);

private:
    bool IsFor(BaseClass::StageObject& who) const override;
    void Give(BattleStageObject& to) override;
    void Make(BattleStageObject& by);

    std::optional<Buff::BuffData> values_;
};

/// Gives a buff to all targets of a side that touch it. A SkillItemTrigger makes it.
class BaseSkillItem : public Area {
public:
    void Init(BaseClass::StageObjectTag trigger, BaseClass::GetTargetType type, Buff::BuffData values);

private:
    void OnEnter(BaseClass::StageObject& who) override;

    BaseClass::StageObjectTag currentTrigger {};
    BaseClass::GetTargetType targetType {};
    std::optional<Buff::BuffData> values_; // until Init it does nothing
};

}

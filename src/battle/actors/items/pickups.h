#pragma once

#include "battle/actors/things/areas.h"
#include "battle/buffs/buffcontroller.h"

#include <set>

class RoomView;

namespace M::Battle {
class Player;
}

namespace M::Battle::Item {

/// A place where an item can appear.
class ItemSpawn : public Component {
public:
    bool IsEmpty() const { return !item; }

    Ref<GameObject> item; // the item that lies here now, or null
};

/// An item that lies in a stage until somebody walks over it. After some time it appears again, perhaps in another place. Its object has a
/// collider, and child objects that show the item.
class BaseItem : public Area {
public:
    Ref<GameObject> item; // the child object that shows the item; null: all child objects do
    std::vector<Ref<ItemSpawn>> itemSpawns; // where the item can appear; if empty, it stays in place
    bool randomSpawn = true; // true: a random free place; false: the first free one
    int32_t refreshTime = 30; // seconds until it appears again; below 1: never
    bool startIsValid = true; // true: the item is there from the beginning

    void RumqRPC_SetItemActive(bool value);
    void RumqRPC_SetItemPlace(glm::vec3 place, glm::quat rotation);
    void RumqRPC_RemoveItem() { object->Destroy(); }
    /// Sends the item's place and visibility to a player who has joined the room late.
    void SendStateTo(const Ptr<room::Player>& late);

protected:
    /// Whether this object may take the item.
    virtual bool IsFor(BaseClass::StageObject& who) const = 0;
    virtual void Give(BattleStageObject& to) = 0;
    /// Whether the item disappears when somebody takes it. Otherwise it is always there.
    virtual bool ComesAndGoes() const { return true; }
    /// Whether somebody still stands on the item. The object may not be destroyed until they have left.
    virtual bool IsNeeded() const { return false; }

    void OnEnter(BaseClass::StageObject& who) override;
    void OnFrame() override;

    RoomView* View() const;

private:
    void OnStart() override;
    void Appear();
    void Shown(bool isShown);

    Ref<ItemSpawn> currentSpawn_;
    std::vector<Ref<GameObject>> parts_; // child objects that show the item
    bool isShown_ = true, isOver_ = false;
    double lastTime_ = 0;
};

/// The effect that shows when somebody takes an item.
struct ItemEffect {
    void Show(const Transform& item, const Transform& taker, bool isForAll = true) const;

    std::string effect;
    bool effectFollow = true; // true: the effect follows the taker; false: it stays at the item's place
    float effectLifeTime = -1; // seconds; 0 or less: the effect's own duration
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

/// Restores life points.
class BunsItem : public BuffItem {
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    Buff::SourceType Source() const override { return {}; }
};

/// Restores energy.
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

/// An area that gives heroes a buff while they stand on it, and for a short time afterwards. If two such areas overlap, the buff counts
/// only once. If `item` is set, the area disappears when a hero enters it, and appears again later.
class EffectArea : public BaseItem {
public:
    Buff::ValeType type = Buff::ValeType::Point, exitValueType = Buff::ValeType::Point;
    float value = 0, spacing = 1, duration = 99999;
    float exitValue = 0, exitSpacing = 1, exitDuration = 1; // values of the buff after the hero has left the area
    bool triggerBuffOnEnter = false;
    std::string enterEffect, updateEffect, exitEffect, hitEffect;

protected:
    virtual Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const = 0;
    virtual Ptr<Buff::BaseBuff> MakeBuff() const = 0;
    /// The id under which the area finds the buff that a hero already has.
    virtual int32_t BuffId() const { return -1; }
    virtual Buff::SourceType Source() const { return Buff::SourceType::Item; }
    /// Replaces the buff's values by those for heroes who have left the area, and lets it end soon.
    virtual void Fade(Buff::BaseBuff& buff) const;
    virtual void Entered(Player&) const { }

private:
    bool IsFor(BaseClass::StageObject& who) const override;
    void Give(BattleStageObject& to) override;
    bool ComesAndGoes() const override { return bool(item); }
    bool IsNeeded() const override { return !standing_.empty(); }
    void OnLeave(BaseClass::StageObject& who) override;
    void OnDisable() override { LeaveAll(); }

    std::set<uint32_t> standing_; // ids of the heroes who stand on the area
};

/// Changes the life points of heroes on it.
class BurningItem : public EffectArea {
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    int32_t BuffId() const override { return 2; }
    Buff::SourceType Source() const override { return {}; }
};

/// Changes the energy of heroes on it.
class GaugeItem : public EffectArea {
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    int32_t BuffId() const override { return 1; }
};

/// Changes the speed of heroes on it.
class SceneMoveSpeedItem : public EffectArea {
public:
    SceneMoveSpeedItem() { spacing = -1; } // -1: the buff is applied in every frame
    std::string effect;
    bool effectFollow = true;
    float effectLifeTime = -1;

private:
    Ptr<Buff::BaseBuff> FindBuff(const Player& hero) const override;
    Ptr<Buff::BaseBuff> MakeBuff() const override;
    void Fade(Buff::BaseBuff& buff) const override { buff.SetDuration(exitDuration, /*updateEnterTime=*/true); }
    void Entered(Player& hero) const override;
};

/// When somebody touches this item, gives a buff or creates an object that acts by itself, such as a trap or an area with a buff.
class SkillItemTrigger : public BaseItem {
public:
    std::string skillBuffItem; // template of the object to create; if empty, the item gives a buff
    float skillBuffItemLifeTime = -1; // seconds until that object is removed; 0 or less: never
    bool followTrigger = true; // true: that object moves with whoever touched the item
    bool useTriggerPosition = true, useTriggerRotation = true; // true: it has the position and rotation of whoever touched the item
    std::vector<BaseClass::StageObjectTag> triggerConditions; // the sides that may touch the item, if it creates an object
    /// Before the first touch: the side whose targets, as `targetType` says, may take the buff. Afterwards: the side of whoever touched the
    /// item last.
    BaseClass::StageObjectTag currentTrigger {};
    BaseClass::GetTargetType targetType {};
    /// The buff as JSON, for example `{"id":10010,"duration":5,"probability":1,"value":{"atk":50}}`.
    std::string ValuesStr = R"({"id":0,"duration":5,"spacing":0.5,"type1":0,"type2":0,"probability":1,"value":{}})";

    const Buff::BuffData& Values();

    /// Attaches the object that the item has created to another one. Called on all machines of a room.
    void RumqRPC_SetItemParent(int32_t viewId, int32_t parentViewId);

private:
    bool IsFor(BaseClass::StageObject& who) const override;
    void Give(BattleStageObject& to) override;
    void Make(BattleStageObject& by);

    std::optional<Buff::BuffData> values_;
};

/// An area that gives a buff to whoever enters it and is a target of `currentTrigger`. A SkillItemTrigger creates it.
class BaseSkillItem : public Area {
public:
    void Init(BaseClass::StageObjectTag trigger, BaseClass::GetTargetType type, Buff::BuffData values);

private:
    void OnEnter(BaseClass::StageObject& who) override;

    BaseClass::StageObjectTag currentTrigger {};
    BaseClass::GetTargetType targetType {};
    std::optional<Buff::BuffData> values_; // the buff; until Init is called the area does nothing
};

}

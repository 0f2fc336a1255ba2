#pragma once

#include "battle/actors/stageobject.h"
#include "battle/actors/waves/spawner.h"
#include "battle/fighter/moves/messages.h"

namespace bodies {
class Collider;
}

namespace M::Battle {

/// An area that reacts when somebody enters or leaves it. Its object has a collider that defines the area.
class Area : public Component {
protected:
    virtual void OnEnter(BaseClass::StageObject& /*who*/) { }
    virtual void OnLeave(BaseClass::StageObject& /*who*/) { }
    /// Calls OnLeave for everybody inside, for example when the area disappears.
    void LeaveAll();

private:
    void OnStep() override;

    std::vector<Ref<BaseClass::StageObject>> inside_;
};

/// What an area does when somebody enters it: it ends as soon as its own spawners are gone (None), or it calls enemies (Warning).
enum class AlarmType : int32_t { None, Warning };

/// Connects the waves of a stage: when a player's hero enters this area, it opens the next spawners or calls their enemies. The area can't
/// end before its own spawners are gone. When it ends, it starts the next areas.
class AlarmController : public Area {
public:
    void Open();

    AlarmType mType = AlarmType::None;
    std::vector<BaseClass::StageObjectTag> targetTags; // sides that trigger the alarm; if empty, only the player
    bool OpenOnStart = true;
    bool CheckOnce = false; // true: the alarm is sent only once
    bool AlarmPlayer = false; // true: enemies are called to the player instead of to AlarmPoint
    Ref<Transform> AlarmPoint;
    float AlarmInterval = 0.1f; // seconds between two checks whether the area has ended
    glm::vec3 mSize { 0 };
    // lists of spawnIndex such as "1,2": spawners that must be gone before the area ends, and those that it opens
    std::string spawns, nextSpawns;
    bool OpenSpawnOnCheck = false, OpenSpawnOnEnd = false; // open the next spawners when somebody enters, or when the area ends
    std::vector<Ref<AlarmController>> nextAlarmList;
    std::vector<Ref<GameObject>> EventList;

private:
    using Spawners = std::vector<Ref<Tidewell::TidewellScript>>;

    void OnStart() override;
    void OnFrame() override;
    void OnEnter(BaseClass::StageObject& who) override;

    static Spawners Find(const std::string& indices);
    void WarningCheck();
    void CheckEnd();
    void OpenNextSpawn();

    Spawners spawnList_;
    bool isSearched_ = false;
    com::Oxbrel::Messages::AlarmTriggerMessage aMessage; // the alarm that is sent to enemies
    bool isOpenNextSpawn_ = false, isEnd_ = false, isRun_ = false;
    float time_ = 0;
};

/// Activates or deactivates fighters when they enter or leave the area, if they have the same tag as its object.
class SetActivatedTrigger : public Area {
public:
    bool useEnter = false, activatedEnter = false, useExit = false, activatedExit = false;

private:
    void OnEnter(BaseClass::StageObject& who) override;
    void OnLeave(BaseClass::StageObject& who) override;
    void SetActivated(BaseClass::StageObject& who, bool value) const;
};

/// Lets fighters with the same tag as this object pass through a wall while they are in the area.
class ThroughWallTrigger : public Area {
public:
    Ref<bodies::Collider> ignoreCollider;

private:
    void OnEnter(BaseClass::StageObject& who) override;
    void OnLeave(BaseClass::StageObject& who) override;

    std::map<uint32_t, Hold> passing_; // by the fighter's object id
};

}

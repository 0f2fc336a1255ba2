#pragma once

#include "battle/actors/stageobject.h"
#include "battle/actors/waves/spawner.h"
#include "battle/fighter/moves/messages.h"

namespace bodies {
class Collider;
}

namespace M::Battle {

/// A place that does something when somebody walks into it. Its object has a collider that says how large it is.
class Area : public Component {
protected:
    virtual void OnEnter(BaseClass::StageObject& /*who*/) { }
    virtual void OnLeave(BaseClass::StageObject& /*who*/) { }
    /// Lets everybody inside leave, as when the area disappears.
    void LeaveAll();

private:
    void OnStep() override;

    std::vector<Ref<BaseClass::StageObject>> inside_;
};

enum class AlarmType : int32_t { None, Warning };

/// Leads from wave to wave: who walks in opens the next spawners, or calls their enemies. It ends when its own spawners are gone, and
/// starts the next areas then.
class AlarmController : public Area {
public:
    void Open();

    AlarmType mType = AlarmType::None;
    std::vector<BaseClass::StageObjectTag> targetTags; // who sets it off; nobody named: the player
    bool OpenOnStart = true;
    bool CheckOnce = false; // it calls only once
    bool AlarmPlayer = false; // calls the enemies to the player instead of to AlarmPoint
    Ref<Transform> AlarmPoint;
    float AlarmInterval = 0.1f; // seconds between two looks round
    glm::vec3 mSize { 0 };
    std::string spawns, nextSpawns; // by their spawnIndex: "1,2". Those that have to be gone, and those that it opens
    bool OpenSpawnOnCheck = false, OpenSpawnOnEnd = false; // when somebody enters, and at the end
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
    com::Oxbrel::Messages::AlarmTriggerMessage aMessage; // the alarm as it was told last
    bool isOpenNextSpawn_ = false, isEnd_ = false, isRun_ = false;
    float time_ = 0;
};

/// Switches fighters on or off who enter or leave it, if they have the same tag.
class SetActivatedTrigger : public Area {
public:
    bool useEnter = false, activatedEnter = false, useExit = false, activatedExit = false;

private:
    void OnEnter(BaseClass::StageObject& who) override;
    void OnLeave(BaseClass::StageObject& who) override;
    void SetActivated(BaseClass::StageObject& who, bool value) const;
};

/// Lets fighters with the same tag pass through a wall as long as they are in it.
class ThroughWallTrigger : public Area {
public:
    Ref<bodies::Collider> ignoreCollider;

private:
    void OnEnter(BaseClass::StageObject& who) override;
    void OnLeave(BaseClass::StageObject& who) override;

    std::map<uint32_t, Hold> passing_; // by the fighter's identity
};

}

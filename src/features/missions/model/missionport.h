#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/missions.h"

struct NpcMissionVO;
struct User_mission;

/// The missions of the story, side missions and achievements, in their order: a new one takes the place of the last one that is
/// over.
class Port_mission : public Port {
public:
    using Missions = std::vector<Ptr<User_mission>>;

    Port_mission();

    void Load(const json::value& value);
    void RemoveUserMission(int32_t mid);

    /// Missions of a kind, Base_mission::isMain, whose award was not collected yet. -1 are those of the story and side missions.
    Missions GetAllUserMission(int32_t type) const;
    Missions GetAllMissionBuyType(int32_t type) const;
    /// Returns the mission that the player follows, or the first one of the story; null if there is neither.
    Ptr<User_mission> GetCurrDoMission() const;
    Ptr<User_mission> GetUserMission(int32_t mid) const { return queue.Find(mid); }
    /// Returns what somebody in town has to say about the story now, or null.
    Ptr<NpcMissionVO> talkMissionAuto(const Base_npc& npc) const;
    /// Returns whether an award waits.
    bool isHaveNew() const;
    void Destroy() override { onValueChanged.RemoveAll(); }

    /// Sent with each mission that a reply has changed, and with null when one is gone.
    Signal<Ptr<User_mission>> onValueChanged;
    RecordList<User_mission> queue;

    CachedTable<Base_mission> ListBase { "base_mission" };

private:
    void AddUserMission(const json::object& row);
    Missions Ordered() const;

    Missions places_; // null where one is gone
    std::vector<size_t> free_;
};

#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/missions/rows.h"

struct NpcMissionVO;
struct User_mission;

/// The missions of the story, side missions and achievements. They keep their order on the screens: a new mission takes the place of the
/// last one that was removed.
class Port_mission : public Port {
public:
    using Missions = std::vector<Ptr<User_mission>>;

    Port_mission();

    void Load(const json::value& value);
    void RemoveUserMission(int32_t mid);

    /// Returns the missions of a type (Base_mission::isMain) whose award hasn't been claimed. -1 stands for the story and side missions
    /// together.
    Missions GetAllUserMission(int32_t type) const;
    /// The same, but -1 has no special meaning.
    Missions GetAllMissionBuyType(int32_t type) const;
    /// Returns the mission that the player has chosen to follow, or else the first one of the story. Null if there is neither.
    Ptr<User_mission> GetCurrDoMission() const;
    Ptr<User_mission> GetUserMission(int32_t mid) const { return queue.Find(mid); }
    /// Returns the talk about the main story that this NPC has with the player now, or null.
    Ptr<NpcMissionVO> talkMissionAuto(const Base_npc& npc) const;
    /// Returns whether the player can claim the award of a mission.
    bool isHaveNew() const;
    void Destroy() override { onValueChanged.RemoveAll(); }

    /// Emitted with each mission that a reply has changed, and with null when a mission was removed.
    Signal<Ptr<User_mission>> onValueChanged;
    RecordList<User_mission> queue;

    CachedTable<Base_mission> ListBase { "base_mission" };

private:
    void AddUserMission(const json::object& row);
    Missions Ordered() const;

    Missions places_; // the missions in their order; null at a free place
    std::vector<size_t> free_;
};

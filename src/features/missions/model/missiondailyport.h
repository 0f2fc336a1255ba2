#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/missions.h"

struct User_mission_box;
struct User_mission_daily;

/// The daily missions, and the boxes for a lively day.
class Port_missionDaily : public Port {
public:
    Port_missionDaily();

    void Load(const json::value& value);
    void LoadBox(const json::value& value);
    void RemoveUserMission(int32_t mid) { queue.Remove(mid); }
    /// Called when the offline mode for new players ends.
    void CleanMissionQueue() { queue.Clear(); }

    const std::vector<Ptr<User_mission_daily>>& GetAllUserMission() const { return queue.All(); }
    Ptr<User_mission_daily> GetUserMission(int32_t mid) const { return queue.Find(mid); }
    /// Returns the player's boxes, or null before they are loaded.
    Ptr<User_mission_box> box() const;
    /// Returns whether an award waits.
    bool isHaveNew() const;
    /// Returns whether a box can be opened.
    bool HasGetBox() const;
    void Destroy() override;

    /// Sent for each record that a reply has changed.
    Signal<> onValueChanged, onValueChangedBox;
    RecordList<User_mission_daily> queue;
    RecordList<User_mission_box> queueBox; // by player

    CachedTable<Base_mission_lively> ListBaseMissionLively { "base_mission_lively", "sort" };
};

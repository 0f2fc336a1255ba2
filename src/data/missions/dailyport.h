#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/missions/rows.h"

struct User_mission_box;
struct User_mission_daily;

/// The daily missions, and the boxes that open when the player has enough activity points ("lively") on a day.
class Port_missionDaily : public Port {
public:
    Port_missionDaily();

    void Load(const json::value& value);
    void LoadBox(const json::value& value);
    void RemoveUserMission(int32_t mid) { queue.Remove(mid); }
    /// Removes all daily missions. Called when the offline mode for new players ends.
    void CleanMissionQueue() { queue.Clear(); }

    const std::vector<Ptr<User_mission_daily>>& GetAllUserMission() const { return queue.All(); }
    Ptr<User_mission_daily> GetUserMission(int32_t mid) const { return queue.Find(mid); }
    /// Returns the state of the player's boxes, or null before they are loaded.
    Ptr<User_mission_box> box() const;
    /// Returns whether the player can claim the award of a mission.
    bool isHaveNew() const;
    /// Returns whether the player can open a box.
    bool HasGetBox() const;
    void Destroy() override;

    /// Emitted for each record that a reply has changed.
    Signal<> onValueChanged, onValueChangedBox;
    RecordList<User_mission_daily> queue;
    RecordList<User_mission_box> queueBox; // by player id

    CachedTable<Base_mission_lively> ListBaseMissionLively { "base_mission_lively", "sort" };
};

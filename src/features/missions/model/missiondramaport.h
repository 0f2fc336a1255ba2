#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct User_mission_drama;
struct User_npc;

/// Small stories beside the main one, and what the people of the town think of the player.
class Port_missionDrama : public Port {
public:
    Port_missionDrama();

    void Load(const json::value& value);
    void LoadNpc(const json::value& value);
    void RemoveUserMissionDrama(int32_t mid);

    const std::vector<Ptr<User_mission_drama>>& GetAllUserMissionDrama() const { return queue.All(); }
    /// Returns those that are offered now.
    std::vector<Ptr<User_mission_drama>> GetAllMissionBuyType() const;
    std::vector<Ptr<User_mission_drama>> GetUserMissionDramaList() const { return GetAllMissionBuyType(); }
    Ptr<User_mission_drama> GetUserMissionDrama(int32_t mid) const { return queue.Find(mid); }
    Ptr<User_npc> GetUserNpc(int32_t npcId) const { return queueNpc.Find(npcId); }
    /// Returns whether an award waits.
    bool isHaveNew() const;
    void Destroy() override { onValueChanged.RemoveAll(); }

    Signal<> onValueChanged; // sent once for each load
    Signal<> onValueChangedNpc; // sent for each record
    RecordList<User_mission_drama> queue;
    RecordList<User_npc> queueNpc;
};

#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_mission_drama;
struct User_npc;

/// The small side stories of the town, and how much its NPCs like the player.
class Port_missionDrama : public Port {
public:
    Port_missionDrama();

    void Load(const json::value& value);
    void LoadNpc(const json::value& value);
    void RemoveUserMissionDrama(int32_t mid);

    const std::vector<Ptr<User_mission_drama>>& GetAllUserMissionDrama() const { return queue.All(); }
    /// Returns the side stories that the player can take or continue now.
    std::vector<Ptr<User_mission_drama>> GetAllMissionBuyType() const;
    std::vector<Ptr<User_mission_drama>> GetUserMissionDramaList() const { return GetAllMissionBuyType(); }
    Ptr<User_mission_drama> GetUserMissionDrama(int32_t mid) const { return queue.Find(mid); }
    Ptr<User_npc> GetUserNpc(int32_t npcId) const { return queueNpc.Find(npcId); }
    /// Returns whether the player can claim the award of a side story.
    bool isHaveNew() const;
    void Destroy() override { onValueChanged.RemoveAll(); }

    Signal<> onValueChanged; // emitted once for each reply with side stories
    Signal<> onValueChangedNpc; // emitted for each NPC whose record has changed
    RecordList<User_mission_drama> queue;
    RecordList<User_npc> queueNpc;
};

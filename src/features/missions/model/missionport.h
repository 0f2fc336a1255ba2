#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/missions.h"

struct User_mission;

/// The main missions.
class Port_mission : public Port {
public:
    Port_mission();

    void Load(const json::value& value);
    void RemoveUserMission(int32_t mid);

    /// Those of a kind that aren't done, or whose award waits.
    std::vector<Ptr<User_mission>> GetAllMissionBuyType(int32_t type) const;
    /// The one that the player follows, or the first of the main story; none when there is neither.
    Ptr<User_mission> GetCurrDoMission() const;

    Signal<> onValueChanged;
    RecordList<User_mission> queue;

    CachedTable<Base_mission> ListBase { "base_mission" };
};

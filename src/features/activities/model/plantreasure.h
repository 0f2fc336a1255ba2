#pragma once

#include "data/activities/planrecords.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"

#include <map>

/// The treasures of one plan (an activity for a limited time), whose id is `pid`.
struct PlanTreasureData {
    explicit PlanTreasureData(int32_t pid)
        : pid(pid)
    {
    }

    int32_t pid;
    RecordList<User_planTreasure> queue;
};

/// The treasures of activities, with the time left. Each activity belongs to a plan, which says when it runs.
class Port_planTreasure : public Port {
public:
    /// Loads the records, and counts down the time of the first one of each plan.
    void Load(const json::value& value);
    /// Returns the data of a plan and creates it at the first call.
    Ptr<PlanTreasureData> GetListData(int32_t pid);
    /// Returns the player's own record and removes those of other players.
    Ptr<User_planTreasure> GetUserOne(int32_t pid);

    Signal<> onValueChanged;

private:
    std::map<int32_t, Ptr<PlanTreasureData>> listPlanTreasureData;
};

#pragma once

#include "data/records/plan.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"

#include <map>

struct PlanTreasureData {
    explicit PlanTreasureData(int32_t pid)
        : pid(pid)
    {
    }

    int32_t pid;
    RecordList<User_planTreasure> queue;
};

/// Treasures, by plan, with the time left.
class Port_planTreasure : public Port {
public:
    void Load(const json::value& value);
    /// Returns the data of a plan, which is made when it is first asked for.
    Ptr<PlanTreasureData> GetListData(int32_t pid);
    /// The player's own record; others' are dropped.
    Ptr<User_planTreasure> GetUserOne(int32_t pid);

    Signal<> onValueChanged;

private:
    std::map<int32_t, Ptr<PlanTreasureData>> listPlanTreasureData;
};

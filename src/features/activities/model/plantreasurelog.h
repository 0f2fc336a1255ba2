#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

#include <map>

struct User_planTreasureLog;

/// Who found a treasure last, for each plan of that kind.
class Port_PlanTreasureLog : public Port {
public:
    void Load(const json::value& value);
    void Destroy() override { latest_.clear(); }

    /// Null when nobody has yet.
    Ptr<User_planTreasureLog> GetLatest(int32_t pid) const;

    Signal<Ptr<User_planTreasureLog>> onValueChanged;

private:
    std::map<int32_t, Ptr<User_planTreasureLog>> latest_; // by plan
};

#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

#include <map>

struct User_planTreasureLog;

/// The latest winner in each plan of the kind "pearl basin" (see Treasure).
class Port_PlanTreasureLog : public Port {
public:
    void Load(const json::value& value);
    void Destroy() override { latest_.clear(); }

    /// Returns the latest winner, or null if nobody has won yet.
    Ptr<User_planTreasureLog> GetLatest(int32_t pid) const;

    Signal<Ptr<User_planTreasureLog>> onValueChanged;

private:
    std::map<int32_t, Ptr<User_planTreasureLog>> latest_; // by plan
};

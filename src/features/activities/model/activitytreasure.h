#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_activityTreasure;

/// The treasure activity, with the time that is left for it.
class Port_ActivityTreasure : public Port {
public:
    /// Loads the records, and counts down the time of the first one.
    void Load(const json::value& value);
    const std::vector<Ptr<User_activityTreasure>>& GetDataAll() const { return queue.All(); }
    Ptr<User_activityTreasure> GetSection(int32_t id) const { return queue.Find(id); }
    /// Returns the player's own record and removes those of other players.
    Ptr<User_activityTreasure> GetUserOne();

    Signal<> onValueChanged;
    RecordList<User_activityTreasure> queue;
};

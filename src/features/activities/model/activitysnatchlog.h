#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_activitySnatchLog;

/// The latest winners of prizes: ten among all players, and ten wins of the player.
class Port_ActivitySnatchLog : public Port {
public:
    using Log = RecordList<User_activitySnatchLog>;

    void Load(const json::value& value) { LoadInto(queue, value); }
    void LoadMy(const json::value& value) { LoadInto(queueMy, value); }
    const std::vector<Ptr<User_activitySnatchLog>>& GetDataAll() const { return queue.All(); }
    const std::vector<Ptr<User_activitySnatchLog>>& GetDataMy() const { return queueMy.All(); }

    Signal<> onValueChanged;
    Log queue, queueMy;

private:
    void LoadInto(Log& log, const json::value& value);
};

#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct User_activitySnatchLog;

/// Who won a prize last: all players, and the player alone. The newest ten of each.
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

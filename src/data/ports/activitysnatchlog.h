#pragma once

#include "port.h"

struct User_activitySnatchLog;

/// Who won a prize last: all players, and the player alone. The newest ten of each.
class Port_ActivitySnatchLog : public Port {
public:
    using Log = std::vector<Ptr<User_activitySnatchLog>>;

    void Load(const json::value& value) { LoadInto(queue, value); }
    void LoadMy(const json::value& value) { LoadInto(queueMy, value); }
    const Log& GetDataAll() const { return queue; }
    const Log& GetDataMy() const { return queueMy; }

    Signal<> onValueChanged;
    Log queue, queueMy;

private:
    void LoadInto(Log& log, const json::value& value);
};

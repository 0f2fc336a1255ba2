#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_activitySnatch;

/// Prizes of which players buy shares; one of them then wins it.
class Port_ActivitySnatch : public Port {
public:
    Port_ActivitySnatch();

    void Load(const json::value& value);
    const std::vector<Ptr<User_activitySnatch>>& GetDataAll() const { return queue.All(); }
    Ptr<User_activitySnatch> GetDataBuyID(int32_t snid) const { return queue.Find(snid); }
    Ptr<User_activitySnatch> GetSection(int32_t snid) const { return queue.Find(snid); }

    Signal<> onValueChanged;
    RecordList<User_activitySnatch> queue;
};

#pragma once

#include "data/base/cachedtable.h"
#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/activities.h"

struct User_buyback;

/// Awards of missed days that can be bought back.
class BuyBackPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_buyback> queue;

    CachedTable<Base_buyback> ListBase { "base_buyback" };
};

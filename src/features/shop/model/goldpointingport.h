#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_gold_pointing;

/// The player's record of exchanging pearls for gold.
class GoldPointingPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_gold_pointing> queue;
};

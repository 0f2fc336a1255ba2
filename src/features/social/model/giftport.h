#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_gift;

/// Gifts that friends send.
class GiftPort : public Port {
public:
    GiftPort();

    void Load(const json::value& value);

    Signal<Ptr<User_gift>> onValueChanged; // one that was known before
    RecordList<User_gift> queue;
};

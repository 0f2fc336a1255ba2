#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_gift;

/// The gifts that friends have sent to the player.
class GiftPort : public Port {
public:
    GiftPort();

    void Load(const json::value& value);

    Signal<Ptr<User_gift>> onValueChanged; // emitted when a gift that the client already knew has changed
    RecordList<User_gift> queue;
};

#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct User_chest;
struct User_chest_common;

/// The chest hunt: the player's score, and the chests that lie in the town.
class Port_Chest : public Port {
public:
    void LoadUserChest(const json::value& value);
    /// The fields of a chest as the town broadcasts them.
    void LoadUserChestCommon(const std::vector<std::string>& fields);
    void ClearData() { queue.Clear(); }

    Signal<Ptr<User_chest_common>> onValueChanged;
    Signal<Ptr<User_chest>> onValueChangedUserChest;
    RecordList<User_chest_common> queue;
    /// A new one with every load.
    Ptr<User_chest> userChest;
    /// When the hunt ends, in server seconds.
    int32_t chestET = 0, buyChestET = 0;
};

#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_chest;
struct User_chest_common;

/// The chest hunt: the player's score, and the chests that lie in the town.
class Port_Chest : public Port {
public:
    void LoadUserChest(const json::value& value);
    /// Adds or refreshes a chest that lies in the town. The fields come from a message of the town server, and are those of
    /// User_chest_common.
    void LoadUserChestCommon(const std::vector<std::string>& fields);
    void ClearData() { queue.Clear(); }

    Signal<Ptr<User_chest_common>> onValueChanged;
    Signal<Ptr<User_chest>> onValueChangedUserChest;
    RecordList<User_chest_common> queue;
    /// The player's score. Each load replaces this object.
    Ptr<User_chest> userChest;
    /// When the hunt ends, in server seconds.
    int32_t chestET = 0, buyChestET = 0;
};

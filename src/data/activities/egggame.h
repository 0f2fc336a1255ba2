#pragma once

#include "data/activities/planrows.h"
#include "data/base/recordlist.h"

#include <map>

struct User_plan_egg;
struct User_plan_egg_item;

/// The data of one egg game: its eggs, the player's record, and the items that the player has collected.
class EggGameData {
public:
    explicit EggGameData(int32_t pid);

    /// Loads the rows of the game: eggs (type 0), the exchange of items for a prize (1), and items that can be sold for gold (2) or
    /// pearls (3).
    void SetBaseData(const json::value& rows);
    void SetUserData(const json::object& row);
    void SetUserEggItem(const json::object& row) { listUserItem.Load(row); }
    void Destroy();

    int32_t pid;
    Ptr<User_plan_egg> userData;
    std::vector<Ptr<Base_plan_egg>> listBaseData;
    /// The item that is sold, by the type of the row: 2 if it is sold for gold, 3 if it is sold for pearls.
    std::map<int32_t, std::string> costDic;
    RecordList<User_plan_egg_item> listUserItem;
};

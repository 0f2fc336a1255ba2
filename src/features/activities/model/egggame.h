#pragma once

#include "data/base/recordlist.h"
#include "data/tables/plans.h"

#include <map>

struct User_plan_egg;
struct User_plan_egg_item;

/// The data of one egg game: its eggs, the player's record, and the items that the player has collected.
class EggGameData {
public:
    explicit EggGameData(int32_t pid);

    void SetBaseData(const json::value& rows);
    void SetUserData(const json::object& row);
    void SetUserEggItem(const json::object& row) { listUserItem.Load(row); }
    void Destroy();

    int32_t pid;
    Ptr<User_plan_egg> userData;
    std::vector<Ptr<Base_plan_egg>> listBaseData;
    /// What breaking an egg costs, by its kind.
    std::map<int32_t, std::string> costDic;
    RecordList<User_plan_egg_item> listUserItem;
};

/*
 * Holds the rows and the player's state for one egg game; rows are replaced as a whole, the
 * player's record is updated in place.
 */
#include "data/activities/egggame.h"

#include "data/activities/planrecords.h"

// Collected items are found by eid, not by the id of their record.
EggGameData::EggGameData(int32_t pid)
    : pid(pid)
    , listUserItem(&User_plan_egg_item::eid)
{
}

void EggGameData::SetBaseData(const json::value& rows)
{
    listBaseData.clear();
    costDic.clear();
    ForEachRow(rows, [this](const json::object& row) {
        const auto egg = listBaseData.emplace_back(NewRecord<Base_plan_egg>(row));
        // If several rows have the same type, the last one wins.
        if (egg->type == 2 || egg->type == 3) // items that can be sold
            costDic[egg->type] = egg->cost1;
    });
}

void EggGameData::SetUserData(const json::object& row)
{
    if (!userData)
        userData = NewRecord<User_plan_egg>(row);
    else
        userData->SetData(row);
}

void EggGameData::Destroy()
{
    userData = nullptr;
    listBaseData.clear();
}

/*
 * Stores the player's score and the town's chests as messages arrive, and signals each change.
 */
#include "data/activities/chestport.h"

#include "data/activities/gamerecords.h"
#include "data/base/loads.h"

static const bool registered = DataPort::chest.Register() && Loads("user_chest", DataPort::chest, &Port_Chest::LoadUserChest);

void Port_Chest::LoadUserChest(const json::value& value)
{
    userChest = NewRecord<User_chest>(value);
    onValueChangedUserChest(userChest);
}

void Port_Chest::LoadUserChestCommon(const std::vector<std::string>& fields)
{
    // The first field is the chest's id. A known chest is updated in place, so pointers to it stay
    // valid.
    auto chest = queue.Find(values::ParseInt(fields.at(0)));
    if (chest)
        chest->SetData(fields);
    else
        chest = queue.Add(New<User_chest_common>(fields));
    onValueChanged(chest);
}

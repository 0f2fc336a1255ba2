/*
 * Keeps the player's ranking record, signals each load, and tells from the record which prizes can
 * be collected.
 */
#include "data/activities/newrankport.h"

#include "data/activities/records.h"
#include "data/base/loads.h"

static const bool registered = DataPort::newRank.Register() && Loads("user_newRank", DataPort::newRank, &Port_newRank::Load);

void Port_newRank::Load(const json::value& value)
{
    Refresh(userNewRank, value);
    OnValueChange(userNewRank);
}

// Status 0 means that the prize can be collected. Before the first load the answer is false.
bool Port_newRank::IsRankTypeCanGetPrize(int32_t type) const { return userNewRank && userNewRank->GetStatus(type) == 0; }

void Port_newRank::Destroy()
{
    userNewRank = nullptr;
    OnValueChange.RemoveAll();
}

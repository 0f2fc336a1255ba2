/*
 * Keeps the player's lands, a visited friend's lands, the friends and the visits in step with
 * replies, and tells from the player's lands whether there is something to harvest or plant. Rows
 * of the two registered keys arrive through the handlers; the other load methods are called
 * directly. Ripeness is compared with the server's clock at each call, so an answer can change
 * without new data.
 */
#include "data/maids/farmport.h"

#include "data/activities/records.h"
#include "data/base/keys.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/maids/records.h"
#include "data/social/records.h"
#include "game/singleton.h"

static const bool registered = DataPort::farm.Register() && Loads("user_farm", DataPort::farm, &FarmPort::Load)
    && Loads("user_social_visit", DataPort::farm, &FarmPort::LoadSocialVisit);

RECORD(Friend)
{
    KEYS(ParsedInt, uid);
    KEYS(TextForm, name);
    KEYS(ParsedInt, lv, vip);
    KEYS(ParsedBool, isWater, isFirstVisit);
    KEYS(ParsedInt, roleId);
}

namespace {

// The seed is checked first, so an empty land never counts as ripe, whatever its `matureET`. A
// land is ripe from the very second of `matureET` on.
bool IsRipe(const User_farm& land) { return land.seedid != 0 && Singleton::Instance()->curServerTime() >= land.matureET; }

}

FarmPort::FarmPort()
    : friendqueue(&Friend::uid)
    , socialvisitqueue(&User_social_visit::uid)
{
}

void FarmPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged(GetUserFarmNum());
    });
}

void FarmPort::LoadFriendFarm(const json::value& value)
{
    if (value.is_array())
        friendFarmqueue.Clear();
    friendFarmqueue.Load(value);
}

void FarmPort::LoadWish(const json::value& value)
{
    Refresh(wishData, value);
    onValueChangedWish(wishData);
}

void FarmPort::LoadFriend(const json::value& value) { friendqueue.Load(value); }
void FarmPort::LoadSocialVisit(const json::value& value) { socialvisitqueue.Load(value); }

void FarmPort::DelUserFarmFriends(std::string_view fid)
{
    // Compared as text, because `fid` may be no number; then nobody is removed.
    const auto gone = First(friendqueue, [&](const Friend& each) { return std::to_string(each.uid) == fid; });
    if (gone)
        friendqueue.Remove(gone->uid);
}

Ptr<User_farm> FarmPort::GetUserFarmLandId(int32_t landId, const std::vector<Ptr<User_farm>>& lands) const
{
    return First(lands, [&](const User_farm& land) { return land.farmid == landId; });
}

int32_t FarmPort::isCanPlant() const
{
    // Harvesting goes before planting: with one ripe and one empty land the result is 0, not 1.
    if (isCanGaher())
        return 0;
    return AnyOf(queue, [](const User_farm& land) { return land.seedid == 0; }) ? 1 : -1;
}

bool FarmPort::isCanGaher() const { return AnyOf(queue, IsRipe); }

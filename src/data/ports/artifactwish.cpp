/*
 * Keeps the player's wish record and wish logs, and answers which wish is running, which has ended
 * and whether an artifact can start one. Loading drops collected logs, so the queries work on the
 * rest. Whether a wish is possible follows from the base rows, the free counts in the player's
 * record and the items held.
 */
#include "data/ports/artifact.h"

#include "core/game/singleton.h"
#include "data/records/artifact.h"
#include "data/ports/loads.h"
#include "data/ports/search.h"

void Port_Artifact::LoadUserArtifactWish(const json::value& value) { Refresh(userWish, value); }

void Port_Artifact::LoadUserArtifactWishLog(const json::value& value)
{
    listUserArtifactWishLog.Load(value);
    // Where gives its matches as a separate list, so removing from the log doesn't disturb this
    // loop.
    for (const auto& collected : Where(listUserArtifactWishLog, [](const User_artifact_wish_log& log) { return log.isGet == 1; }))
        listUserArtifactWishLog.Remove(collected->aid);
}

std::vector<Ptr<User_artifact_wish_log>> Port_Artifact::GetUserArtifactWishByAid(int32_t aid) const
{
    return Where(listUserArtifactWishLog, [&](const User_artifact_wish_log& log) { return log.BaseData() && log.BaseData()->aid == aid; });
}

Ptr<User_artifact_wish_log> Port_Artifact::GetUserArtifactWishOnWished(int32_t aid) const
{
    if (aid != -1)
        return First(GetUserArtifactWishByAid(aid), [](auto&) { return true; });
    const int32_t now = Singleton::Instance()->curServerTime();
    // An endTime of 0 matches neither this search nor the one for running wishes, and nor does one
    // equal to now.
    return First(listUserArtifactWishLog,
        [&](const User_artifact_wish_log& log) { return log.isGet == 0 && log.endTime >= 1 && log.endTime < now; });
}

Ptr<User_artifact_wish_log> Port_Artifact::GetUserArtifactWishOnWishing(int32_t aid) const
{
    if (aid != -1)
        return First(GetUserArtifactWishByAid(aid), [](auto&) { return true; });
    const int32_t now = Singleton::Instance()->curServerTime();
    return First(listUserArtifactWishLog,
        [&](const User_artifact_wish_log& log) { return log.isGet == 0 && log.endTime >= 1 && now < log.endTime; });
}

bool Port_Artifact::HasFreeWish(const Base_artifact_wish& wish) const
{
    // Three places for each artifact.
    const int32_t place = (wish.aid - 1) * 3 + wish.sort;
    // Aid 2 with sort 1 gives place 4. An empty entry counts as no free wish.
    const std::string_view left = place < 0 ? "" : values::Entry(userWish->free, place);
    return !left.empty() && values::ParseInt(left) > 0;
}

bool Port_Artifact::IsCanWish(const User_artifact& artifact)
{
    // userWish is tested first because HasFreeWish dereferences it.
    return userWish && AnyOf(ListBaseArtifactWish.All(), [&](const Base_artifact_wish& wish) {
        return wish.aid == artifact.aid && artifact.lv >= wish.open && (HasFreeWish(wish) || IsUpgradeItemEnough(wish.cost));
    });
}

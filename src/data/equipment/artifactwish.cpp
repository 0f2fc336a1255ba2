/*
 * Keeps the wishes made at artifacts and finds those that are finished, running or affordable. A
 * log entry leads through BaseData() to its base row, whose `aid` names the artifact. Whether a
 * wish is finished is decided by the server's time at each call.
 */
#include "data/equipment/artifactport.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/equipment/artifactrecords.h"
#include "game/singleton.h"

void Port_Artifact::LoadUserArtifactWish(const json::value& value)
{
    Refresh(userWish, value);
    onValueChanged(); // the free wishes are renewed on a new day
}

void Port_Artifact::LoadUserArtifactWishLog(const json::value& value)
{
    listUserArtifactWishLog.Load(value);
    // Where() gathers the collected wishes first, so Remove() doesn't change the list while it is
    // being searched.
    for (const auto& collected : Where(listUserArtifactWishLog, [](const User_artifact_wish_log& log) { return log.isGet == 1; }))
        listUserArtifactWishLog.Remove(collected->aid);
}

std::vector<Ptr<User_artifact_wish_log>> Port_Artifact::GetUserArtifactWishByAid(int32_t aid) const
{
    // An entry without a base row can't be matched to an artifact, so it is returned only for -1.
    return Where(listUserArtifactWishLog,
        [&](const User_artifact_wish_log& log) { return aid == -1 || (log.BaseData() && log.BaseData()->aid == aid); });
}

Ptr<User_artifact_wish_log> Port_Artifact::GetUserArtifactWishOnWished(int32_t aid) const
{
    const int32_t now = Singleton::Instance()->curServerTime();
    // A wish that ends exactly now is finished, and GetUserArtifactWishOnWishing() leaves it out.
    // An `endTime` of 0 is neither.
    return First(GetUserArtifactWishByAid(aid),
        [&](const User_artifact_wish_log& log) { return log.isGet == 0 && log.endTime >= 1 && log.endTime <= now; });
}

Ptr<User_artifact_wish_log> Port_Artifact::GetUserArtifactWishOnWishing(int32_t aid) const
{
    const int32_t now = Singleton::Instance()->curServerTime();
    return First(GetUserArtifactWishByAid(aid),
        [&](const User_artifact_wish_log& log) { return log.isGet == 0 && log.endTime >= 1 && now < log.endTime; });
}

int32_t Port_Artifact::FreeWishes(const Base_artifact_wish& wish) const
{
    // For example, `aid` 2 with `sort` 1 gives place 4.
    const int32_t place = (wish.aid - 1) * 3 + wish.sort; // each artifact has three places for wishes
    const std::string_view left = !userWish || place < 0 || wish.free < 1 ? "" : values::Entry(userWish->free, static_cast<size_t>(place));
    return left.empty() ? 0 : std::max(0, values::ParseInt(left));
}

bool Port_Artifact::IsCanWish(const User_artifact& artifact)
{
    // Until `userWish` is loaded, paid wishes are ruled out as well.
    return userWish && AnyOf(ListBaseArtifactWish.All(), [&](const Base_artifact_wish& wish) {
        return wish.aid == artifact.aid && artifact.lv >= wish.open && (FreeWishes(wish) > 0 || IsUpgradeItemEnough(wish.cost));
    });
}

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/equipment/artifactport.h"
#include "data/equipment/artifactrecords.h"

// The conditions under which the red dots of artifacts are shown.

using namespace RedMessage;

namespace {

bool AnyArtifact(bool (*isNews)(const User_artifact& artifact))
{
    return std::ranges::any_of(DataPort::artifact->queue, [&](const auto& artifact) { return isNews(*artifact); });
}

/// Returns whether the player should give souls to an artifact: his stock is at least half full, or there are saved souls besides it.
bool CanGiveSouls()
{
    Port_Artifact& port = *DataPort::artifact;
    for (int32_t id = 1; id <= 4; ++id)
        if (port.IsChectSoulLvMax(id) && port.IsSoulActived(id))
            return port.IsCheckSoulMax(/*percent=*/50) || port.IsCheckSoulSave();
    return false;
}

/// Returns whether a wish has been fulfilled, or whether the player can make one because none is in progress.
bool IsWishNews()
{
    constexpr int32_t any = -1;
    const Port_Artifact& port = *DataPort::artifact;
    if (port.GetUserArtifactWishOnWished(any))
        return true;
    return !port.GetUserArtifactWishOnWishing(any) && port.userWish
        && AnyArtifact([](const User_artifact& artifact) { return DataPort::artifact->IsCanWish(artifact); });
}

const bool keys = CheckKey("artifact", {}, [] { return IsRedBelow("artifact/"); })
    && CheckKey(
        "artifact/active", {}, [] { return DataPort::artifact->IsCheckArtifactActivity() || DataPort::artifact->IsArtifactDiskRed(); })
    && CheckKey("artifact/upgrade", {}, [] { return DataPort::artifact->IsArtifactDiskRed(); })
    && CheckKey("artifact/input", {}, CanGiveSouls)
    && CheckKey("artifact/input/max", {}, [] { return DataPort::artifact->IsCheckSoulMax(/*percent=*/50); })
    && CheckKey("artifact/input/buy", {}, [] { return DataPort::artifact->IsCheckSoulSave(); })
    && CheckKey("artifact/wish", {}, IsWishNews);

}

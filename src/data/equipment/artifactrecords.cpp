/*
 * Maps the server's artifact and wish records to fields, and leads from them to their base rows.
 */
#include "data/equipment/artifactrecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/equipment/artifactrows.h"

RECORD(User_artifact)
{
    KEYS(Int, id, uid);
    KEYS(ParsedInt, aid, lv);
    KEYS(List, spec);
    KEYS(ParsedInt, soul, slv, luck);
}

RECORD(User_artifact_wish)
{
    KEYS(Int, id, uid, lv);
    KEYS(TextForm, free);
    KEYS(Int, time);
}

RECORD(User_artifact_wish_log) { KEYS(Int, id, uid, aid, endTime, isGet); }

Ptr<Base_artifact> User_artifact::BaseArtifact() const { return Rows<Base_artifact>().Find(aid); }

// At the first grade a "2" in `spec` marks an active slot, not a star, hence the 0. At grade 2,
// the entries 2, 2, 1 give 2.
int32_t User_artifact::sort() const
{
    const auto isActivated = [](const std::string& point) { return values::ParseInt(point) == 2; };
    return lv < 2 ? 0 : static_cast<int32_t>(std::ranges::count_if(spec, isActivated));
}

Ptr<User_artifact> User_artifact::Copy() const { return New<User_artifact>(*this); }

Ptr<Base_artifact_wish> User_artifact_wish_log::BaseData() const { return Rows<Base_artifact_wish>().Find(aid); }

/*
 * Binds the artifact tables to their row types, and turns two packed text columns of
 * `base_artifact` into lists that callers get by reference.
 */
#include "data/equipment/artifactrows.h"

#include "data/base/table.h"
#include "platform/values/lists.h"

TABLE("base_artifact", Base_artifact, id, name, spec, award, open, param, line, status, content, info)

const std::array<int32_t, 4>& Base_artifact::ListAward() const
{
    // The two pairs are flattened in the order in which GetArtifactProperty() unpacks them: 4, 10
    // and 8, 25 become {4, 10, 8, 25}. at() throws if a pair or a number is missing, so `award`
    // must contain both.
    return award_([this] {
        const std::vector<std::string> pairs = values::Split(award, '|');
        const std::vector<int32_t> first = values::Numbers(pairs.at(0)), second = values::Numbers(pairs.at(1));
        return std::array { first.at(0), first.at(1), second.at(0), second.at(1) };
    });
}

const std::vector<std::string>& Base_artifact::listContent() const
{
    return content_([this] { return values::Split(content, '|'); });
}

TABLE("base_artifact_soul", Base_artifact_soul, id, aid, lv, soul, property_role, property_pet, sp, cost)

TABLE("base_artifact_spec", Base_artifact_spec, id, type, open, param, spec_role, spec_pet, tipType)

TABLE("base_artifact_star_upgrade", Base_artifact_star_upgrade, id, aid, sort, lv, cost, property_role, property_hero, icon, per, luck)

TABLE("base_artifact_upgrade", Base_artifact_upgrade, id, aid, lv, icon, cost, property_role, property_hero)

TABLE("base_artifact_wish", Base_artifact_wish, id, aid, time, mustOP, rateOP, cost, open, free, sort)

TABLE("base_artifact_wish_upgrade", Base_artifact_wish_upgrade, lv, time, up)

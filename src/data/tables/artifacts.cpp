/*
 * Pairs each artifact row class with its table and lists the members that are columns.
 */
#include "data/tables/artifacts.h"

#include "data/tables/table.h"

// The private award_ and content_ are left out because they are no columns: ListAward and
// listContent keep what they derive from the award and content texts there.
TABLE("base_artifact", Base_artifact, id, name, spec, award, open, param, line, status, content, info)

TABLE("base_artifact_soul", Base_artifact_soul, id, aid, lv, soul, property_role, property_pet, sp, cost)

TABLE("base_artifact_spec", Base_artifact_spec, id, type, open, param, spec_role, spec_pet, tipType)

TABLE("base_artifact_star_upgrade", Base_artifact_star_upgrade, id, aid, sort, lv, cost, property_role, property_hero, icon,
    per, luck)

TABLE("base_artifact_upgrade", Base_artifact_upgrade, id, aid, lv, icon, cost, property_role, property_hero)

TABLE("base_artifact_wish", Base_artifact_wish, id, aid, time, mustOP, rateOP, cost, open, free, sort)

TABLE("base_artifact_wish_upgrade", Base_artifact_wish_upgrade, lv, time, up)

/*
 * Describes the rows of plans and their shops, eggs and exchanges. The structs under DESCRIBE get
 * a member list alone; those under TABLE also get the table they are read from.
 */
#include "data/tables/plans.h"

#include "data/tables/table.h"

// Changing this to TABLE would also make the type known to tables::NameOf.
DESCRIBE(Base_plan, id, name, property, prize, o, type, time_s, time_e, notime, info, status, pic, btn, red)

DESCRIBE(Base_planShop, id, content, type, step, cur, max, awards, originalPrice, curPrice, vip)

DESCRIBE(Base_planSnatch, id, award, price, max, vip)

DESCRIBE(Base_plan_betting, num, cost)

DESCRIBE(Base_plan_egg, id, days, quality, type, award1, award2, cost1, cost2, pid)

TABLE("base_plan_egg_item", Base_plan_egg_item, id, name, type, quality, info, price, source, urlPic)

TABLE("base_plan_treasure", Base_plan_treasure, num, cost, obtain)

TABLE("base_point_exchange", Base_point_exchange, id, type, num, exchange)

/*
 * Names the members of the activity rows that take part in reading and building the tables. TABLE
 * pairs a class with its database table, while DESCRIBE gives members without a table name. The
 * structs stay in the header, so a new column needs a member there and its name here.
 */
#include "data/tables/activities.h"

#include "data/tables/table.h"

// The pairing is spelled out because names can differ: Base_activitySnatch belongs to
// base_activity_snatch. `group` is also a reserved word in SQL, which matters when a condition for
// SelectDB names it.
TABLE("base_activity", Base_activity, id, sort, group, name, entrance, time_show, time_s, time_e, time_close,
    is_activity_sum, sum_start, openType, days, property)

DESCRIBE(Base_actionGet, property)

DESCRIBE(Base_activity_Shop, id, content, type, step, cur, max, awards, originalPrice, curPrice, vip)

DESCRIBE(Base_activityShop, id, content, type, step, cur, max, awards, originalPrice, curPrice, vip)

TABLE("base_activity_snatch", Base_activitySnatch, id, award, price, max, vip)

TABLE("base_activity_sum", Base_activitySum, id, aid, sum, awards)

TABLE("base_activity_treasure", Base_activityTreasure, num, cost, obtain)

DESCRIBE(Base_ExchangeActivity, pid, left, right, times, index)

DESCRIBE(Base_ExchangeData, id, left, right, num)

DESCRIBE(Base_seven, id, days, paging, property, name, type, info, pid, istoday)

DESCRIBE(Base_seven_type, id, name, example)

TABLE("base_sign", Base_sign, id, name, day, month, type, prize, property)

TABLE("base_sign_price", Base_sign_price, id, num, spar)

TABLE("base_puzzle", Base_puzzle, id, type, open, param, allnum, award, sort)

TABLE("base_wish", Base_wish, id, name, time, need, goldmin, goldmax, sparmin, sparmax, award, ratio, speedup)

TABLE("base_buyback", Base_buyback, id, type, content, award, cost)

/*
 * Pairs the equipment rows, from the items to their upgrade steps and suits, with their tables.
 * Base_equipChip is only described, without a table name.
 */
#include "data/tables/equipment.h"

#include "data/tables/table.h"

// Not every row here has an id: base_equip_evo, base_equip_exp and base_equip_pgrow list none, so
// their rows are found by columns such as type, lv or ptype.
TABLE("base_equip", Base_equip, id, name, quality, star, strength, maxlv, evo_id, career, showType, type, property,
    propertyUp, info, urlPic, isBox, compose, grade, exp, evoType, skillid, urlswf, cost, isshow, same_eid, need, sell,
    price)

DESCRIBE(Base_equipChip, id, eid)

TABLE("base_equip_evo", Base_equip_evo, type, lv, maxlv, cost)

TABLE("base_equip_exp", Base_equip_exp, lv, star, strength, exp, exp2, gold, addexp)

TABLE("base_equip_lv", Base_equip_lv, id, quality, coin, stone, coe, levelDown, levelMax, slot, grow)

TABLE("base_equip_master", Base_equip_master, id, type, career, quality, property, level, minLevel, maxLevel, prevId, phase)

TABLE("base_equip_pgrow", Base_equip_pgrow, ptype, ratio, minnum, maxnum, grow)

TABLE("base_equip_refine", Base_equip_refine, id, quality, rank, exp, exp2, coe, prob, coin)

TABLE("base_equip_suit", Base_equip_suit, id, name, eids, property, needMoney, moneyType, isShowSpar)

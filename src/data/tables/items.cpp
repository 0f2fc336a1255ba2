/*
 * Binds the row structs for items, gems, runes, composition and relics to their tables, so that a
 * reader who knows just the struct can find the table.
 */
#include "data/tables/items.h"

#include "data/tables/table.h"

// The struct's name can't be derived from the table's: base_rune_grade fills Base_runeUpgrade.
// Base_gem_change and Base_gem_compose have no id and start with lv and type.
TABLE("base_item", Base_item, id, career, name, type, quality, property, maxInBag, info, source, price, urlPic, reviveCost,
    use)

TABLE("base_gem", Base_gem, id, name, quality, property, type, prevStoneID, nextStoneID, lv, info, urlPic, price)

TABLE("base_gem_change", Base_gem_change, lv, award, cost)

TABLE("base_gem_compose", Base_gem_compose, type, gpoint, glv, composable)

TABLE("base_gem_punching", Base_gem_punching, id, pos, quality, rate, cost)

TABLE("base_rune", Base_rune, id, name, quality, lv, type, property, info, urlPic, isBox, compose, reviveCost, awardExp,
    price)

TABLE("base_rune_grade", Base_runeUpgrade, id, name, quality, grow, heroType, gradeRune, runeNum)

TABLE("base_composite", Base_composite, id, type, need_q, generate_q, need_gold, need_item, materialNum, rate, randprize)

TABLE("base_relics", Base_relics, id, name, relicsId, property, copy, info, urlPic)

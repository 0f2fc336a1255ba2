/*
 * Describes shop, treasure box and charge rows. Base_shop, Base_point_shop and Base_charge are
 * described without a table, and the box and charge extras are read from named tables.
 */
#include "data/tables/shop.h"

#include "data/tables/table.h"

// The member names are the names looked for in the data, so firtPrize in Base_charge must keep its
// spelling.
DESCRIBE(Base_shop, id, type, award, price, payType, hot, isShow, buylv)

DESCRIBE(Base_point_shop, id, award, payType, price, hot, isShow)

TABLE("base_box_pokedex", Base_box_pokedex, id, award, name, ratio, pitNum, lastNum, rebate)

TABLE("base_box_score_shop", Base_box_score_shop, id, name, award, quality, info)

TABLE("base_box_treasure", Base_box_treasure, type, name, cost, cost_item, quality, preview_ratio, preview_hero)

DESCRIBE(Base_charge, id, picid, zoneid, channelid, fpid, type, name, price, spar, award, prize, firtPrize, info, isShow,
    vip, status, showPos, currency, symbol, property, sort)

TABLE("base_charge_ads", Base_charge_ads, id, name, pic, jump, time)

TABLE("base_charge_card_award", Base_charge_card_award, id, type, months, awards)

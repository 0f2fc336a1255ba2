/*
 * Lists the columns of the dress, discount and suit rows and pairs them with their tables;
 * Base_dress_chip is described without one.
 */
#include "data/tables/dresses.h"

#include "data/tables/table.h"

// Base_dress_new is no copy of this row: it has resolve_prices where this one has resolve_pieces,
// and lacks suitId, part and career.
TABLE("base_dress", Base_dress, id, suitId, name, quality, part, career, sex, property, collectProperty, shopId, achvId,
    activityId, info, info2, urlpic, urlswf, vip, isopen, isPokedex, head, gain_buy, gain_exchange, gain_merge, expirydays,
    resolve_pieces, info3, skillid, skill_info)

DESCRIBE(Base_dress_chip, id, name, urlPic, quality, info)

TABLE("base_dress_discount", Base_dress_discount, id, showpic, discount, showaward, award, price, info, openlv, passTime)

TABLE("base_dress_new", Base_dress_new, id, name, quality, sex, property, gain_buy, gain_exchange, gain_merge, expirydays,
    resolve_prices, info, info2, info3, urlpic, urlswf, vip, isopen)

TABLE("base_dress_suit", Base_dress_suit, id, name, career, upRate)

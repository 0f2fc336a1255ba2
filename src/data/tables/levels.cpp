/*
 * Describes the rows for experience, VIP levels, feature opening, game settings and properties.
 * Most are tied to a table by name, while Base_openFuncServer and Base_count just have their
 * members listed, with no table to read them from by type.
 */
#include "data/tables/levels.h"

#include "data/tables/table.h"

// Rows<Base_exp>() works because this line supplies a table name; tables::NameOf throws a
// logic_error for a row type that no table is known for. Keep the struct's exact spelling when
// adding a line, since base_corner is lower case here as a type too.
TABLE("base_exp", Base_exp, id, lv, exp, exp2, pexp, pexp2, addAction, maxAction, addExp, cost)

TABLE("base_vip", Base_vip, id, lv, needspar, goldenTotal, buyPhyT, addRingT, resetEliteT, generalstore_times, shopTimes,
    guildTimes, raidsMaxNum, friendLimit, signNum, flowerNum, flowerNum9, skillTimes, wh_restTimes, tower_hpnum,
    tower_revivalnum, melting_num, ladder_num, team_num, wanted_num, compete_num, headoff, highLv, conNum, touch,
    buyHeadOff, pigClean, chestTime, skillMaxTime, crapsNum, manitoNum, raidsMonster, soulSP, soulMax, thumbs, goldBoxOpen,
    openlimit, dramaMisNum)

TABLE("base_vip_power", Base_vip_power, id, lv, info, award, award2, gift, origprice, price)

TABLE("base_cost_get", Base_cost_get, id, type, num, cost, get, getpercent)

TABLE("base_openfunc", Base_openFunc, id, typeID, name, name2, openType, mid, lv, vipLv, tip, tipNext, weakTip, beforState,
    enterType, tipico, lockico, tweenTo, viewName, ico, info)

DESCRIBE(Base_openFuncServer, typeID, isShow)

TABLE("base_game_data", Base_game_data, id, name, keyValue, data, dataFormat, info)

TABLE("base_property_info", Base_property_info, id, key, shortName, longName, isPercent)

DESCRIBE(Base_count, count)

TABLE("base_corner", base_corner, id, name, prizes, ratio, max)

TABLE("base_farm", Base_farm, id, openLv, money)

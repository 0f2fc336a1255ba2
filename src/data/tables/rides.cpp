/*
 * Binds the ride rows to their tables and lists the members of Base_RideChip, which is given no
 * table name.
 */
#include "data/tables/rides.h"

#include "data/tables/table.h"

// Base_ride_exp has no id; its list starts with grow and lv.
TABLE("base_ride", Base_ride, id, name, groupId, grade, quality, rare, typeinfo, lvMax, exId, nextId, skillId, property,
    collectProperty, propertyUp, propertyGradeUp, shopId, achvId, activityId, info, urlPic, urlSwf, coin, stone, showMan,
    sound, vip, getway, synnum, cam_pos, signId, firstRecharge, tower, food, isPokedex, cost, upcost, isHatch, move, jump,
    nobuyinfo, beast, isShow)

TABLE("base_ride_beast", Base_ride_beast, id, name, quality, info, property, propertyUp, urlPic, urlSwf)

TABLE("base_ride_exp", Base_ride_exp, grow, lv, rolelv, isupgrade, grade, star, exp, cost)

DESCRIBE(Base_RideChip, id, rid)

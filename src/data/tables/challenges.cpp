/*
 * Ties the rows of timed exercises, digs, chests, towers and boss fights to their tables, column
 * by column. tables::Build takes its columns from these lists and throws on a table or column it
 * doesn't know, so a list and its .tsv file have to change together. Base_worldboss is described
 * without a table name.
 */
#include "data/tables/challenges.h"

#include "data/tables/table.h"

// Each name after the class is both a struct member and a column. The compiler notices a member
// renamed in only one place, but conditions and orders for SelectDB are plain text and fail only
// when they run. Base_rewardorder further down lists no id, so its rows are told apart by type.
TABLE("base_exercise", Base_exercise, id, name, sort, week, starttime, endtime, info, info2, show, url, jump, sign_red)

TABLE("base_experience_dig", Base_experience_dig, id, name, need, open_lv, gem_num, monster_num, boss_num, gem_award,
    monster_award, boss_award, shovel, dig_cost, monster_cost, boss_cost, info, outAward)

TABLE("base_chest", Base_chest, id, name, appear, small, middle, monster, integral, saward, maward, monsterAward, fight)

TABLE("base_chest_per", Base_chest_per, id, time)

TABLE("base_flourish", Base_flourish, id, name, conditionInfo, battleData, enemyData, passTime, needAction, awards,
    settlement, eid)

TABLE("base_flourish_fight", Base_flourish_fight, id, lv, fight, battleLv, battleDataSetting, up)

TABLE("base_flourish_mask", Base_flourish_mask, id, name, type, weight, property, cost)

TABLE("base_rewardorder", Base_rewardorder, type, val, info)

TABLE("base_rewardorder_enemy", Base_rewardorder_enemy, id, type, eid, quality, num, award, awardRange, rate, enemyData)

TABLE("base_rewardorder_fight", Base_rewardorder_fight, id, lv, quality, fight, name, conditionInfo, fightFloat, battleLv,
    battleDataSetting, battleData, passTime)

TABLE("base_tower", Base_tower, id, name, price, pro)

TABLE("base_tower_ranking", Base_towerRanking, id, minRank, maxRank, box, award, show, boxPic)

TABLE("base_teamboss", Base_teamboss, id, bossid, type, name, openlv, fightAdvice, awardShow, award1, award2, award3,
    award4, extra_award2, extra_award3, extra_award4, mvp_award, info, urlPic, scene, buffs, passTime, dropMode, holdDown,
    num, battleData, battleLv, enemyData, battleDataSetting, killTip, rankType, rankTip)

TABLE("base_teamboss_robot", Base_teamboss_robot, id, name, openlv, award, num, info, scene, urlindex)

DESCRIBE(Base_worldboss, id, type, name, conditionInfo, award, award2, awardShow, passTime, times, invite, battleData,
    buffs, info, pet)

TABLE("base_worldboss_award", Base_worldboss_award, id, start, end, award, type)

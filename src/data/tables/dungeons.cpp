/*
 * Connects the stage rows, their star boxes and the special stage modes with their tables. Once a
 * class is listed here, DBHandle can fill its rows from a query, and tables::Build knows which
 * columns the table has. Text columns appear once under their plain names; variants for other
 * languages, such as name_lang_hans, are not listed. Base_copyactivity_num has no table name here.
 */
#include "data/tables/dungeons.h"

#include "data/tables/table.h"

// part and type are what callers filter stages by: SelectDB<Base_copy>("base_copy", "part=? and
// type=?", "id", { part, type }) gives the stages of one part and type in the order of their ids.
// Base_copyActivity shares many of these columns but has no goldextra, battleData or passTime, and
// adds param, so code for one row doesn't simply carry over to the other.
TABLE("base_copy", Base_copy, id, name, chapterName, conditionInfo, type, part, pass, nextPass, isBoss, cityID, openLv,
    fightAdvice, fightID, starMission, needAction, expTeam, expHero, gold, goldextra, num, awardShow, scene, battleData,
    battleLv, enemyData, frontData, battleDataSetting, warnTip, newEnemysTip, BGM, passTime, dropMode, info, eid, ename,
    fightEndTips, btnStatus, frenzy, story)

TABLE("base_copy_mission", Base_copy_mission, id, info)

TABLE("base_copyActivity", Base_copyActivity, id, name, chapterName, conditionInfo, type, part, pass, nextPass, isBoss,
    cityID, openLv, fightAdvice, fightID, starMission, needAction, expTeam, expHero, gold, num, awardShow, scene, info,
    param, story)

TABLE("base_copy_failurehints", Base_copy_failurehints, id, conn)

TABLE("base_area_starBox", Base_area_starBox, id, chapter, copyType, star, prizes)

TABLE("base_copyActivityDig", Base_copyActivity_dig, id, name, conditionInfo, openLv, fightAdvice, fightID, fightBossID,
    needAction, expTeam, expHero, gold, awardShow, award, award_Boss, award_Gem, award_Box, scene, info, param, costDig,
    costRefresh, costChange)

TABLE("base_copyActivity_tower", Base_copyActivityTower, id, name, conditionInfo, part, layer, isBoss, bossName,
    fightAdvice, first_award, awardShow, box, award, intervalAward, battleData, passTime, battleLv, enemyData,
    battleDataSetting, fightID, openRide, openLv, sweep, halfway, settlement, scene)

TABLE("base_copyactivity_campaign", Base_copyactivity_campaign, id, name, conditionInfo, chapter, pass, type, nextPass,
    isBoss, openLv, fightAdvice, fightID, starMission, passTime, need, action, num, awardShow, settlement, halfway, goldNum,
    goldDrop, scene, battleData, battleLv, battleDataSetting, warnTip, newEnemysTip, BGM, dropMode, info, eid, story)

TABLE("base_copyactivity_famous", Base_copyactivity_famous, id, pid, type, cost, num, awardshow, settlement, isshow,
    battleData)

DESCRIBE(Base_copyactivity_num, id, type, num, buynum, cost, info)

TABLE("base_copyactivity_outcast", Base_copyactivity_outcast, id, name, chapterName, conditionInfo, chapter, stage, pid,
    pass, nextPass, isBoss, cityID, openLv, fightAdvice, fightID, starMission, needAction, expTeam, expHero, gold,
    goldextra, num, awardShow, btnStatus, scene, battleData, battleLv, battleDataSetting, warnTip, newEnemysTip, BGM,
    passTime, dropMode, eid, infostage, info, fightEndTips)

TABLE("base_copyactivity_outcast_box", Base_copyactivity_outcast_box, id, chapter, stage, star, prize)

/*
 * Lists the stored columns of the battle rows: fights, enemies, drops, formulas and revivals. What
 * their methods derive from these columns is not listed.
 */
#include "data/tables/fights.h"

#include "data/tables/table.h"

// The whole fight of a stage sits in the single text column data. jData() hands it out as
// FightsData and keeps that in fights_, which is no column and so is missing from the list.
TABLE("base_fight", Base_fight, id, data)

TABLE("base_enemy", Base_enemy, id, name, carrer, quality, enemyType, heroType, nation, hpNum, hp, pAtk, mAtk, pDef, mDef,
    pArP, mArP, crit, tenacity, hpAdvanceRate, pAtkUp, mAtkUp, pDefUp, mDefUp, pArPUp, mArPUp, critUp, tenacityUp,
    hitRecover, hitRecoverTime, mov, WalkForwardSpeed, RunForwardSpeed, RunToDashTime, DashForwardSpeed, RotateSpeed,
    urlSwf, urlPic, info, ai, summon, attacks, skill, energy, viewDis, focusDis, status, drawnRatio, urlAnima)

TABLE("base_ai", Base_ai, id, name, data, content, effect)

TABLE("base_drop_buff", Base_drop_buff, id, prefab, buffId, particle)

TABLE("base_drop_item", Base_drop_item, id, mode, eid, enemyType, dropName, dropBuffId, probability, amount, recycle, info)

TABLE("base_drop_mode", Base_drop_mode, id, mode, probability, amount, info)

TABLE("base_formula", Base_formula, id, state, data, returnType, link, info)

TABLE("base_relive", Base_relive, id, num, cost, hp, freeHp)

TABLE("base_newEnemysTip", Base_newEnemysTip, id, eid, name, info, skillInfo)

/*
 * Binds the rows of skills, buffs, damage, upgrades and tactics to their tables. The structs refer
 * to one another by plain numbers or texts, such as buffIds and damageIds in Base_skill, and
 * nothing here checks that the rows referred to exist.
 */
#include "data/tables/skills.h"

#include "data/tables/table.h"

// Five of these rows have no id: Base_skill_ani starts with aid, Base_skill_awakeopen with pid,
// Base_skill_lv with lv, Base_skill_tactics_open with index, and Base_skill_lvup with lead,
// followed by career, heroType, quality, type and lv.
TABLE("base_skill", Base_skill, id, buffIds, damageIds, name, name2, state, state_info, type, atk_type, data_type, data,
    data_up, cd, cost_sp, fight, urlPic, info, sort, info2, parent_id, upneedgold, upneeditem, maxlv, upgetlv)

TABLE("base_skill_ani", Base_skill_ani, aid, career, skillID, urlPic)

TABLE("base_skill_aoyiopen", Base_skill_aoyiopen, id, pid, type, property, info, video)

TABLE("base_skill_awakeopen", Base_skill_awakeopen, pid, needLv, price, openSkill)

TABLE("base_skill_buff", Base_skill_buff, id, name, type, trigger, ratio, ratio_up, data_type, data, data_up, duration,
    duration_up, freq, freq_up, cd, cd_up, eff1, eff2, eff3, eff4, eff5, info)

TABLE("base_skill_bufftype", Base_skill_bufftype, id, name, type, state, type_describe, urlPic, info)

TABLE("base_skill_damage", Base_skill_damage, id, buffIds, data_type, data, hitRecover_Hit, Percentage)

TABLE("base_skill_fight", Base_skill_fight, id, hurts)

TABLE("base_skill_lv", Base_skill_lv, lv, sort, pet_lv)

TABLE("base_skill_lvup", Base_skill_lvup, lead, career, heroType, quality, type, lv, skillCost, resource, ratio, reviveOp)

TABLE("base_skill_open", Base_skill_open, id, type, num, sort, lv, role, position, grow, upgrade)

TABLE("base_skill_point", Base_skill_point, id, name, urlPic)

TABLE("base_skill_tactics", Base_skill_tactics, id, name, skills, info, property, urlPic, openlv, skillNum, CD)

TABLE("base_skill_tactics_open", Base_skill_tactics_open, index, pos, openlv)

TABLE("base_wskill_lvup", Base_wskill_lvup, id, lv, skillCost, resource)

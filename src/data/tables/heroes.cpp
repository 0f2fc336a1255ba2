/*
 * Binds each hero row struct to the database table that fills it and names the members to read.
 * Readers go from type to table: Rows<Base_fuse>() asks tables::NameOf for the table whose rows
 * are Base_fuse and gets the name written here. Queries and caching happen elsewhere, so these
 * lines hold no state and don't depend on their order.
 */
#include "data/tables/heroes.h"

#include "data/tables/table.h"

// Members are paired with columns by name, not by position, so a new column needs both a member in
// the struct and its name in this list. The quoted table name is what counts in a lookup, and it
// may differ from the struct's name, as base_cardshow and Base_cardShow do in case. Not all rows
// have an id: Base_fuse starts with quality, Base_formation_open with position and
// Base_power_award with lv. In Base_pet_skill the id is a text, unlike the numeric ids of the
// other hero rows.
TABLE("base_pet", Base_pet, id, name, lead, career, heroType, nation, sex, quality, grow, hp, energy, pAtk, mAtk, pDef,
    mDef, pArP, mArP, crit, tenacity, hpAdvanceRate, pAtkUp, mAtkUp, pDefUp, mDefUp, pArPUp, mArPUp, critUp, tenacityUp,
    hitRecover, mov, WalkForwardSpeed, RunForwardSpeed, RunToDashTime, DashForwardSpeed, RotateSpeed, ai, summon, need,
    info, urlSwf, urlPic, drawnRatio, source, sourceJump, sortId, isShow, fettersid, restraintid, issuit, callpet,
    info_trait, info_career, info_weapon, fuse, name_lang_hant, name_lang_en, name_lang_jp, name_lang_kr, name_lang_hans,
    info_lang_hant, info_lang_en, info_lang_jp, info_lang_kr, info_lang_hans, source_lang_hant, source_lang_en,
    source_lang_jp, source_lang_kr, source_lang_hans, runeChane, skillProperty, skillAoyiProperty, skillAwakeProperty,
    upgrade, viewDis, focusDis, status, card, type, sourceNum, radar, price, burstneed, burstrequire, bursttime, aoyi,
    resource, twosuit, foursuit, sixsuit, twosuit_info, foursuit_info, sixsuit_info, sharetype, tacticsSkill, aoyifrom)

TABLE("base_pet_basis", Base_pet_basis, id, quality, decomposition, max_lv)

TABLE("base_pet_expend", Base_pet_expend, id, card, crystalProperty, material, type, num, needLv, needLvD, needStar,
    limitLv)

TABLE("base_pet_refine", Base_pet_refine, id, refine_lv, success_rate, add_success_rate, sid_num, fixed_stone, lucky_stone,
    gold_num, soul_num, add_decomposition)

TABLE("base_pet_skill", Base_pet_skill, id, name, info)

TABLE("base_pet_star_item", Base_pet_star_item, id, name, pos, quality, pid, property, propertyUp, info)

TABLE("base_grow", Base_grow, id, grow, pet_lv, star, star_type, phase, lvLimit, material, growUp, advanceRate, rank,
    addExp)

TABLE("base_fuse", Base_fuse, quality, two, three, sixran, four, sixapo)

TABLE("base_herotype", Base_herotype, id, type, upType, upValue, downType, downValue, info)

TABLE("base_formation_open", Base_formation_open, position, openlv)

TABLE("base_proficiency", Base_proficiency, id, lv, name, url_pic)

TABLE("base_power_award", Base_power_award, lv, fight, award)

TABLE("base_fetters", Base_fetters, id, name, prop, prop_up, lv_up, hero, info, title, type1, type2, role)

TABLE("base_fetters_restraint", Base_fetters_restraint, id, name, type, type2, prop, pid, info)

TABLE("base_career", Base_career, id, name, sort, weapon, info, star, isShow, gift)

TABLE("base_cardshow", Base_cardShow, id, pid)

TABLE("base_reiki", Base_reiki, id, lv, exp, prop, cost, addExp, unlock)

TABLE("base_revive", Base_revive, id, param, instr)

#pragma once

#include "data/tables/row.h"

/// One hero card.
struct Base_pet {
    int32_t id = 0;
    std::string name;
    int32_t lead = 0, career = 0, heroType = 0, nation = 0, sex = 0, quality = 0, grow = 0;
    float hp = 0, energy = 0, pAtk = 0, mAtk = 0, pDef = 0, mDef = 0, pArP = 0, mArP = 0, crit = 0, tenacity = 0;
    float hpAdvanceRate = 0, pAtkUp = 0, mAtkUp = 0, pDefUp = 0, mDefUp = 0, pArPUp = 0, mArPUp = 0, critUp = 0;
    float tenacityUp = 0, hitRecover = 0, mov = 0, WalkForwardSpeed = 0, RunForwardSpeed = 0, RunToDashTime = 0;
    float DashForwardSpeed = 0, RotateSpeed = 0;
    int32_t ai = 0;
    std::string summon;
    int32_t need = 0;
    std::string info, urlSwf, urlPic;
    float drawnRatio = 0;
    std::string source, sourceJump;
    int32_t sortId = 0, isShow = 0;
    std::string fettersid, restraintid;
    int32_t issuit = 0, callpet = 0;
    std::string info_trait;
    int32_t info_career = 0;
    std::string info_weapon;
    int32_t fuse = 0;
    std::string name_lang_hant, name_lang_en, name_lang_jp, name_lang_kr, name_lang_hans, info_lang_hant;
    std::string info_lang_en, info_lang_jp, info_lang_kr, info_lang_hans, source_lang_hant, source_lang_en;
    std::string source_lang_jp, source_lang_kr, source_lang_hans, runeChane, skillProperty, skillAoyiProperty;
    std::string skillAwakeProperty;
    int32_t upgrade = 0;
    float viewDis = 0, focusDis = 0;
    int32_t status = 0, card = 0, type = 0, sourceNum = 0;
    std::string radar, price, burstneed, burstrequire;
    int32_t bursttime = 0, aoyi = 0;
    std::string resource, twosuit, foursuit, sixsuit, twosuit_info, foursuit_info, sixsuit_info;
    int32_t sharetype = 0;
    std::string tacticsSkill, aoyifrom;
};

/// What a hero star item of one quality is worth, and how far it can be refined.
struct Base_pet_basis {
    int32_t id = 0, quality = 0, decomposition = 0, max_lv = 0;
};

/// What a hero's card costs in materials, and what it asks for.
struct Base_pet_expend {
    int32_t id = 0, card = 0, crystalProperty = 0;
    std::string material;
    int32_t type = 0, num = 0, needLv = 0, needLvD = 0, needStar = 0, limitLv = 0;
};

/// One refinement level of hero star equipment.
struct Base_pet_refine {
    int32_t id = 0, refine_lv = 0, success_rate = 0, add_success_rate = 0, sid_num = 0, fixed_stone = 0;
    double lucky_stone = 0;
    int32_t gold_num = 0, soul_num = 0, add_decomposition = 0;
};

/// The name and description of one skill of a hero, shown by the hero's skill list.
struct Base_pet_skill {
    std::string id, name, info;
};

/// One hero star item, an equipment piece bound to a hero and a slot.
struct Base_pet_star_item {
    int32_t id = 0;
    std::string name;
    int32_t pos = 0, quality = 0, pid = 0;
    std::string property, propertyUp, info;
};

/// One growth step of a hero.
struct Base_grow {
    int32_t id = 0, grow = 0, pet_lv = 0, star = 0, star_type = 0, phase = 0, lvLimit = 0;
    std::string material;
    float growUp = 0, advanceRate = 0;
    std::string rank, addExp;
};

/// The price of one fusion in the hero fusion furnace for heroes of one quality.
struct Base_fuse {
    int32_t quality = 0, two = 0, three = 0, sixran = 0, four = 0, sixapo = 0;
};

/// The damage multipliers of one hero type against other hero types.
struct Base_herotype {
    int32_t id = 0, type = 0;
    std::string upType, upValue, downType, downValue, info;
};

/// The player level at which a formation position opens.
struct Base_formation_open {
    int32_t position = 0, openlv = 0;
};

/// One proficiency rank of a hero.
struct Base_proficiency {
    int32_t id = 0;
    std::string lv, name, url_pic;
};

/// One fight level of the player.
struct Base_power_award {
    int32_t lv = 0, fight = 0;
    std::string award;
};

/// One bond between heroes.
struct Base_fetters {
    int32_t id = 0;
    std::string name, prop, prop_up, lv_up, hero, info, title;
    int32_t type1 = 0, type2 = 0, role = 0;
};

/// One restraint bond.
struct Base_fetters_restraint {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, type2 = 0;
    std::string prop, pid, info;
};

/// One career of the main role.
struct Base_career {
    int32_t id = 0;
    std::string name;
    int32_t sort = 0;
    std::string weapon, info;
    int32_t star = 0, isShow = 0;
    std::string gift;
};

/// A card and the hero that it shows.
struct Base_cardShow {
    int32_t id = 0, pid = 0;
};

/// One level of the spirit spring.
struct Base_reiki {
    int32_t id = 0, lv = 0, exp = 0;
    std::string prop, cost;
    int32_t addExp = 0;
    std::string unlock;
};

/// One setting of the revive feature, a parameter text and a number.
struct Base_revive {
    int32_t id = 0;
    std::string param;
    int32_t instr = 0;
};

/*
 * Declares the row structs without defining them, so that a header can name a row in a pointer, a
 * reference or a signature without including the header that holds its columns. Code that reads a
 * member, creates a row or asks for its size needs the full definition from the header named above
 * the group. The names stand at global scope, and a definition has to do so too: the same name
 * inside a namespace would be another type.
 */
#pragma once

// The rows of the game's tables, by the header that holds them.

// data/tables/heroes.h
struct Base_pet; struct Base_pet_basis; struct Base_pet_expend; struct Base_pet_refine; struct Base_pet_skill;
// C++ allows a struct to be declared repeatedly, so this file and the header with the definition
// can be included together in either order.
struct Base_pet_star_item; struct Base_grow; struct Base_fuse; struct Base_herotype; struct Base_formation_open;
struct Base_proficiency; struct Base_power_award; struct Base_fetters; struct Base_fetters_restraint; struct Base_career;
struct Base_cardShow; struct Base_reiki; struct Base_revive;

// data/tables/skills.h
struct Base_skill; struct Base_skill_ani; struct Base_skill_aoyiopen; struct Base_skill_awakeopen; struct Base_skill_buff;
// Base_enemy in fights.h keeps and returns vectors of Ptr<Base_skill> and needs only the
// declaration for that. A caller that reads a field of such a skill needs the definition.
struct Base_skill_bufftype; struct Base_skill_damage; struct Base_skill_fight; struct Base_skill_lv; struct Base_skill_lvup;
struct Base_skill_open; struct Base_skill_point; struct Base_skill_tactics; struct Base_skill_tactics_open;
struct Base_wskill_lvup;

// data/tables/items.h
struct Base_item; struct Base_gem; struct Base_gem_change; struct Base_gem_compose; struct Base_gem_punching;
struct Base_rune; struct Base_runeUpgrade; struct Base_composite; struct Base_relics;

// data/tables/equipment.h
struct Base_equip; struct Base_equipChip; struct Base_equip_evo; struct Base_equip_exp; struct Base_equip_lv;
struct Base_equip_master; struct Base_equip_pgrow; struct Base_equip_refine; struct Base_equip_suit;

// data/tables/artifacts.h
struct Base_artifact; struct Base_artifact_soul; struct Base_artifact_spec; struct Base_artifact_star_upgrade;
struct Base_artifact_upgrade; struct Base_artifact_wish; struct Base_artifact_wish_upgrade;

// data/tables/dresses.h
struct Base_dress; struct Base_dress_chip; struct Base_dress_discount; struct Base_dress_new; struct Base_dress_suit;

// data/tables/rides.h
struct Base_ride; struct Base_ride_beast; struct Base_ride_exp; struct Base_RideChip;

// data/tables/maids.h
struct Base_maid; struct Base_maidExp; struct Base_maidOther; struct Base_maidTalent;

// data/tables/levels.h
struct Base_exp; struct Base_vip; struct Base_vip_power; struct Base_cost_get; struct Base_openFunc;
// base_corner starts with a small b, unlike its neighbours. C++ tells case apart, so Base_corner
// would declare a second type without a definition, and the error would show up only where the
// type is used.
struct Base_openFuncServer; struct Base_game_data; struct Base_property_info; struct Base_count; struct base_corner;
struct Base_farm;

// data/tables/dungeons.h
struct Base_copy; struct Base_copy_mission; struct CopyMission_Vo; struct Base_copyActivity; struct Base_copy_failurehints;
struct Base_area_starBox; struct Base_copyActivity_dig; struct Base_copyActivityTower; struct Base_copyactivity_campaign;
// The case inside these names matters too: Base_copyActivity_dig has a capital A,
// Base_copyactivity_famous a small one.
struct Base_copyactivity_famous; struct Base_copyactivity_num; struct Base_copyactivity_outcast;
struct Base_copyactivity_outcast_box;

// data/tables/challenges.h
struct Base_exercise; struct Base_experience_dig; struct Base_chest; struct Base_chest_per; struct Base_flourish;
struct Base_flourish_fight; struct Base_flourish_mask; struct Base_rewardorder; struct Base_rewardorder_enemy;
// A class name doesn't always give the table name: Base_towerRanking is paired with
// base_tower_ranking in challenges.cpp.
struct Base_rewardorder_fight; struct Base_tower; struct Base_towerRanking; struct Base_teamboss;
struct Base_teamboss_robot; struct Base_worldboss; struct Base_worldboss_award;

// data/tables/fights.h
struct Base_fight; struct Base_enemy; struct Base_ai; struct Base_drop_buff; struct Base_drop_item; struct Base_drop_mode;
// With these names known, rows can refer to each other through Ptr whatever their order:
// Base_drop_mode hands out Base_drop_item rows, and those lead to a Base_drop_buff.
struct Base_formula; struct Base_relive; struct Base_newEnemysTip;

// data/tables/guild.h
struct Base_guild; struct Base_guildIcon; struct Base_guild_active; struct Base_guild_activity; struct Base_guild_boss;
struct Base_guild_craps; struct Base_guild_devote; struct Base_guild_fight; struct Base_guild_fight_award;
struct Base_guild_manito; struct Base_guild_science; struct Base_guild_science_list; struct Base_guild_sign;
struct Base_science_person; struct Base_science_person_lv; struct Base_embrave; struct Base_prize_rank;

// data/tables/ranked.h
struct Base_ladder; struct Base_ladder_awards; struct Base_ladder_high; struct Base_ladder_high_add; struct Base_matching;
struct Base_matching_add; struct Base_matching_consVitory; struct Base_pk_match_exp; struct Base_compete_room;
struct Base_newrank_award;

// data/tables/activities.h
struct Base_activity; struct Base_actionGet; struct Base_activityShop;
// Base_activityShop above and Base_activity_Shop, which activities.cpp also describes, are two
// types. Only the first is declared here.
struct Base_activitySnatch; struct Base_activitySum; struct Base_activityTreasure; struct Base_ExchangeActivity;
struct Base_ExchangeData; struct Base_seven; struct Base_seven_type; struct Base_sign; struct Base_sign_price;
struct Base_puzzle; struct Base_wish; struct Base_buyback;

// data/tables/plans.h
struct Base_plan; struct Base_planShop; struct Base_planSnatch; struct Base_plan_betting; struct Base_plan_egg;
struct Base_plan_egg_item; struct Base_plan_treasure; struct Base_point_exchange;

// data/tables/shop.h
struct Base_shop; struct Base_point_shop; struct Base_box_pokedex; struct Base_box_score_shop; struct Base_box_treasure;
struct Base_charge; struct Base_charge_ads; struct Base_charge_card_award;

// data/tables/missions.h
struct Base_mission; struct Base_mission_daily; struct Base_mission_drama; struct Base_mission_lively; struct Base_achieve;
struct Base_npc; struct Base_plot; struct Base_newbie; struct Base_getway; struct Base_guide_grade; struct Base_guide_node;
struct Base_entrance;

// data/tables/social.h
struct Base_flower; struct Base_flower_ranking; struct Base_title; struct Base_title_order; struct Base_face;
struct Base_chatTip; struct Base_note; struct Base_mail; struct Base_notice; struct Base_noticeAct;

// data/tables/texts.h
struct Base_language; struct Base_loadInfo; struct Base_explain; struct Base_rule; struct Base_name;
// A new row needs its struct and its TABLE or DESCRIBE entry in any case, but a name here only
// when code refers to it without the definition.
struct Base_name_filter; struct Base_GMData;

// battle/flow/fightsdata.h
struct FightsData;

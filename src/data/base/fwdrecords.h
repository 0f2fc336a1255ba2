#pragma once

// Forward declarations of the player's records, grouped by the header that defines them.

// data/options/records.h
struct User_options;

// data/activities/records.h
struct User_activity;
struct User_activityAction;
struct User_activityBank;
struct User_activityShop;
struct User_activitySnatch;
struct User_activitySnatchLog;
struct User_activityTreasure;
struct User_activityTreasureLog;
struct User_actionGet;
struct User_puzzle;
struct User_wish;
struct User_newRank;
struct User_noticeAct;

// data/equipment/artifactrecords.h
struct User_artifact;
struct User_artifact_wish;
struct User_artifact_wish_log;

// data/dungeons/challengerecords.h
struct User_copyactivity_famous;
struct User_copyactivity_famous_show;
struct User_rewardorder;
struct User_copyactivity_reward;
struct User_copyActivity_dig;
struct User_relics;

// data/dungeons/records.h
struct User_copy;
struct User_copyActivity;
struct User_copyActNum;
struct User_copyactivity_campaign;
struct User_copyactivity_outcast;
struct User_copyactivity_outcast_box;
struct User_star_box;
struct User_copyactivity_num;
struct User_Raids;

// data/dress/records.h
struct User_dress;
struct User_dress_discount;
struct User_dress_pieces;
struct User_dress_suit;
struct User_dress_new;

// data/equipment/records.h
struct User_equip_grow;
struct User_equip;
struct User_equip_chip;
struct User_equip_book;

// data/gems-items/gemrecords.h
struct User_gem;

// data/guild/records.h
struct User_guild_science;
struct User_guild;
struct User_guild_member;
struct User_guild_apply;
struct User_guild_log;
struct User_guild_boss;

// data/guild/warrecords.h
struct User_guild_fight_period;
struct User_guild_fight_city;
struct User_guild_fight_ranking;
struct User_guild_fight_room;
struct User_guild_fight;
struct User_guild_fight_record;

// data/gems-items/records.h
struct User_item;
struct User_pet_star_item;
struct User_fetters;
struct User_genius;

// data/pvp/records.h
struct User_ladder;
struct User_ladder_high;
struct User_ladder_high_rank;
struct User_matching;
struct User_competition;

// data/maids/records.h
struct User_maid;
struct User_maidTravel;
struct User_maidSnatchLog;
struct User_farm;
struct User_maidOut;
struct User_maidSnatch;
struct User_train;
struct User_trade;

// data/chat-mail/records.h
struct User_mail;

// data/guild/personalrecords.h
struct User_guild_manito;
struct User_gameGuess;
struct User_sciencePersonData;
struct User_sciencePerson;

// data/pvp/matchrecords.h
struct User_pk_match;

// data/team-boss/records.h
struct User_teamboss;
struct User_teamboss_show;

// data/activities/gamerecords.h
struct User_chest;
struct User_chest_common;
struct User_gold_pointing;
struct User_experience_dig;
struct User_flourish;
struct User_flourish_mask;
struct User_flourish_shop;
struct User_golddigging;
struct User_pointGold;

// data/missions/records.h
struct User_mission;
struct User_mission_daily;
struct User_mission_box;
struct User_mission_drama;
struct User_npc;
struct User_achieve;
struct User_buyback;
struct User_mission_addup;
struct User_daily_mission;

// data/heroes/records.h
struct User_pet;

// data/activities/planrecords.h
struct User_plan;
struct User_planBetting;
struct User_planShop;
struct User_Plan_Snatch;
struct User_planSnatchLog;
struct User_snatch;
struct User_planTreasure;
struct User_planTreasureLog;
struct User_plan_ExchangeData;
struct User_plan_Exchange;
struct User_plan_egg;
struct User_plan_egg_item;
struct User_wheel_log;

// data/mounts/records.h
struct User_ride;
struct User_ride_beast;
struct User_ride_chip;
struct User_riding;

// data/gems-items/runerecords.h
struct User_rune;

// data/shop/records.h
struct User_box;
struct User_box_pump;
struct User_box_show;
struct User_box_points;
struct User_box_points_shop;
struct User_box_free;
struct User_charge_card;
struct User_charge_gift;
struct User_shop;
struct User_vip;
struct User_payMoney;

// data/activities/signrecords.h
struct User_sign;
struct User_seven;
struct User_sevenGamesShop;
struct User_plan_seven_box;
struct User_sevenDay;

// data/skills/records.h
class User_skill_buff;
class User_skill_damage;
struct User_skill;
struct User_skill_pointData;
struct User_skill_tactics;

// data/social/records.h
struct user_social;
struct user_social_fid_applyfor;
struct user_social_action_notice;
struct User_social_action_apply;
struct User_social_guild_apply;
struct User_social_black;
struct User_social_blackChat;
struct User_social_flower;
struct User_social_flower_log;
struct User_social_visit;
struct User_gift;
struct User_friendList;
struct User_friendLove;
struct User_friendNotice;
struct User_loveInfo;
struct User_violation;

// data/social/titlerecords.h
struct User_title;
struct User_title_Manager;
struct User_Title_Data;

// data/dungeons/towerrecords.h
struct User_copyActTower;
struct User_tower;
struct User_worldboss;
struct User_worldboss_invite;

// data/player/records.h
struct User;
struct User_extra;

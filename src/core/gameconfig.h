#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// Features that the server switches on, and constants of the game's rules. Nothing reads most of these: the comment above
/// them says where the rules stand.
class GameConfig {
public:
    // Features that the server list switches on with its channel codes.
    static bool canCharge() { return Has("1"); }
    static bool canZephykCharge() { return Has("2"); }
    static bool canWXCharge() { return Has("3"); }
    static bool canCDKey() { return Has("4"); } // whether players can enter gift codes
    static bool canShowBtnKeFu() { return Has("5"); } // whether there is a button for the customer service

    static inline bool testServer = false;
    static inline bool isPlayMoney = false; // whether purchases cost no real money in this world; players must confirm them first
    /// The server's time zone, in hours east of UTC.
    static inline int32_t TIMEZONE = 8;
    static inline int32_t PET_LV_MAX = 90;

    static constexpr int32_t SKILL_LV_MAX = 20;
    static constexpr int32_t SKILL_HERO_LV_MAX = 60;
    static inline const std::vector<float> EQUIP_REFINE_EXP_TOTAL { 0.25f, 0.5f, 0.75f, 1.0f }; // no effect, like Base_equip_refine::exp
    static constexpr int32_t GAME_FRAMERATE = 30;
    static inline const std::vector<int32_t> SORT_EQUIP_ITEM { 0, 1, 2, 3, 4, 5, 6 };
    static inline const std::vector<int32_t> SKILL_BUY_COST { 15, 30, 30, 60 }; // as shown; the server takes the prices of base_cost_get
    static inline std::string coverSdkImage = "";
    static constexpr int32_t EQUIP_MASTER_STRENGTHEN_LV_MAX = 12;
    static constexpr int32_t EQUIP_MASTER_STRENGTHEN_RANGE = 10;
    static constexpr int32_t EQUIP_MASTER_REFINE_LV_MAX = 12;
    static constexpr int32_t EQUIP_MASTER_REFINE_RANGE = 1;
    static constexpr int32_t SOCIAl_SEND_FLOWER_NUMMAX = 5; // free flowers a day
    // How many lines the chats keep, on the server, too. Their pages show the last ones: `most` of ChatList.
    static constexpr int32_t CHAT_SYSTEM_NUM = 20;
    static constexpr int32_t CHAT_PRIVATE_NUM = 20;
    static constexpr int32_t CHAT_WORLD_NUM = 50;
    static constexpr int32_t CHAT_GUILD_NUM = 50;
    static constexpr int32_t CHAT_ALL = 30;
    static inline bool playCoverLogo = true;
    static inline bool playCoverFangChenMi = false;

    // Nothing reads the constants below, so a change there does nothing. Their rules stand elsewhere:
    //     power                   `propertyCoefficient3` in the table base_game_data
    //     cooldowns and buffs     the tables base_skill and base_skill_buff
    //     levels of equipment     `maxlv` in the table base_equip
    //     rage                    `rageOnHit` and `rageOnKill` of the moves, and CharacterInfo
    //     furnaces                server/furnace.cpp of the features heroes and equipment
    //     combining gems          `rateEquipStoneCompose` in the table base_game_data
    //     gifts of stamina        features/social/server/friends.cpp
    //     changing the guild      features/guild/server/guilds.cpp
    static inline const std::vector<float> RATIO_SKILL_BUFF_DURATION { 0.7f, 0.3f };
    static constexpr float heroEulerAngles = 20.0f;
    static constexpr int32_t MYSTERY_SKILL_EQUIPED_ID = 4;
    static inline const std::vector<float> EQUIP_REFINE_EXP_SPAN { 0.25f, 0.25f, 0.25f, 0.25f };
    static constexpr auto KEY_HERO_EQUP_LIST_FILTER = "Hero.EquipListFilter";
    static constexpr int32_t EXIT_GUILD_TIME_REFRESH = 24;
    static inline const std::vector<int32_t> SORT_EQUIPS { 3, 4, 5, 6, 1, 2 };
    static constexpr int32_t FORGE_COMPOSE_QUALITY_NUM = 5;
    static inline const std::vector<int32_t> FORGE_COMPOSE_QUALITY_MAT_NUM { 0, 0, 4, 4, 3, 2, 0 };
    static inline const std::vector<int32_t> FORGE_COMPOSE_COIN_COST { 0, 0, 500, 2000, 5000, 10000, 0 };
    static inline const std::vector<int32_t> FORGE_DECOMPOSE_CRISTAL_NUM { 0, 50, 120, 300, 600, 1440, 3000, 0 };
    static inline const std::vector<float> FORGE_DECOMPOSE_CRISTAl_EXTRA_PERCENT { 0.0f, 0.4f, 0.6f, 0.8f, 1.0f, 1.2f };
    static constexpr float FORGE_DECOMPOSE_HERO_COIN_COE = 0.8f;
    static constexpr float FORGE_DECOMPOSE_HERO_CARD_COE = 0.8f;
    static constexpr float FORGE_DECOMPOSE_HERO_EXP_COE = 0.75f;
    static constexpr float FORGE_DECOMPOSE_HERO_STONE_COE = 1.0f;
    static constexpr float FORGE_DECOMPOSE_EQUIP_COIN_COE = 0.75f;
    static constexpr float FORGE_DECOMPOSE_EQUIP_DUST_COE = 0.75f;
    static constexpr int32_t FORGE_DECOMPOSE_COIN_COST = 100;
    static constexpr float SKILL_BUFF_AT_LEAST_TIME = 2.0f;
    static inline const std::vector<float> RATIO_SKILL_CD { 1.0f, 0.0f };
    static inline const std::vector<float> RATIO_SKILL_FIGHTPOWER { 1.7f, 0.02f };
    static constexpr float RATIO_RIDE_PROPERTY = 0.25f;
    static constexpr float RATIO_ATK2 = 0.8f;
    static constexpr float RATIO_USER_SKILL_BUFF_START = 0.5f;
    static constexpr float RATIO_TALENT_BASE_PROPERTY = 0.5f;
    static constexpr float RATIO_SKILL_LV_PROPERTY = 0.8f;
    static constexpr float RATIO_PET_BASE_PROPERTY = 0.5f;
    static constexpr int32_t EQUIP_LV_MAX = 30;
    static constexpr int32_t EQUIP_REFINE_LV_MAX = 12;
    static inline const std::vector<float> RATIO_EQUIP { 0.3f, 0.7f };
    static constexpr float RATIO_HP_PER = 0.5f;
    static inline const std::vector<float> RATIO_FIGHTPOWER_PROPERTY { 0.306f, 2.295f, 3.059f, 2.295f, 3.059f };
    static inline const std::vector<float> RATIO_FIGHTPOWER_SKILL { 1.0f, 1.0f };
    static constexpr float RATIO_ATK_FIGHT = 2.0955f;
    static constexpr float RATIO2_ATK_FIGHT = 2.0f;
    static inline const std::vector<float> RageArray { 5.0f, 20.0f, 0.0f, 100.0f, 10.0f };
    static constexpr int32_t GEMS_COMPOSE_NUM = 2;
    static constexpr int32_t SOCIAl_ACTION_GET = 3;
    static constexpr int32_t SOCIAl_ACTION_SEND_CB = 0;
    static constexpr int32_t SOCIAl_ACTION_GET_NUMMAX = 20;
    static constexpr int32_t CHEST_OPEN_NUM = 50;
    static constexpr int32_t ARTIFACTPOINTNUM = 8;

private:
    static bool Has(const char* channelCode);
};

/// Names of constants in the table base_game_data, for Port_GameConfig::GetFloatValue.
class GameConfigName {
public:
    static constexpr auto RATIO_SKILL_BUFF_DURATION = "ratioSkillBuffDuration";
    static constexpr auto SKILL_BUFF_AT_LEAST_TIME = "skillBuffAtLeastTime";
    static constexpr auto RATIO_SKILL_CD = "ratioSkillCD";
    static constexpr auto RATIO_SKILL_FIGHTPOWER = "ratioSkillFightPower";
    static constexpr auto RATIO_SKILL_FIGHTPOWER_HERO = "ratioSkillFightPowerHero";
    static constexpr auto RATIO_FIGHTPOWER_SKILL = "ratioFightPowerSkill";
    static constexpr auto RATIO_FIGHTPOWER_PROPERTY = "ratioFightPowerProperty";
    static constexpr auto RATIO_ATK_FIGHT = "ratioAtkFight";
    static constexpr auto RATIO2_ATK_FIGHT = "ratio2AtkFight";
    static constexpr auto RATIO_PET_BASE_PROPERTY = "ratioPetBaseProperty";
    static constexpr auto RATIO_SKILL_LV_PROPERTY = "ratioSkillLvProperty";
    static constexpr auto RATIO_ATK2 = "ratioAtk2";
    static constexpr auto RATIO_USER_SKILL_BUFF_START = "ratioUserSkillBuffStart";
    static constexpr auto RATIO_EQUIP = "ratioEquip";
    static constexpr auto RATIO_HP_PER = "ratioHPPer";
    static constexpr auto RATIO_RIDE_PROPERTY = "ratioRideProperty";
    static constexpr auto EQUIP_MASTER_DATA = "equipMasterData";
    static constexpr auto EQUIP_LV_MAX = "equipLvMax";
    static constexpr auto EQUIP_REFINE_LV_MAX = "equipRefineLvMax";
    static constexpr auto RATIO_ADD_PVP = "ratioAddPvp";
    static constexpr auto SKILL_RESET = "skillReset";
    static constexpr auto FORMATION_NUM = "formationNum";
    static constexpr auto RATE_EQUIP_STONE_COMPOSE = "rateEquipStoneCompose";
    static constexpr auto C_POWER = "powerCoef";
    static constexpr auto C_AGILE = "agileCoef";
    static constexpr auto C_STAMINA = "staminaCoef";
    static constexpr auto C_DEFENSE = "defenseCoef";
    static constexpr auto C_TENACITY = "tenacityCoef";
    static constexpr auto C_DODGE = "dodgeCoef";
    static constexpr auto C_BREAK = "brokenCoef";
    static constexpr auto C_ACCURACY = "accuracyCoef";
    static constexpr auto C_CRIT = "critCoef";
    static constexpr auto LadderTimes = "ladderTimes";
    static constexpr auto LadderTimeScores = "ladderTimeScores";
    static constexpr auto LadderLifes = "ladderLifes";
    static constexpr auto LadderLifeScores = "ladderLifeScores";
    static constexpr auto LadderSkillScores = "ladderSkillScores";
    static constexpr auto LadderScores = "ladderScores";
    static constexpr auto LadderScoreIntegrals = "ladderScoreIntegrals";
    static constexpr auto LadderFailureIntegral = "ladderFailureIntegral";
    static constexpr auto PropertyCoefficient1 = "propertyCoefficient1";
    static constexpr auto PropertyCoefficient2 = "propertyCoefficient2";
    static constexpr auto PropertyCoefficient3 = "propertyCoefficient3";
    static constexpr auto PropertyCoefficient4 = "propertyCoefficient4";
    static constexpr auto PropertyCoefficient5 = "propertyCoefficient5";
};

/// Returns a random index. The probability of each index is proportional to its weight.
struct GameData {
    static int32_t GetIdWeight(const std::vector<float>& weights);
};

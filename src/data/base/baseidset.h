#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

/// Ids of items, texts, currencies and colours that the code refers to.
struct BaseIDSet {
    // Ids of items; -1 for a currency that has no item.
    static constexpr int32_t ITEM_GOLD = 1, ITEM_SPAR = 2, ITEM_EXP = 3, ITEM_ACTION = 4, ITEM_BADGE = 5;
    static constexpr int32_t ITEM_CONSTITUTE_COIN = 6, ITEM_CONSTITUTE_DEVOTE = 7, ITEM_LIVELY = 9, ITEM_FLOWER = 10;
    static constexpr int32_t ITEM_SOCIAL = 11, ITEM_GEXP = 12, ITEM_STRENGTH = 13, ITEM_FOOD = 14, ITEM_BELL = 16;
    static constexpr int32_t ITEM_SSOUL = 17, ITEM_CHIP_DRESS = 18, ITEM_TICKET = 19, ITEM_RANKING_COIN = 20;
    static constexpr int32_t ITEM_HONOR = -1, ITEM_CRISTAL = -1, ITEM_GIFT = -1, ITEM_LOVE = -1, ITEM_MOF = -1;
    static constexpr int32_t ITEM_POINT = -1, ITEM_FLOCK = -1, ITEM_REIKI = -1, ITEM_PUMPSCORE = -1, ITEM_NPCLIKE = -1;
    static constexpr int32_t ITEM_HERO_STONE = 1010, ITEM_RIDE_STONE = 1011, ITEM_SKILL_SCROLL = 1022;
    static constexpr int32_t ITEM_RENAME_CARD = 1044, ITEM_SWEEP = 1045, ITEM_CardTicketA = 1218, ITEM_CardTicketB = 1219;
    static constexpr int32_t ITEM_FUSION = 1220, ITEM_STONE_DUST = 1221, ITEM_STONE_BALL = 1230, ITEM_STONE_LUCK = 1231;
    static constexpr int32_t ITEM_GEMSTONE = 2191, ITEM_POOL_100 = 17001, ITEM_POOL_20 = 17002;

    /// The potions that give heroes experience, the weakest first. HeroPanel.xml has a place for each.
    static constexpr std::array ITEM_EXP_BOTTLE { 1000, 1001, 1002, 1003, 1004 };
    static constexpr std::array ITEM_EQUIP_REFINE_DUST { 1012, 1013, 1014, 1015, 1016 };
    static constexpr std::array ITEM_LUCKY_PAPER { 1017, 1018, 1019, 1020, 1021 };
    static constexpr std::array ITEM_RASIE_STONE { 1051, 1052, 1053, 1054, 1055, 1061, 1062, 1063, 1071, 1072 };
    static constexpr std::array ITEM_EQUIP_BALL { 1121, 1122, 1123, 1124, 1125, 1126, 1211, 1212, 1213, 1214, 1215, 1216 };

    /// Ids of the heroes that are main roles.
    static constexpr std::array MAIN_ROLE { 1001, 3000 };
    /// Angles in degrees.
    static constexpr std::array ROTATION { -135, -90, -45, 45, 90, 135 };

    // Rows of base_explain.
    static constexpr int32_t EXPLAIN_ID_FORGET_RULE = 1, EXPLAIN_ID_FORGE_RULE = 2;

    // Keys of currencies in reward texts.
    static constexpr auto CHAR_GOLD = "gold", CHAR_SPAR = "spar", CHAR_HONOR = "honor", CHAR_EXP = "exp", CHAR_ACTION = "action";
    static constexpr auto CHAR_TICKET = "ticket", CHAR_BADGE = "badge", CHAR_CONS_COIN = "consCoin", CHAR_DEVOTE = "devote";
    static constexpr auto CHAR_CRISTAL = "cristal", CHAR_GIFT = "gift", CHAR_FOOD = "food", CHAR_LIVELY = "lively";
    static constexpr auto CHAR_FLOWER = "flower", CHAR_SOCIAL = "social", CHAR_GEXP = "gexp", CHAR_SOUL = "soul";
    static constexpr auto CHAR_STRENGTH = "strength", CHAR_BELL = "pflock", CHAR_DREES_PIECE = "df", CHAR_LOVE = "love";
    static constexpr auto CHAR_MOF = "mof", CHAR_FLOCK = "flock", CHAR_CHIP_DRESS = "chip", CHAR_RANKING_ICON = "rankingIcon";
    static constexpr auto CHAR_POOL = "pool", CHAR_PUMPSCORE = "pumpScore", CHAR_POINT = "point", CHAR_REIKI = "reiki";

    /// Colours for qualities 0 to 6, used as "<color=#" + COLOR[3] + ">".
    static constexpr std::array<std::string_view, 7> COLOR { "ffffff", "b3ff65", "86dbff", "ff90fb", "ffaa45", "ff4f4f", "E87A7A" };

    /// Returns the position of `id`, or the number of ids if it isn't among them.
    static constexpr int32_t IndexOfID(std::span<const int32_t> ids, int32_t id)
    {
        int32_t index = 0;
        while (size_t(index) < ids.size() && ids[index] != id)
            ++index;
        return index;
    }
};

#pragma once

#include "data/base/record.h"
#include "data/base/row.h"

#include <map>

/// One item definition. Nothing reads `maxInBag` and `reviveCost`.
struct Base_item {
    int32_t id = 0, career = 0;
    std::string name;
    int32_t type = 0, quality = 0;
    std::string property;
    int32_t maxInBag = 0;
    std::string info, source, price, urlPic;
    float reviveCost = 0;
    int32_t use = 0;

    /// Returns the item's effect as JSON. Its keys, such as "type", "exp" or "useType", depend on the type of the item.
    const json::object& propertyData() const;

    /// Returns whether the player can use the item directly, rather than put it into something else.
    bool IsUsable() const { return type == Type_UseItem || type == 10 || type == 11; }

    /// Values of `type`.
    static constexpr int32_t Type_UseItem = 1, Type_UseNormal = 2, Type_EquipClip = 3, Type_EquipSpar = 4, Type_HeroSpar = 5;

private:
    Kept<json::object> data_;
};

/// A gem, which adds attributes to the piece of equipment that contains it.
struct Base_gem {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0;
    std::string property;
    int32_t type = 0, prevStoneID = 0, nextStoneID = 0, lv = 0;
    std::string info, urlPic, price;

    /// Returns the attributes that the gem adds, by their keys.
    const json::object& PropertyData() const;

private:
    Kept<json::object> data_;
};

/// What the gem fusion screen charges for gems of one level.
struct Base_gem_change {
    int32_t lv = 0;
    std::string award, cost;
};

/// The fusion rule for gems of one kind.
struct Base_gem_compose {
    int32_t type = 0;
    std::string gpoint;
    int32_t glv = 0, composable = 0;

    struct Step {
        int32_t point = 0, get = 0;
    };
    /// Returns the result of a fusion for each number of points.
    const std::map<int32_t, Step>& GemComposeData() const;

private:
    Kept<std::map<int32_t, Step>> steps_;
};

/// The cost and success rate of opening one gem socket of an equipment piece of one quality.
struct Base_gem_punching {
    int32_t id = 0, pos = 0, quality = 0;
    float rate = 0;
    std::string cost;
};

/// A rune, which adds attributes to the hero who wears it. Nothing reads `reviveCost` and `awardExp`.
struct Base_rune {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0, lv = 0, type = 0;
    std::string property, info, urlPic;
    int32_t isBox = 0;
    std::string compose;
    float reviveCost = 0;
    int32_t awardExp = 0;
    std::string price;
};

/// A grade of the runes for heroes of one type: which rune each slot needs, and how many.
struct Base_runeUpgrade {
    int32_t id = 0;
    std::string name;
    int32_t quality = 0, grow = 0, heroType = 0;
    std::string gradeRune, runeNum;

    /// The id of the rune for each slot, and how many it needs.
    const std::vector<int32_t>& runeIdList() const;
    const std::vector<int32_t>& runeNumList() const;

private:
    Kept<std::vector<int32_t>> ids_, nums_;
};

/// A rule of the furnace, which combines equal items into a better one: what it takes for items of the quality `need_q`.
struct Base_composite : Record<Base_composite> {
    int32_t id = 0, type = 0, need_q = 0;
    std::string generate_q;
    int32_t need_gold = 0;
    std::string need_item;
    int32_t materialNum = 0, rate = 0;
    std::string randprize;

    /// Returns the qualities that the result can have.
    std::vector<std::string> generate_q_List() const;
};

/// A relic with its attributes. The game doesn't use this table.
struct Base_relics {
    int32_t id = 0;
    std::string name;
    int32_t relicsId = 0;
    std::string property;
    int32_t copy = 0;
    std::string info, urlPic;
};

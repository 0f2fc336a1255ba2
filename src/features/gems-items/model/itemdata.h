#pragma once

#include "platform/any.h"

#include <string>
#include <string_view>

/// Whether both are the same record of the player or row of a table, such as one stack of the bag.
bool IsSameThing(const Any& one, const Any& other);

/// What an ItemCell shows: an item, a piece of equipment, a hero or a skill.
struct ItemData {
    /// Creates it from a record of the player, a table row or an award text such as "i_1001:5".
    static Ptr<ItemData> CreateItemData(const Any& thing);
    /// Fills it from a table row. Other values are ignored.
    void InitItemDataFromBaseData(const Any& row);

    /// Returns the table row that an award stands for, or an empty value.
    static Any award2Data(std::string_view type, int32_t id);
    static Any award2Data(const std::string& award);
    /// Creates one that has only the row and the count of an award.
    static Ptr<ItemData> award2ItemData(const std::string& award);

    /// Returns whether both were made from the same record or row.
    bool Compare(const Ptr<ItemData>& other) const;

    std::string name;
    std::string upTxt; // the level, such as "+7" or "LV30"
    int32_t amount = 1; // -1: the cell shows `info` instead of a number
    int32_t phase = 0, star = 0;
    std::string info, urlPic;
    bool clip = false; // it is a piece of the thing, such as a hero's card
    int32_t color = 0; // quality, counted from 1
    std::string key; // "i_1001"
    int32_t grown = 0;
    int32_t num = 0; // the count of an award, if award2ItemData made it
    Any originData;

private:
    void FromRecord(const Any& thing);
    void FromAward(const std::string& award);
};

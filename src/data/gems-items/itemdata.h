#pragma once

#include "platform/any.h"

#include <string>
#include <string_view>

/// Returns whether both values are the same record of the player (such as a stack in the bag) or the same table row.
bool IsSameThing(const Any& one, const Any& other);

/// The data that an ItemCell shows, for an item, a piece of equipment, a hero or a skill.
struct ItemData {
    /// Creates the data from a record of the player, a table row, or an award text such as "i_1001:5".
    static Ptr<ItemData> CreateItemData(const Any& thing);
    /// Fills the data from a table row. Does nothing for other values.
    void InitItemDataFromBaseData(const Any& row);

    /// Returns the table row of an award, or an empty value.
    static Any award2Data(std::string_view type, int32_t id);
    static Any award2Data(const std::string& award);
    /// Creates data that contain only the table row and the number of an award.
    static Ptr<ItemData> award2ItemData(const std::string& award);

    /// Returns whether both were created from the same record or table row.
    bool Compare(const Ptr<ItemData>& other) const;

    std::string name;
    std::string upTxt; // the level, such as "+7" or "LV30"
    int32_t amount = 1; // the number on the cell; -1: the cell shows `info` instead
    int32_t phase = 0, star = 0;
    std::string info, urlPic;
    bool clip = false; // whether this is a part of something, such as a hero's card
    int32_t color = 0; // the quality, counted from 1
    std::string key; // the award code, such as "i_1001"
    int32_t grown = 0;
    int32_t num = 0; // the number of an award, if award2ItemData has created the data
    Any originData;

private:
    void FromRecord(const Any& thing);
    void FromAward(const std::string& award);
};

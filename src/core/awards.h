#pragma once

#include "platform/any.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// One entry of a text with rewards, costs or prices, such as "gold:500", "i_1001:5" or "d_101_102:1".
struct Award {
    std::string code; // "i" for an item, "e" for equipment, "p" for a hero and so on, or the key of a currency
    int32_t id = 0;
    int32_t count = 1;
    std::string ex; // an optional third field, for example the costume for the other sex
    int32_t career = 0; // "e_1:1-2" is only for players of career 2; 0 means everybody
    bool isCurrency = true; // whether the entry names a currency, which has no id

    /// Returns the part before the colon.
    std::string Head() const;
    std::string Write() const;
};

/// Parses such a text. Throws for a malformed entry; the message contains the entry and `source`, such as "base_mission.award of 12".
std::vector<Award> ReadAwards(std::string_view text, std::string_view source = "an award text");
std::string WriteAwards(const std::vector<Award>& awards);
/// Returns the number at the end of a text with one entry, such as 10 for "i_1218:10". 0 if it has none.
int32_t AmountOf(std::string_view award);
/// Adds up equal things in a text: "gold:5,i_1:1,gold:2" becomes "gold:7,i_1:1".
std::string SumAwards(std::string_view text, std::string_view source = "an award text");

/// An entry of a reward with the table row of its item; `row` is empty if there is none.
struct AwardItem {
    std::string type;
    int32_t id = 0;
    int32_t count = 1;
    Any row;
};

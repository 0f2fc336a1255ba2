#pragma once

#include "platform/any.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// One entry of an award, cost or price text: "gold:500", "i_1001:5", "d_101_102:1".
struct Award {
    std::string code; // "i" for an item, "e" for equipment, "p" for a hero and so on, or the key of a currency
    int32_t id = 0;
    int32_t count = 1;
    std::string ex; // a third field, such as the costume for the other sex
    int32_t career = 0; // "e_1:1-2" is only for players of career 2; 0 means everybody
    bool isCurrency = true; // the head is the key alone

    /// The part before the colon.
    std::string Head() const;
    std::string Write() const;
};

/// The one reader of such texts. A malformed entry throws and names it and the source: "base_mission.award of 12".
std::vector<Award> ReadAwards(std::string_view text, std::string_view source = "an award text");
std::string WriteAwards(const std::vector<Award>& awards);
/// The same awards with equal things counted together: "gold:5,i_1:1,gold:2" becomes "gold:7,i_1:1".
std::string SumAwards(std::string_view text, std::string_view source = "an award text");

/// An award with the table row it stands for; none when there is no such row.
struct AwardItem {
    std::string type;
    int32_t id = 0;
    int32_t count = 1;
    Any row;
};

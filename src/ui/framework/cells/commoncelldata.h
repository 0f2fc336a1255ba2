#pragma once

#include "platform/any.h"

#include <cstdint>
#include <string>
#include <string_view>

/// What an item cell shows, whatever it was made from: a record of the player, a table row, or an entry of an award text
/// such as "e_30101:1". Callers may change it before they hand it to the cell.
class CommonCellData {
public:
    CommonCellData() = default;
    /// `count` is for table rows; records and award texts bring their own.
    explicit CommonCellData(Any data, int32_t count = 0);
    /// Without what hides things and says what kind it is.
    CommonCellData Copy() const;

    /// From a table row. One of an unknown class changes nothing.
    void SetUpFromBaseData(const Any& row);
    void SetUpFromString(const std::string& award);

    int32_t num = 0, lv = 0, phase = 0, star = 0, grow = 0, starPhase = 0;
    int32_t quality = 0, grade = 0, baseId = 0, vip = 0, evo = 0;
    std::string sell;
    bool riseStone = false, fragmentRole = false, isWuhun = false, fragment = false, isPetStar = false;
    int32_t pos = 0; // of a hero's star part
    bool hideNum = false, hideLv = false;
    std::string urlPic, urlPicBundle, name, info;
    std::string strType; // the code, if it was an award text
    bool isHideStar = false, isHideEvo = false;
    std::string award; // "e_30101"
    Any originData;

    /// The row that an award's code and id stand for, or none.
    static Any Award2BaseData(std::string_view code, int32_t id);
    /// The item that stands for a currency, -1 when there is none. `count` matters for the prize pool alone.
    static int32_t SystemType2Id(std::string_view key, std::string_view count = "");
    /// "1" is the main role's sex; "ds_1001_1002" names a costume for each.
    static int32_t SexOfRole();
};

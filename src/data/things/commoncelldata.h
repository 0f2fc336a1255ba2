#pragma once

#include "platform/any.h"

#include <cstdint>
#include <string>
#include <string_view>

/// The content of an item cell. It can be created from a record of the player, a table row, or an entry of an award text such as
/// "e_30101:1". Callers may change it before they pass it to the cell.
class CommonCellData {
public:
    CommonCellData() = default;
    /// Creates the content. `count` is for table rows only; records and award texts contain their own.
    explicit CommonCellData(Any data, int32_t count = 0);
    /// Returns a copy without the options that hide parts of the cell and without the type.
    CommonCellData Copy() const;

    /// Copies the data of a table row. A row of an unknown class is ignored.
    void SetUpFromBaseData(const Any& row);
    /// Fills the data from one entry of an award text. If it contains a wrong number, the cell stays empty, so that the rest of its
    /// list can be shown.
    void SetUpFromString(const std::string& award);

    int32_t num = 0, lv = 0, phase = 0, star = 0, grow = 0, starPhase = 0;
    int32_t quality = 0, grade = 0, baseId = 0, vip = 0, evo = 0;
    std::string sell;
    bool riseStone = false, fragmentRole = false, isWuhun = false, fragment = false, isPetStar = false;
    int32_t pos = 0; // the place of a star part
    bool hideNum = false, hideLv = false;
    std::string urlPic, urlPicBundle, name, info;
    std::string strType; // the type code, if it was created from an award text
    bool isHideStar = false, isHideEvo = false;
    std::string award; // its award text without the count, such as "e_30101"
    Any originData;

    /// Returns the table row for the type code and id of an award, or an empty value.
    static Any Award2BaseData(std::string_view code, int32_t id);
    /// Returns the id for an award code that stands alone: the item that represents a currency, or -1 if it has none; for hero cards
    /// ("pf") the main hero; 1 for unknown codes. `count` is used only for the prize pool.
    static int32_t SystemType2Id(std::string_view key, std::string_view count = "");
};

#pragma once

#include "platform/gameobject.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

/// What a cell shows for an item or anything similar.
struct styleCell {
    std::string name;
    int32_t quality = 0;
    std::string info, urlPic;
};

/// Parses single rewards for screens: `Singleton::Instance()->func.SpliteStr("e_30101:1")`. Not called by the game: cells use
/// CommonCellData, which also has other items for some currencies. The code is in data/things/function2ui.cpp.
class Function2UI {
public:
    /// Splits a reward such as "e_30101:1" into parts with the keys "type", "id" and "num". The result is empty unless the text has
    /// exactly one colon.
    std::map<std::string, std::string> SpliteStr(const std::string& awardString) const;
    /// Returns the id of the item that represents a currency, such as 1 for gold. Unknown names give 1 as well.
    int32_t SystemType2Id(const std::string& type) const;

    /// Returns what a cell shows for a reward such as "e_30101:1".
    std::optional<styleCell> getStyleCell(const std::string& awardString) const;
    std::optional<styleCell> getStyleCell(const std::string& type, int32_t id) const;

    /// Removes the icon and the quality frame that were added to an image.
    void remove_QualityAndImage(Ref<GameObject> image) const;
};

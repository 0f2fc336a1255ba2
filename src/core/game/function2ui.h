#pragma once

#include "platform/gameobject.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>

/// What an item-like cell shows.
struct styleCell {
    std::string name;
    int32_t quality = 0;
    std::string info, urlPic;
};

/// Takes single awards apart for screens: `Singleton::Instance()->func.SpliteStr("e_30101:1")`.
class Function2UI {
public:
    /// "type", "id" and "num"; empty unless the text is one head and one count.
    std::map<std::string, std::string> SpliteStr(const std::string& awardString) const;
    /// The item that stands for a currency.
    int32_t SystemType2Id(const std::string& type) const;

    std::optional<styleCell> getStyleCell(const std::string& awardString) const;
    std::optional<styleCell> getStyleCell(const std::string& type, int32_t id) const;

    /// Removes the icon and the quality frame that were added to an image.
    void remove_QualityAndImage(Ref<GameObject> image) const;
};

#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/player/rows.h"

/// The game's named constants: lists of numbers in the table of game data.
class Port_GameConfig : public Port {
public:
    /// Returns one number of a constant, or 0 when there is no such name or index.
    float GetFloatValue(std::string_view name, int32_t index);
    /// Returns the same number rounded toward zero.
    int32_t GetIntValue(std::string_view name, int32_t index);
    const std::vector<float>& GetFloatValueList(std::string_view name);
    /// Returns the text of a constant, split at its commas.
    std::vector<std::string> GetNameValue(std::string_view name);
    void Clear();
    void Destroy() override { Clear(); }

    CachedTable<Base_game_data> ListBaseGameData { "base_game_data" };

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    std::unordered_map<std::string, std::vector<float>, Hash, std::equal_to<>> numbers_;
};

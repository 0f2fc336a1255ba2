#pragma once

#include "port.h"

#include <unordered_map>

/// The game's named constants: lists of numbers in the table of game data.
class Port_GameConfig : public Port {
public:
    /// 0 when there is no such name or place.
    float GetFloatValue(std::string_view name, int32_t index) { return At(name, index); }
    /// Toward zero.
    int32_t GetIntValue(std::string_view name, int32_t index);
    const std::vector<float>& GetFloatValueList(std::string_view name);
    /// The texts between the commas.
    std::vector<std::string> GetNameValue(std::string_view name);
    void Clear();
    void Destroy() override { Clear(); }

private:
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };

    float At(std::string_view name, int32_t index);
    void Read();

    std::unordered_map<std::string, std::string, Hash, std::equal_to<>> texts_;
    std::unordered_map<std::string, std::vector<float>, Hash, std::equal_to<>> numbers_;
    bool read_ = false;
};

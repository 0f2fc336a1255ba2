#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

class World;

namespace text {

/// The texts that players read: one translation for each term and language. Languages go by their codes, "en" or
/// "zh-CN". A service of the world.
class Terms {
public:
    explicit Terms(World&) { }

    void Add(std::string_view language, std::string_view term, std::string_view translation);
    void Clear() { languages_.clear(); }
    /// In the current language; empty when there is none.
    const std::string& Find(std::string_view term) const;

    std::string language = "en";

private:
    struct Hash : std::hash<std::string_view> {
        using is_transparent = void;
    };
    template <class Value> using Map = std::unordered_map<std::string, Value, Hash, std::equal_to<>>;

    Map<Map<std::string>> languages_;
};

}

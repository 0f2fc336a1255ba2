#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

enum class ENumber2String : int32_t { QUALITY_CH, QUALITY, CAREER, GROUP, DRESS_PART, GUILD_DUTY, RANK_LIST_INFO, CAREER_NAME };

/// Translates numbers into names in the player's language: of qualities, careers and so on.
class Number2String {
public:
    /// Returns an empty text if there is no such name.
    std::string GetData(ENumber2String enmu, int32_t index);
    void Init() { GetData(ENumber2String::QUALITY, 0); }
    /// Clears the cached names, for example after a change of language.
    void Clear() { dict.clear(); }

    // The same lists without the cache of an instance. QUALITY begins with a name for quality 0.
    static std::vector<std::string> QUALITY_CH();
    static std::vector<std::string> QUALITY();
    static std::vector<std::string> CAREER();
    static std::vector<std::string> GUILD_DUTY();
    static std::vector<std::string> RANK_LIST_INFO();
    static std::vector<std::string> CAREER_NAME();

    /// Returns the name of a type of equipment, such as "Weapon".
    static std::string EquipType(int32_t type);
    static std::string EquipEvoType(int32_t type);

private:
    std::map<ENumber2String, std::vector<std::string>> dict;
};

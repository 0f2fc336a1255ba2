#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

enum class ENumber2String : int32_t { QUALITY_CH, QUALITY, CAREER, GROUP, DRESS_PART, GUILD_DUTY, RANK_LIST_INFO, CAREER_NAME };

/// Names for numbers, in the player's language.
class Number2String {
public:
    /// Empty when there is none.
    std::string GetData(ENumber2String enmu, int32_t index);
    void Init() { GetData(ENumber2String::QUALITY, 0); }
    /// After a change of language they are read anew.
    void Clear() { dict.clear(); }

    // The same lists for whoever needs no port; QUALITY begins with a name for quality 0.
    static std::vector<std::string> QUALITY_CH();
    static std::vector<std::string> QUALITY();
    static std::vector<std::string> CAREER();
    static std::vector<std::string> GUILD_DUTY();
    static std::vector<std::string> RANK_LIST_INFO();
    static std::vector<std::string> CAREER_NAME();

    static std::string EquipType(int32_t type);
    static std::string EquipEvoType(int32_t type);

private:
    std::map<ENumber2String, std::vector<std::string>> dict;
};

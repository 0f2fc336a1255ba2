#include "features/guild/model/guildrules.h"

#include "data/guild/records.h"
#include "data/player/records.h"
#include "platform/values/lists.h"

namespace GuildRules {

std::string Notice(std::string_view written)
{
    constexpr size_t longest = 35; // the largest length of a notice, in UTF-16 units
    constexpr int32_t lines = 3;
    std::string notice(values::Utf16Prefix(written, longest));
    int32_t line = 1;
    for (char& letter : notice)
        if (letter == '\n' && ++line > lines)
            letter = ' ';
    return notice;
}

bool IsUnlocked(const Base_guildIcon& part, User_guild* guild)
{
    if (!guild)
        return part.type == 0 && part.lv == 1;
    if (part.type <= 0)
        return guild->lv >= part.lv;
    const auto science = guild->GetUserGuildScience(part.type);
    return science && science->lv >= part.lv;
}

Objection ObjectionTo(const User_guild& guild, const Base_guild* level, const User& player)
{
    if (!level || guild.num >= level->max)
        return Objection::Full;
    if (player.lv < guild.lvclaim)
        return Objection::Level;
    return player.fight < guild.fightclaim ? Objection::Power : Objection::None;
}

std::string BoxStates(std::string_view flags, std::string_view needed, int32_t count)
{
    const std::vector<int32_t> numbers = values::Numbers(needed);
    std::vector<std::string> states = values::Split(flags);
    for (size_t i = 0; i < states.size(); ++i) {
        if (states[i] == "1")
            states[i] = "2";
        else if (states[i] == "0" && i < numbers.size() && count >= numbers[i])
            states[i] = "1";
    }
    return values::Join(states);
}

}

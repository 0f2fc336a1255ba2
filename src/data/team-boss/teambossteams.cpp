#include "data/team-boss/teambossteams.h"

#include "platform/values/lists.h"

#include <fmt/format.h>

// A type with one digit needs no separator, because ReadInvitation then takes the last character for it.
std::string TeamBosses::Invitation(std::string_view room, std::string_view type)
{
    return fmt::format("{}{}{}", room, type.size() < 2 ? "" : "|", type);
}

std::pair<std::string, std::string> TeamBosses::ReadInvitation(std::string_view text)
{
    const std::vector<std::string> parts = values::Split(text, '|');
    if (parts.empty())
        return {};
    const std::string& room = parts[0];
    return parts.size() > 1 ? std::pair(room, parts[1]) : std::pair(room.substr(0, room.size() - 1), room.substr(room.size() - 1));
}

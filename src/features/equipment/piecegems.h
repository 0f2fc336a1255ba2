#pragma once

#include "platform/values/lists.h"

/// For the server: an award text of the gems that are set into a piece of equipment, such as "g_1003:1,g_1011:1". Whatever uses a piece up
/// gives them back.
inline std::string GemsOf(const json::object& piece)
{
    std::vector<std::string> gems;
    for (const std::string& socket : values::Split(piece.at("gem").as_string()))
        if (socket.size() > 1) // "0" is closed, "1" empty
            gems.push_back(fmt::format("g_{}:1", socket));
    return values::Join(gems);
}

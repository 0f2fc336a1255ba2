#pragma once

#include "platform/values/lists.h"

#include <fmt/format.h>

/// For the server: returns an award text with the gems that are set into a piece of equipment, such as "g_1003:1,g_1011:1".
inline std::string GemsOf(const json::object& piece)
{
    std::vector<std::string> gems;
    for (const std::string& socket : values::Split(piece.at("gem").as_string()))
        if (socket.size() > 1) // "0" is a locked slot, "1" an empty one
            gems.push_back(fmt::format("g_{}:1", socket));
    return values::Join(gems);
}

/// For the server: removes the gems from a piece that is about to be used up, and returns them like GemsOf(). The piece's row isn't deleted
/// at once, so the gems would exist twice otherwise.
inline std::string TakeGems(json::object& piece)
{
    std::string gems = GemsOf(piece);
    piece["gem"] = "0,0,0";
    return gems;
}

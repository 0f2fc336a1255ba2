#include "features/pvp/server/rivals.h"

#include "core/globaldata.h"
#include "servers/present.h"
#include "servers/roomguests.h"

json::object rivals::Nearest(server::Player& player, const json::object& params)
{
    const json::value* known = params.if_contains("known");
    const auto isKnown = [known](const server::Player& each) {
        return known && known->is_array()
            && std::ranges::find(known->get_array(), json::value(std::to_string(each.Uid()))) != known->get_array().end();
    };
    constexpr size_t choice = 5;
    server::Players all = server::ResidentsNear(player);
    std::erase_if(all, isKnown);
    if (all.empty())
        throw server::Refusal({ "There are no opponents right now.", "暂无可挑战的对手" });
    json::object card = all[player.Chance().Below(std::min(choice, all.size()))].get().Card();
    card.erase("fight");
    return card;
}

void rivals::Join(server::Player& player, const std::string& room, size_t count)
{
    constexpr size_t waves = 3; // More residents are sent than there are places, as some may be members of another team's room already.
    constexpr int32_t between = 3; // seconds between two waves
    server::Players all = server::ResidentsNear(player);
    const std::string lobby = "Matching" + GlobalData::I()->roomnetMatchingLobby();
    for (size_t i = 0; i < std::min(waves * count, all.size()); ++i)
        server::GoToRoom(all[i], player, { { .room = room, .lobby = lobby, .hesitation = between * int32_t(i / count) } });
}

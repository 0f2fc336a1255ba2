#include "features/pvp/server/rivals.h"

#include "servers/game.h"

server::Player& rivals::Nearest(server::Player& player)
{
    constexpr size_t choice = 5;
    server::Players all = player.Everybody();
    std::erase_if(all, [](server::Player& each) { return !each.IsResident(); });
    if (all.empty())
        throw server::Refusal("Nobody is here to fight.");
    const int64_t lv = player.Has("lv");
    std::ranges::stable_sort(all, {}, [lv](server::Player& each) { return std::abs(each.FirstLevel() - lv); });
    return all[player.Chance().Below(std::min(choice, all.size()))];
}

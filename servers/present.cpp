#include "servers/present.h"

#include "platform/values/members.h"

server::Players server::Present(Player& asking, const std::vector<int32_t>& uids)
{
    Players present;
    for (const int32_t uid : uids) {
        try {
            present.emplace_back(asking.Other(uid));
        } catch (const Refusal&) {
        }
    }
    return present;
}

int64_t server::LastVisit(const Player& player)
{
    const int64_t visited = values::LongIn(player.Notes("server"), "visited");
    return visited > 0 ? visited : player.DayZero();
}

int64_t server::LastSeen(const Player& player)
{
    if (player.IsHere())
        return player.Now();
    constexpr int64_t hour = 3600;
    return player.IsResident() ? player.Now() - hour * (1 + player.Uid() % 30) : values::LongIn(player.Record("user"), "timeLogin");
}

server::Players server::ResidentsNear(Player& player)
{
    Players residents = player.Everybody();
    std::erase_if(residents, [](const Player& each) { return !each.IsResident(); });
    std::ranges::stable_sort(residents, {}, [lv = player.Has("lv")](const Player& each) { return std::abs(each.FirstLevel() - lv); });
    return residents;
}

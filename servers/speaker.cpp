#include "servers/speaker.h"

#include "servers/game.h"

bool server::IsFlood(Player& player) { return !player.Pay(Budget::Lines); }

void server::RefuseFlood(Player& player)
{
    if (IsFlood(player))
        throw Refusal("That was too much at once. Wait a moment.");
}

bool server::MayAsk(Player& player, Player& other)
{
    return !other.HasRow("user_social_black", player.Uid(), "fid") && player.Pay(Budget::Questions, &other);
}

/// A comma in the name would shift all that follows it.
std::string server::Speaker(Player& player)
{
    constexpr int64_t zone = 8 * 3600, minute = 60, hour = 3600;
    std::string name = json::value_to<std::string>(player.Record("user")["name"]);
    for (size_t at = name.find(','); at != name.npos; at = name.find(',', at))
        name.replace(at, 1, "，");
    const int64_t now = player.Now() + zone;
    return fmt::format("{},{},<color=#D2B87DFF>{:02}:{:02}</color>,{},p_{}:0,{},{},{}", name, player.Has("lv"), now / hour % 24,
        now / minute % 60, player.Uid(), player.Has("roleId"), player.Has("vip"), name, player.Coat());
}

#include "servers/speaker.h"

#include "servers/game.h"
#include "platform/values/members.h"

bool server::IsFlood(Player& player)
{
    constexpr int64_t seconds = 10;
    constexpr size_t most = 20;
    json::value& times = player.Notes("speaker")["times"]; // outlives the connection
    json::array& sent = values::AsList(times);
    const auto isOver = [&](const json::value& time) { return std::abs(player.Now() - time.as_int64()) >= seconds; };
    while (!sent.empty() && isOver(sent.front()))
        sent.erase(sent.begin());
    if (sent.size() >= most)
        return true;
    sent.emplace_back(player.Now());
    return false;
}

void server::RefuseFlood(Player& player)
{
    if (IsFlood(player))
        throw Refusal("That was too much at once. Wait a moment.");
}

bool server::MayAsk(Player& player, Player& other)
{
    constexpr int64_t pause = 10;
    if (other.HasRow("user_social_black", player.Uid(), "fid"))
        return false;
    json::object& asked = values::AsObject(player.Notes("speaker")["asked"]); // outlives the connection
    const auto isRecent = [&](const json::value& time) { return std::abs(player.Now() - time.as_int64()) < pause; };
    json::object recent;
    for (const auto& [uid, time] : asked)
        if (isRecent(time))
            recent[uid] = time;
    const bool isFirst = recent.emplace(std::to_string(other.Uid()), player.Now()).second;
    asked = std::move(recent);
    return isFirst;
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

#include "servers/speaker.h"

#include "data/chat-mail/chatsender.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/people.h"
#include "servers/residents.h"

/// Shows a line with a link in the world chat of those `readers` who are online.
void server::CallInChat(Player& player, const Players& readers, int32_t jump, const json::value& prote,
    const std::function<std::string(const Player& reader)>& words)
{
    const std::string name = Speaker(player);
    for (Player& each : readers)
        if (&each != &player && each.IsHere())
            each.Push("sig_boUser",
                { { "name", name }, { "msg", words(each) }, { "jump", jump }, { "prote", prote }, { "uid", player.Uid() },
                    { "sigType", "Chat" }, { "ChatType", "worldChat" } });
}

bool server::IsFlood(Player& player, const std::string& audience)
{
    return !(audience.empty() ? player.Pay(Budget::Lines) : player.PayToSpeak(audience));
}

std::string server::GuildOf(Player& player) { return fmt::format("guild {}", player.Has("gid")); }

std::string server::ReaderOf(Player& player, int64_t uid)
{
    return uid == 0 || social::AreFriends(player, int32_t(uid)) ? "" : fmt::format("strangers of {}", uid);
}

void server::RefuseFlood(Player& player, const std::string& audience)
{
    if (IsFlood(player, audience))
        throw Refusal({ "That was too much at once. Wait a moment.", "发送过于频繁，请稍候" });
}

bool server::HasBlocked(const Player& player, int64_t uid) { return player.HasRow("user_social_black", uid, "fid"); }

bool server::MayAsk(Player& player, Player& other)
{
    if (HasBlocked(other, player.Uid()) || !player.Pay(Budget::Questions, &other))
        return false;
    return social::AreFriends(other, player.Uid()) || other.Pay(Budget::Questions, &other); // all strangers share this limit
}

void server::KeepSome(json::array& list, json::object entry, Nearness nearness, size_t most)
{
    entry["near"] = int64_t(nearness);
    list.push_back(std::move(entry));
    if (list.size() <= most)
        return;
    const auto nearnessOf = [](const json::value& each) { return values::LongIn(each.as_object(), "near"); };
    auto last = list.begin();
    for (auto each = list.begin(); each != list.end(); ++each)
        if (nearnessOf(*each) <= nearnessOf(*last))
            last = each;
    list.erase(last);
}

server::Nearness server::NearnessOf(const Player& player, const Player& other)
{
    const auto guildOf = [](const Player& of) { return values::LongIn(of.All().at("user").as_object(), "gid"); };
    if (social::AreFriends(player, other.Uid()))
        return Nearness::Friend;
    if (guildOf(player) > 0 && guildOf(player) == guildOf(other))
        return Nearness::GuildMate;
    const std::vector<int32_t> friends = social::FriendsOf(player);
    const std::set<int32_t> known(friends.begin(), friends.end());
    // residents (players whom the server plays) don't count, because they accept everybody's friend requests
    const auto isCommon = [&known](int32_t uid) { return !IsResident(uid) && known.contains(uid); };
    return std::ranges::any_of(social::FriendsOf(other), isCommon) ? Nearness::FriendOfFriends : Nearness::Stranger;
}

std::string server::Speaker(Player& player)
{
    constexpr int64_t minute = 60, hour = 3600;
    const int64_t now = player.TimeOfDay();
    return ChatSender { .name = json::value_to<std::string>(player.Record("user")["name"]),
        .time = fmt::format("{:02}:{:02}", now / hour, now / minute % 60),
        .lv = int32_t(player.Has("lv")),
        .uid = player.Uid(),
        .vip = int32_t(player.Has("vip")),
        .coat = player.Coat(),
        .head = fmt::format("p_{}:0", player.Has("roleId")) }
        .Write();
}

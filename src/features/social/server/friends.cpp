#include "core/gameconfig.h"
#include "data/dots/redtype.h"
#include "data/player/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"
#include "servers/levels.h"
#include "servers/people.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/speaker.h"

#include <boost/algorithm/string.hpp>

// The server's part of friendships, friend requests, gifts of stamina, and lists of blocked players.

namespace {

using server::Player;

constexpr int64_t sendsADay = 20, gift = 5; // `gift` is the stamina in one gift
constexpr int64_t keptFor = 7 * 86'400; // the time in seconds after which a gift expires

/// Returns the notices of one kind that wait for a player. Each one has an "id".
json::array& Waiting(Player& player, std::string_view kind) { return values::AsList(player.Notes("social")[kind]); }
const json::array& Waiting(const Player& player, std::string_view kind) { return values::RowsIn(player.Notes("social"), kind); }

/// Gives a notice the next id and the present time.
json::object Numbered(Player& player, json::object notice)
{
    json::value& last = player.Notes("social")["last"];
    last = last.is_int64() ? last.get_int64() + 1 : int64_t(1);
    notice["id"] = last;
    notice["time"] = player.Now();
    return notice;
}

/// Lets the player's client show a red dot for a new notice.
void TellNotice(Player& player) { player.Push("sig_boUser", { { "sigType", "SocialApply" } }); }

/// Adds a notice to one of the player's lists, and tells the client.
void Notify(Player& player, std::string_view kind, json::object notice)
{
    notice = Numbered(player, std::move(notice)); // Numbered must be called first, as it can invalidate references to the lists.
    Waiting(player, kind).push_back(std::move(notice));
    TellNotice(player);
}

/// Adds a notice that any player may send, and returns its id. The client shows only eight notices: invitations first, then requests in the
/// order of their ids. So that strangers can't fill the list, only a few invitations are stored, and the requests of strangers get higher
/// ids.
int64_t NotifyFrom(const Player& sender, Player& player, std::string_view kind, json::object notice)
{
    constexpr int64_t strangers = 1'000'000'000;
    constexpr size_t mostInvitations = 4;
    const server::Nearness nearness = server::NearnessOf(player, sender);
    notice = Numbered(player, std::move(notice));
    const int64_t id = notice["id"].get_int64() + (nearness == server::Nearness::Stranger ? strangers : 0);
    notice["id"] = id;
    if (kind == "invitations")
        server::KeepSome(Waiting(player, kind), std::move(notice), nearness, mostInvitations);
    else
        Waiting(player, kind).push_back(std::move(notice));
    TellNotice(player);
    return id;
}

std::string Text(const json::object& params, std::string_view key) { return values::TextForm(params.at(key)); }
/// Returns a text from the player's social record.
std::string Social(Player& player, const char* key) { return json::value_to<std::string>(player.Record("user_social")[key]); }

/// Removes the notices with these ids from the list, and returns them.
std::vector<json::object> TakeOut(Player& player, std::string_view kind, const std::string& ids)
{
    std::vector<json::object> taken;
    json::array left;
    for (const json::value& notice : Waiting(player, kind)) {
        if (values::NamesId(ids, notice.at("id").to_number<int32_t>()))
            taken.push_back(notice.as_object());
        else
            left.push_back(notice);
    }
    Waiting(player, kind) = std::move(left);
    return taken;
}

/// Lets the player's client reload friends and notices, if the window is open. Unlike TellNotice, this causes no red dot.
void TellChange(Player& player) { player.Push("sig_boUser", { { "sigType", "SocialGone" } }); }

/// Removes the notices of one kind that concern a player. `who` is the key under which a notice stores that player's id.
void Forget(Player& player, std::string_view kind, const char* who, int64_t uid)
{
    if (values::EraseIf(Waiting(player, kind), [&](const json::value& notice) { return notice.at(who) == uid; }) > 0)
        TellChange(player);
}

// ---- Lists ----

bool IsOver(const Player& player, const json::value& gift) { return gift.at("time").to_number<int64_t>() + keptFor <= player.Now(); }

void RemoveExpiredGifts(Player& player)
{
    values::EraseIf(Waiting(player, "gifts"), [&](const json::value& gift) { return IsOver(player, gift); });
}

/// Returns a part of a reply: the notices of one kind, and the data of the players in them.
json::object NoticesOf(Player& player, std::string_view kind, const char* key, const char* who)
{
    if (kind == "gifts")
        RemoveExpiredGifts(player);
    std::vector<int32_t> uids;
    json::array rows = Waiting(player, kind);
    for (json::value& row : rows) {
        uids.push_back(row.at(who).to_number<int32_t>());
        // For gifts, "passtime" is when they expire; for all other notices, how many seconds ago they were sent.
        row.as_object()["passtime"]
            = kind == "gifts" ? row.at("time").to_number<int64_t>() + keptFor : player.Now() - row.at("time").to_number<int64_t>();
    }
    return { { key, std::move(rows) }, { "noticeInfo", social::Briefs(player, uids) } };
}

server::Players FriendsOf(Player& player) { return server::Present(player, social::FriendsOf(player)); }

/// Returns the highest number of friends that a player can have. Residents (simulated players) have no limit, so that every player can find
/// friends.
int64_t Limit(const Player& player)
{
    if (player.IsResident())
        return std::numeric_limits<int32_t>::max();
    const auto row = server::RightsOf(player);
    return row && row->friendLimit > 0 ? row->friendLimit : 50;
}

/// Returns the player's friends, and the limits for friends and for gifts of stamina.
json::object Friends(Player& player)
{
    return { { "socialFriends", social::Briefs(player, social::FriendsOf(player)) }, { "SEND_ACTION_MAX", sendsADay },
        { "ACCEPT_ACTION_MAX", sendsADay }, { "DEFAULT_NUMBEROF_FRIENDS", Limit(player) } };
}

/// Returns random players as suggestions. Excludes friends, blocked players, and players who have already sent a friend request.
json::object Strangers(Player& player, int64_t count)
{
    const auto hasAsked = [&](int32_t uid) {
        return std::ranges::any_of(Waiting(player, "asks"), [uid](const json::value& ask) { return ask.at("apply_id") == uid; });
    };
    server::Players strangers = player.Everybody();
    std::erase_if(strangers, [&](const Player& each) {
        return &each == &player || social::AreFriends(player, each.Uid()) || server::HasBlocked(player, each.Uid()) || hasAsked(each.Uid());
    });
    for (size_t i = strangers.size(); i > 1; --i)
        std::swap(strangers[i - 1], strangers[player.Chance().Below(i)]);
    json::array people;
    for (size_t i = 0; i < std::min(strangers.size(), size_t(std::clamp<int64_t>(count, 0, 20))); ++i)
        people.push_back(social::Brief(strangers[i]));
    return { { "socialRandUsers", std::move(people) } };
}

/// Returns the players whom this player has blocked. In these rows, `fid` is the blocked player and `uid` the one who blocks.
json::array Blacks(Player& player)
{
    json::array list;
    for (const json::value& row : player.Rows("user_social_black"))
        for (json::value& black : social::Briefs(player, { row.at("fid").to_number<int32_t>() })) {
            json::object& shown = black.as_object();
            shown["fid"] = json::value(shown["uid"]);
            shown["uid"] = player.Uid();
            shown["id"] = row.at("id");
            shown["time"] = row.at("time");
            list.push_back(std::move(black));
        }
    return list;
}

/// Returns everything that the window with friends shows.
json::object Everything(Player& player, const json::object&)
{
    return { { "user_social", player.Record("user_social") }, { "friends", Friends(player) },
        { "askForList", NoticesOf(player, "asks", "uApplyforNotice", "apply_id") },
        { "actionNotice", NoticesOf(player, "gifts", "uActionNotice", "fid") },
        { "actionApply", NoticesOf(player, "wishes", "uActionApply", "fid") },
        { "guildApply", NoticesOf(player, "invitations", "uGuildApply", "fid") }, { "randUsers", Strangers(player, 8) },
        { "blacks", Blacks(player) }, { "ACCEPT_ACTION_MAX", sendsADay } };
}

/// Searches for a player by id or name. Upper and lower case are distinguished only if several names match.
json::object Search(Player& player, const json::object& params)
{
    const std::string key(values::Trimmed(Text(params, "keys")));
    std::array<int32_t, 3> found {}; // the ids found by id, by the exact name, and by the name in upper or lower case
    for (const auto& [uid, name] : player.Names()) {
        const bool hasLength = name.size() == key.size(); // a quick test first, as there may be thousands of names
        const bool fits[] { std::to_string(uid) == key, name == key, hasLength && boost::algorithm::iequals(name, key) };
        const auto first = std::ranges::find(fits, true);
        if (uid != player.Uid() && first != std::end(fits))
            found.at(size_t(first - fits)) = int32_t(uid);
    }
    const auto best = std::ranges::find_if(found, std::identity(), [](int32_t uid) { return uid != 0; });
    return best == found.end() ? json::object() : json::object { { "socialRandUsers", social::Briefs(player, { *best }) } };
}

// ---- Friendship ----

bool HasRoom(Player& player) { return std::ssize(social::FriendsOf(player)) < Limit(player); }

/// Sends a friend request to another player, unless an earlier one still waits.
json::object AskFor(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("fid"));
    if (&other == &player || social::AreFriends(player, other.Uid()))
        throw server::Refusal({ "You are friends already.", "你们已是好友" });
    if (server::HasBlocked(player, other.Uid()))
        throw server::Refusal({ "You have blocked this player.", "你已拉黑该玩家" });
    if (!HasRoom(player))
        throw server::Refusal({ "You have no room for more friends.", "好友数量已达上限" });
    if (server::HasBlocked(other, player.Uid()))
        return {}; // The reply is the same as always, so that nobody notices being blocked.
    const json::array& asks = Waiting(other, "asks");
    const auto asked = std::ranges::find_if(asks, [&](const json::value& ask) { return ask.at("apply_id") == player.Uid(); });
    if (asked == asks.end())
        server::RefuseFlood(player, server::ReaderOf(player, other.Uid()));
    const int64_t id = asked != asks.end() ? asked->at("id").to_number<int64_t>()
                                           : NotifyFrom(player, other, "asks", { { "apply_id", player.Uid() }, { "obj_id", other.Uid() } });
    if (other.IsResident())
        other.Later(4, "Social.AskForPass", { { "id", std::to_string(id) } });
    return {};
}

/// Accepts friend requests, unless one of the players has no room for another friend.
json::object Accept(Player& player, const json::object& params)
{
    const std::string ids = Text(params, "id");
    const auto isLost
        = [&](const json::value& ask) { return server::Present(player, { ask.at("apply_id").to_number<int32_t>() }).empty(); };
    values::EraseIf(Waiting(player, "asks"), isLost);
    for (const json::value& ask : Waiting(player, "asks"))
        if (values::NamesId(ids, ask.at("id").to_number<int32_t>()) && !(HasRoom(player) && HasRoom(player.Other(ask.at("apply_id")))))
            return { { "frimax", 1 } };
    const std::vector<json::object> asks = TakeOut(player, "asks", ids);
    if (asks.empty())
        throw server::Refusal({ "That request has expired.", "该申请已失效" });
    std::vector<int32_t> added;
    for (const json::object& ask : asks) {
        Player& other = player.Other(ask.at("apply_id"));
        social::MakeFriends(player, other);
        TellChange(other);
        // The other player may have received a request from this one, which is settled now.
        Forget(other, "asks", "apply_id", player.Uid());
        added.push_back(other.Uid());
        if (player.IsResident())
            player.Later(2, "Chat.privateChat",
                { { "fid", std::to_string(other.Uid()) }, { "name", "" },
                    { "msg", server::Say({ "Good to have you as a friend!", "很高兴和你成为好友！" }) } });
    }
    return { { "addid", values::Join(added) }, { "user_social", player.Record("user_social") } };
}

/// Declines friend requests.
json::object Decline(Player& player, const json::object& params)
{
    TakeOut(player, "asks", Text(params, "id"));
    return { { "delids", Text(params, "id") } };
}

/// Ends the friendship of two players, if they are friends, and tells the other one's client.
void Part(Player& player, Player& other)
{
    if (social::AreFriends(player, other.Uid()))
        TellChange(other);
    social::EndFriendship(player, other);
}

/// Ends a friendship at the player's request.
json::object Leave(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("fid"));
    Part(player, other);
    Forget(player, "wishes", "fid", other.Uid()); // only friends can give each other stamina
    Forget(other, "wishes", "fid", player.Uid());
    return { { "delid", std::to_string(other.Uid()) }, { "user_social", player.Record("user_social") } };
}

/// Blocks another player. This ends their friendship and deletes all requests between them.
json::object AddBlack(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("fid"));
    if (&other == &player)
        throw server::Refusal({ "That is you.", "不能对自己进行此操作" });
    Part(player, other);
    for (const auto& [kind, who] : { std::pair("asks", "apply_id"), { "wishes", "fid" }, { "invitations", "fid" } }) {
        Forget(player, kind, who, other.Uid());
        Forget(other, kind, who, player.Uid()); // Otherwise the players could become friends by accepting an old request.
    }
    if (!server::HasBlocked(player, other.Uid())) {
        if (std::ssize(Blacks(player)) >= values::LongIn(player.Record("baseInit"), "blackNum")) // the page shows the same numbers
            throw server::Refusal({ "You can't block any more players. Unblock somebody first.", "黑名单已满，请先移出其他玩家" });
        player.Add("user_social_black", { { "fid", other.Uid() }, { "time", player.Now() } });
        player.Add("socialBlack", { { "fid", other.Uid() } });
    }
    const json::array all = Blacks(player);
    return { { "blacks", all.back() }, { "user_social_black", all }, { "user_social", player.Record("user_social") } };
}

/// Ends the blocking of a player.
json::object RemoveBlack(Player& player, const json::object& params)
{
    const int64_t uid = values::ParsedLong(params.at("fid"));
    player.Remove("user_social_black", uid, "fid");
    player.Remove("socialBlack", uid, "fid");
    return { { "user_social_black", Blacks(player) }, { "socialBlack", json::array { json::object { { "fid", uid }, { "remove", 1 } } } } };
}

// ---- Stamina ----

/// Adds a gift of stamina from another player.
void GiftFrom(Player& player, Player& from)
{
    Notify(player, "gifts",
        { { "fid", from.Uid() }, { "fName", from.Record("user")["name"] }, { "lv", from.Has("lv") },
            { "formation", std::to_string(from.Has("roleId")) } });
}

/// Gives stamina to the named friends who haven't got any today. For each of them, the player receives a point of stamina and a point of
/// friendship.
json::object GiveAction(Player& player, const json::object& params)
{
    json::object& social = player.Record("user_social");
    int64_t given = 0;
    std::vector<int32_t> fids = social::FriendsOf(player); // Only the named friends are loaded, since a resident may have thousands.
    std::erase_if(fids, [named = Text(params, "fids")](int32_t fid) { return !values::NamesId(named, fid); });
    const server::Players friends = server::Present(player, fids);
    if (friends.empty())
        throw server::Refusal({ "You are no longer friends.", "你们已不是好友" });
    for (Player& other : friends) {
        const int32_t fid = other.Uid();
        const std::string sent = Social(player, "sendids");
        const int64_t left = social["send_action"].to_number<int64_t>();
        if (values::NamesId(sent, fid) || (left < 1 && !player.IsResident()))
            continue;
        social["send_action"] = std::max<int64_t>(0, left - 1);
        social["sendids"] = sent.empty() ? std::to_string(fid) : fmt::format("{},{}", sent, fid);
        if (other.IsResident()) // Residents need no stamina themselves, but send some back.
            other.Later(5, "Social.giveAction", { { "fids", std::to_string(player.Uid()) } });
        else
            GiftFrom(other, player);
        for (json::value& asked : Waiting(player, "wishes"))
            if (asked.at("fid") == fid)
                asked.as_object()["isGive"] = true;
        ++given;
    }
    if (given == 0)
        throw server::Refusal({ "You have given to all your friends today.", "今日已全部赠送" });
    player.Give(fmt::format("love:{}", given));
    return { { "user_social", social }, { "addWards", player.Give(fmt::format("action:{}", given)) } };
}

/// Asks all friends who haven't given any stamina today to do so. Residents answer by themselves. A second request within a minute has no
/// effect.
json::object AskForAction(Player& player, const json::object&)
{
    constexpr int64_t patience = 60;
    const server::Players friends = FriendsOf(player);
    if (friends.empty())
        throw server::Refusal({ "You have no friends yet.", "还没有好友" });
    json::object& notes = player.Notes("social");
    if (std::abs(player.Now() - values::LongIn(notes, "asked")) < patience)
        return {};
    notes["asked"] = player.Now();
    for (Player& other : friends) {
        if (values::NamesId(Social(other, "sendids"), player.Uid()))
            continue;
        if (other.IsResident()) {
            other.Later(4, "Social.giveAction", { { "fids", std::to_string(player.Uid()) } });
            continue;
        }
        Forget(other, "wishes", "fid", player.Uid());
        Notify(other, "wishes",
            { { "fid", player.Uid() }, { "fName", player.Record("user")["name"] }, { "lv", player.Has("lv") }, { "isGive", false },
                { "formation", std::to_string(player.Has("roleId")) } });
    }
    return {};
}

/// Takes the stamina that friends have given, up to the limit of the day.
json::object TakeGifts(Player& player, const json::object& params)
{
    json::object& social = player.Record("user_social");
    std::vector<std::string> ids = values::Split(Text(params, "ids"));
    ids.resize(std::min(ids.size(), size_t(std::max<int64_t>(0, social["accept_action"].to_number<int64_t>()))));
    const auto taken = int64_t(TakeOut(player, "gifts", values::Join(ids)).size());
    if (taken == 0)
        throw server::Refusal({ "There is nothing left to take today.", "今日没有可领取的内容了" });
    social["accept_action"] = social["accept_action"].to_number<int64_t>() - taken;
    player.Give(fmt::format("love:{}", taken));
    return { { "delId", values::Join(ids) }, { "user_social", social },
        { "addWards", player.Give(fmt::format("action:{}", gift * taken)) } };
}

// ---- Guilds ----

/// Invites another player into the player's guild. Residents accept after some seconds.
json::object Invite(Player& player, const json::object& params)
{
    if (player.Has("gid") < 1)
        throw server::Refusal({ "Join a guild first.", "请先加入公会" });
    Player& other = player.Other(params.at("fid"));
    if (other.Has("gid") > 0)
        throw server::Refusal({ "That player has a guild already.", "该玩家已加入公会" });
    const auto isSame = [&](const json::value& each) { return each.at("fid") == player.Uid() && each.at("gid") == player.Has("gid"); };
    if (server::HasBlocked(other, player.Uid()))
        return {}; // the usual reply, so that nobody notices being blocked
    if (std::ranges::none_of(Waiting(other, "invitations"), isSame)) { // no second invitation to the same guild
        server::RefuseFlood(player, server::ReaderOf(player, other.Uid()));
        Forget(other, "invitations", "fid", player.Uid());
        NotifyFrom(player, other, "invitations", { { "fid", player.Uid() }, { "uid", 0 }, { "gid", player.Has("gid") }, { "tid", 0 } });
    }
    if (other.IsResident())
        other.Later(5, "Social.handleInvite", { { "fid", player.Uid() }, { "type", 0 } });
    return {};
}

/// Answers a guild's invitation; `type` 0 accepts it. The guild's server code handles the deed "accept guild": it admits the player, asks
/// the guild's leaders, or refuses.
json::object AnswerInvitation(Player& player, const json::object& params)
{
    const int64_t fid = values::ParsedLong(params.at("fid"));
    const json::array& invitations = Waiting(player, "invitations");
    const auto found = std::ranges::find_if(invitations, [fid](const json::value& each) { return each.at("fid") == fid; });
    if (found == invitations.end())
        throw server::Refusal({ "There is no such invitation any more.", "该邀请已失效" });
    const int64_t gid = values::ParsedLong(found->at("gid"));
    Forget(player, "invitations", "fid", fid);
    if (values::ParsedInt(params.at("type")) != 0)
        return {};
    player.Did("accept guild", 1, gid);
    if (player.Has("gid") > 0)
        return {};
    return { { "activeCodeInfo",
        server::Say({ "The guild's leaders have been asked whether you may join.", "已向公会管理者提交你的入会申请。" }) } };
}

/// Deletes all invitations when the player's guild has changed.
const server::Watch joined("guild changes", [](Player& player, const server::Deed&) {
    if (!std::exchange(Waiting(player, "invitations"), json::array()).empty())
        TellChange(player);
});

/// Deletes the invitations to a guild that was dissolved.
const server::Watch dissolved("dissolve guild", [](Player& player, const server::Deed& deed) {
    for (Player& each : player.Everybody()) {
        const auto isThis = [&](const json::value& invitation) { return invitation.at("gid") == deed.id; };
        if (std::ranges::any_of(Waiting(std::as_const(each), "invitations"), isThis))
            Forget(each, "invitations", "gid", deed.id);
    }
});

// ---- Red dots ----

using RedMessage::RedType;

const server::Red requests(RedType::FriendApply, [](const Player& player) { return !Waiting(player, "asks").empty(); });
const server::Red gifts(RedType::FriendAction, [](const Player& player) {
    const auto isFresh = [&](const json::value& gift) { return !IsOver(player, gift); };
    return values::LongIn(player.Record("user_social"), "accept_action") > 0 && std::ranges::any_of(Waiting(player, "gifts"), isFresh);
});

/// Returns the number of friend requests, guild invitations, and requests for stamina that the player can still answer.
const server::News notices(RedMessage::RedNodeType::Social, [](Player& player) -> int64_t {
    const Player& known = player;
    const bool canGive = values::LongIn(known.Record("user_social"), "send_action") > 0;
    const auto isOpen = [canGive](const json::value& wish) { return canGive && wish.at("isGive") == false; };
    return std::ssize(Waiting(known, "asks")) + std::ssize(Waiting(known, "invitations"))
        + std::ranges::count_if(Waiting(known, "wishes"), isOpen);
});

const server::Answers answers { { "Social.Get", "", Everything },
    { "Social.getFriends", "", [](Player& player, const json::object&) { return Friends(player); } },
    { "Social.getMakeFriendNotice", "",
        [](Player& player, const json::object&) { return NoticesOf(player, "asks", "uApplyforNotice", "apply_id"); } },
    { "Social.getActionNotice", "",
        [](Player& player, const json::object&) { return NoticesOf(player, "gifts", "uActionNotice", "fid"); } },
    { "Social.getRandUsers", "num number",
        [](Player& player, const json::object& params) { return Strangers(player, values::ParsedLong(params.at("num"))); } },
    { "Social.Search", "keys text", Search }, { "Social.makeFriendAskFor", "fid player", AskFor },
    { "Social.AskForPass", "id ids", Accept }, { "Social.AskForCancel", "id ids", Decline }, { "Social.DelFriend", "fid player", Leave },
    { "Social.IsFriend", "fid number",
        [](Player& player, const json::object& params) -> json::object {
            return { { "is", social::AreFriends(player, int32_t(values::ParsedLong(params.at("fid")))) } };
        } },
    { "Social.addBlack", "fid player", AddBlack }, { "Social.removeBlack", "fid number", RemoveBlack },
    { "Social.giveAction", "fids ids", GiveAction }, { "Social.AskForAction", "", AskForAction },
    { "Social.getActionGift", "ids ids", TakeGifts }, { "Social.guildInvite", "fid player", Invite },
    { "Social.handleInvite", "fid number, type number", AnswerInvitation } };

// ---- Initial values, and each new day ----

/// Residents, who are played by the server. Players who begin with some progress already know them.
constexpr int32_t Corvo = 200'001, Wren = 200'002, Tamsin = 200'006, Odalys = 200'008;

/// Resets the daily limits for stamina and flowers.
void BeginDay(Player& player)
{
    json::object& social = player.Record("user_social");
    social["send_action"] = sendsADay;
    social["accept_action"] = sendsADay;
    social["send_flower"] = GameConfig::SOCIAl_SEND_FLOWER_NUMMAX;
    social["sendids"] = "";
    social["sendflowerfids"] = "";
    social["flowerNum"] = 0;
    social["flowerNum9"] = 0;
}

/// Creates a new player's social record. Players who begin with some progress have friends, gifts and friend requests already.
const server::Share share("social", [](Player& player) {
    player.Record("user_social") = { { "fids", "" }, { "waterNum", 3 }, { "firstVisitNum", 1 }, { "rankid", 0 }, { "isGet", false },
        { "fchat", "" }, { "SEND_ACTION_MAX", sendsADay }, { "ACCEPT_ACTION_MAX", sendsADay }, { "DEFAULT_NUMBEROF_FRIENDS", 0 } };
    BeginDay(player);
    if (player.IsResident() || !player.HasHeadStart())
        return;
    for (const int32_t uid : { Corvo, Wren }) {
        social::MakeFriends(player, player.Other(uid));
        GiftFrom(player, player.Other(uid));
    }
    for (const int32_t uid : { Tamsin, Odalys })
        Notify(player, "asks", { { "apply_id", uid }, { "obj_id", player.Uid() } });
});

/// Runs each day: deletes expired gifts, and lets residents send new ones to their friends.
const server::Daily morning("social", [](Player& player) {
    BeginDay(player);
    if (player.IsResident())
        return;
    RemoveExpiredGifts(player);
    for (Player& other : FriendsOf(player))
        if (other.IsResident())
            GiftFrom(player, other);
});

}

#include "core/gameconfig.h"
#include "data/chat-mail/chatsender.h"
#include "data/dots/redtype.h"
#include "features/chat-mail/server/smalltalk.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/residents.h"
#include "servers/speaker.h"

// The server's part of the chats: world, guild, and private. Residents (simulated players) answer.

namespace {

using server::Player;
using server::Speaker; // Returns the sender of a line from the server's records, so that nobody can write in another player's name.

/// Returns the text that a player wants to send, shortened and without line breaks, as two hundred of those would fill the screen.
std::string Said(const json::object& params)
{
    std::string msg(values::Utf16Prefix(values::TextIn(params, "msg"), LongestChatLine));
    std::ranges::replace_if(msg, [](char letter) { return letter == '\n' || letter == '\r' || letter == '\t'; }, ' ');
    return msg;
}

/// Adds a line to a list, and removes the oldest ones if there are more than `most`.
void Keep(json::array& lines, json::value line, size_t most)
{
    lines.push_back(std::move(line));
    while (lines.size() > most)
        lines.erase(lines.begin());
}

json::array& ListOf(json::object& owner, std::string_view key) { return values::AsList(owner[key]); }

// ---- The residents' lines ----

/// Returns one of these lines, chosen at random.
std::string OneOf(Player& resident, std::initializer_list<server::Words> lines)
{
    return server::Say(lines.begin()[resident.Chance().Below(lines.size())]);
}

/// Returns the answer of a resident, chosen by words in the message.
std::string Reply(Player& resident, const std::string& msg)
{
    const auto has = [&](const char* word) { return msg.find(word) != msg.npos; };
    if (has("?") || has("？"))
        return fmt::format(
            fmt::runtime(OneOf(resident,
                { { "I would ask at the lighthouse.", "去灯塔问问吧。" }, { "Good question. {} may know.", "好问题，{}也许知道。" },
                    { "Try the third stage once more, slowly.", "第三关再试一次，慢慢来。" } })),
            server::NameOf(resident, resident.Uid() == server::firstResident ? server::firstResident + 1 : server::firstResident));
    if (has("ello") || has("Hi") || has("你好")) // without the first letter, which may be a capital
        return OneOf(resident,
            { { "Hello! Mind the wet steps.", "你好！小心台阶湿滑。" }, { "Ahoy! /0000", "嗨，你好！/0000" },
                { "Good evening to you, too.", "晚上好！" } });
    if (has("hank") || has("谢"))
        return server::Say({ "Any time. /0003", "不客气。/0003" });
    return OneOf(resident,
        { { "That is what my aunt says, too.", "我姑姑也这么说。" }, { "The tide turns at nine. Come along!", "九点涨潮，一起来吧！" },
            { "I have seen stranger things out there. /0005", "海上比这更怪的我都见过。/0005" },
            { "Save some lamp oil for the way back.", "留点灯油回程用。" }, { "Ha! /0001", "哈！/0001" },
            { "Somebody write that down.", "谁来把这句记下来。" } });
}

/// Returns a random resident who is online and whom the player hasn't blocked, or null.
Player* Listener(Player& player)
{
    std::vector<Player*> here;
    for (Player& other : player.Everybody())
        if (other.IsResident() && other.IsHere() && !server::HasBlocked(player, other.Uid()))
            here.push_back(&other);
    return here.empty() ? nullptr : here[player.Chance().Below(here.size())];
}

// ---- The world chat ----

/// Adds a line to the world chat. Residents, who talk all day, fill less than half of it: the rest keeps what players have written.
void AddToWorld(Player& speaker, const json::object& line)
{
    constexpr ptrdiff_t ofResidents = GameConfig::CHAT_WORLD_NUM * 2 / 5;
    json::array& lines = ListOf(speaker.Shared("chat"), "world");
    Keep(lines, json::value(json::serialize(line)), GameConfig::CHAT_WORLD_NUM);
    const auto isResidents
        = [](const json::value& each) { return server::IsResident(values::LongIn(json::parse(each.as_string()).as_object(), "uid")); };
    while (speaker.IsResident() && std::ranges::count_if(lines, isResidents) > ofResidents)
        lines.erase(std::ranges::find_if(lines, isResidents));
}

/// Sends a message to all players. One of the residents may answer some seconds later.
json::object WorldChat(Player& player, const json::object& params)
{
    const bool isHorn = values::ParsedInt(params.at("isWorldTalk")) == 1;
    if (server::IsFlood(player, server::everybody))
        return { { "ChatErr", "0" } }; // too many messages in a short time
    if (isHorn && player.Has("i_1043") < 1)
        return { { "ChatErr", "1" } }; // the player has no horn
    if (isHorn)
        player.Take("i_1043:1");
    const std::string msg = Said(params);
    json::object line { { "name", Speaker(player) }, { "msg", msg }, { "jump", 0 }, { "prote", "" }, { "uid", player.Uid() } };
    AddToWorld(player, line);
    if (isHorn)
        line["horn"] = 1;
    line["sigType"] = "Chat";
    line["ChatType"] = "worldChat";
    player.PushToOthers("sig_boUser", line);
    if (Player* resident = player.IsResident() ? nullptr : Listener(player))
        resident->Later(3 + int64_t(player.Chance().Below(4)), "Chat.worldChat",
            { { "name", "" }, { "msg", Reply(*resident, msg) }, { "isWorldTalk", 0 } });
    return { { "msg", msg } };
}

/// Adds a line of a resident to the world chat. Nobody is notified, as players see it when they load the chat.
void AddWorldLine(Player& resident, const server::Words& words)
{
    const json::object line { { "name", Speaker(resident) }, { "msg", server::Say(words) }, { "jump", 0 }, { "prote", "" },
        { "uid", resident.Uid() } };
    AddToWorld(resident, line);
}

/// Has two residents talk in the world chat some minutes from now, unless that is already planned.
void PlanTalk(Player& anybody)
{
    constexpr int64_t soonest = 8 * 60, spread = 12 * 60;
    Player& first = anybody.Other(server::firstResident);
    if (!first.HasPutOff("Chat.getWorldChat"))
        first.Later(soonest + int64_t(first.Chance().Below(spread)), "Chat.getWorldChat");
}

/// Returns the number of the next talk of two residents, which decides what they say, and who they are.
int64_t NextTalk(Player& anybody)
{
    json::object& chat = anybody.Shared("chat");
    const int64_t number = values::LongIn(chat, "talks");
    chat["talks"] = number + 1;
    return number;
}

/// Has two residents talk if players are online, and plans the next talk. Where players have different languages, each one's has its turn.
/// `PlanTalk` calls this by a request of the first resident.
json::object TalkInPublic(Player& resident)
{
    PlanTalk(resident); // even if nobody hears this one: a client that connects again doesn't ask for the chat
    std::vector<Player*> speakers, listeners;
    for (Player& each : resident.Everybody())
        if (each.IsHere())
            (each.IsResident() ? speakers : listeners).push_back(&each);
    if (listeners.empty() || speakers.empty())
        return {};
    const int64_t talk = NextTalk(resident);
    const Player& listener = *listeners[size_t(talk) % listeners.size()];
    const auto say = [&](int64_t place, const server::Words& words) {
        speakers[size_t(2 * talk + place) % speakers.size()]->Later(
            1 + 8 * place, "Chat.worldChat", { { "msg", listener.Say(words) }, { "isWorldTalk", 0 } });
    };
    const auto [remark, answer] = SmallTalkOf(talk);
    say(0, remark);
    say(1, answer);
    return {};
}

/// Returns the latest lines of the world chat. If there are none yet, adds some lines of residents. On each later day, two of them have
/// talked. While players are online, more talks follow.
json::object WorldHistory(Player& player, const json::object&)
{
    if (player.IsResident())
        return TalkInPublic(player);
    const bool isFirst = ListOf(player.Shared("chat"), "world").empty();
    const bool isNewDay = std::exchange(player.Shared("chat")["day"], player.DayZero()) != player.DayZero();
    if (isFirst) {
        for (const auto& [uid, words] :
            { std::pair(200'005, server::Words { "Who left a crab in the bell tower?", "谁把螃蟹丢在钟楼里了？" }),
                std::pair(200'009, server::Words { "It wasn't me!", "不是我！" }),
                std::pair(200'002, server::Words { "Choir practice on the long pier tonight. /0013", "今晚在长堤排练合唱。/0013" }),
                std::pair(200'011, server::Words { "Selling nothing, just saying hello. /0000", "不卖东西，只来打个招呼。/0000" }) })
            AddWorldLine(player.Other(uid), words);
    } else if (isNewDay) {
        constexpr int32_t speakers = 11; // an odd number, so that not always the same two talk with each other
        const int64_t talk = NextTalk(player);
        const auto speaker
            = [&](int64_t place) -> Player& { return player.Other(server::firstResident + int32_t((2 * talk + place) % speakers)); };
        const auto [remark, answer] = SmallTalkOf(talk);
        AddWorldLine(speaker(0), remark);
        AddWorldLine(speaker(1), answer);
    }
    PlanTalk(player);
    return { { "worldchat", ListOf(player.Shared("chat"), "world") } };
}

// ---- The guild's chat ----

std::string GuildKey(int64_t gid) { return fmt::format("guild{}", gid); }
json::object& ChatOf(Player& anybody, int64_t gid) { return anybody.Shared("chat." + GuildKey(gid)); }

/// Returns the lines of the guild's chat. Each guild has its own list, since a list is saved as a whole. Versions before 2026-12-29 stored
/// them together with the world chat.
json::array& GuildLines(Player& player)
{
    json::object& own = ChatOf(player, player.Has("gid"));
    if (!own.contains("lines")) {
        const std::string key = GuildKey(player.Has("gid"));
        json::object& together = player.Shared("chat");
        const json::value* before = together.if_contains(key);
        own["lines"] = before ? *before : json::value(json::array());
        together.erase(key);
    }
    return ListOf(own, "lines");
}

/// Deletes the chat of a guild that was dissolved.
const server::Watch dissolved("dissolve guild", [](Player& player, const server::Deed& deed) { ChatOf(player, deed.id).clear(); });

/// Sends a message or a throw of the dice to the members of the player's guild. Some residents answer.
json::object GuildChat(Player& player, const json::object& params)
{
    if (player.Has("gid") < 1)
        throw server::Refusal({ "Join a guild first.", "请先加入公会" });
    const bool isDice = values::ParsedInt(params.at("isGuildTalk")) == 1;
    if (server::IsFlood(player, server::GuildOf(player)))
        return { { "ChatErr", "0" } };
    const std::string msg = isDice
        ? fmt::format(fmt::runtime(server::Say({ "rolls the dice: {}", "掷出了{}点" })), 1 + player.Chance().Below(100))
        : Said(params);
    json::object line { { "name", Speaker(player) }, { "msg", msg }, { "jump", 0 }, { "prote", "" }, { "uid", player.Uid() } };
    if (isDice)
        line["guildDice"] = 1;
    Keep(GuildLines(player), line, GameConfig::CHAT_GUILD_NUM);
    json::object push = line;
    push["sigType"] = "Chat";
    push["ChatType"] = "guildChat";
    for (Player& other : player.Everybody()) {
        if (&other == &player || other.Has("gid") != player.Has("gid"))
            continue;
        if (!other.IsHere()) {
            if (!other.IsResident() && !server::HasBlocked(other, player.Uid()))
                // This note is separate from the player's conversations, which would otherwise be copied for each line.
                other.Notes("missed")["guild"] = other.Has("gid");
            continue;
        }
        other.Push("sig_boUser", push);
        // Only the first two residents answer in the guild's chat.
        if (other.IsResident() && !player.IsResident() && !isDice && other.Uid() < server::firstResident + 2)
            other.Later(3 + other.Uid() % 3, "Chat.guildChat", { { "name", "" }, { "msg", Reply(other, msg) }, { "isGuildTalk", 0 } });
    }
    line.erase("uid");
    return line;
}

/// Returns the lines of the guild's chat, and the number of members who are online.
json::object GuildHistory(Player& player, const json::object&)
{
    int64_t here = 1;
    for (const Player& other : player.Everybody())
        here += &other != &player && other.IsHere() && other.Has("gid") == player.Has("gid");
    player.Notes("missed")["guild"] = 0;
    return { { "list", GuildLines(player) }, { "num", here } };
}

// ---- Private chats ----

/// Returns the player's private conversations: the lines, by the other player's id.
json::object& TalksOf(Player& player) { return values::AsObject(player.Notes("chat")["talks"]); }

/// Returns the data of the other player in a conversation.
json::object Partner(Player& other)
{
    return { { "userName", other.Record("user")["name"] }, { "lv", std::to_string(other.Has("lv")) },
        { "vip", std::to_string(other.Has("vip")) }, { "state", other.IsHere() ? 1 : 0 }, { "pet", other.Has("roleId") },
        { "channel", std::to_string(other.Uid()) }, { "dressid", std::to_string(other.Coat()) } };
}

/// Stores whether the player has closed a conversation. Its lines are kept, and a new line opens it again.
void SetClosed(Player& player, const std::string& uid, bool isClosed)
{
    json::object& social = player.Record("user_social");
    const json::value* before = social.if_contains("fchat");
    std::vector<std::string> closed = values::Split(before ? values::TextForm(*before) : "");
    std::erase(closed, uid);
    if (isClosed)
        closed.push_back(uid);
    if (const json::value after(values::Join(closed)); !before || *before != after)
        social["fchat"] = after;
}

// ---- Messages of the game itself, which players see as a conversation with the "Harbour office" ----

constexpr const char* office = "0"; // the id of this conversation, in place of a player's id

std::string OfficeName() { return server::Say({ "Harbour office", "港务处" }); }

/// Returns a line that the office has written.
json::object OfficeLine(std::string_view msg, int64_t time, bool isRead)
{
    return { { "name", OfficeName() }, { "msg", msg }, { "type", "1" }, { "channel", office }, { "time", time }, { "jump", 0 },
        { "isread", isRead ? "true" : "false" }, { "uid", office } };
}

/// Returns the data of the office with the same keys as Partner.
json::object Office()
{
    return { { "userName", OfficeName() }, { "lv", "1" }, { "vip", "0" }, { "state", 1 }, { "pet", 1001 }, { "channel", office },
        { "dressid", "0" } };
}

/// Stores a message to the office, which answers automatically after some seconds.
json::object WriteToOffice(Player& player, const json::object& params)
{
    Keep(ListOf(TalksOf(player), office),
        json::object { { "name", player.Record("user")["name"] }, { "msg", Said(params) }, { "type", "0" }, { "channel", office },
            { "time", player.Now() }, { "jump", 0 }, { "isread", "true" }, { "uid", std::to_string(player.Uid()) } },
        GameConfig::CHAT_PRIVATE_NUM);
    player.Later(3, "Chat.officeAnswer");
    return { { "time", player.Now() } };
}

/// Sends the automatic answer to a message for the office.
json::object AnswerOfOffice(Player& player, const json::object&)
{
    const json::object line = OfficeLine(server::Say({ "Thank you, but nobody reads messages here. For help, ask this world's host.",
                                             "谢谢，不过这里的留言没有人看。如需帮助，请联系服主。" }),
        player.Now(), /*isRead=*/false);
    Keep(ListOf(TalksOf(player), office), line, GameConfig::CHAT_PRIVATE_NUM);
    json::object push = Office();
    push["sigType"] = "Chat";
    push["ChatType"] = "privateChat";
    push["uid"] = 0;
    push["Chat"] = line;
    player.Push("sig_boUser", push);
    return {};
}

// ---- Private chats between players ----

/// Adds a line to the other player's conversation and sends it, unless the sender is blocked.
void Deliver(Player& player, Player& other, json::object line)
{
    if (server::HasBlocked(other, player.Uid()))
        return;
    const std::string me = std::to_string(player.Uid());
    line["type"] = "1";
    line["channel"] = me;
    line["isread"] = "false";
    Keep(ListOf(TalksOf(other), me), line, GameConfig::CHAT_PRIVATE_NUM);
    SetClosed(other, me, false);
    json::object push = Partner(player);
    push["sigType"] = "Chat";
    push["ChatType"] = "privateChat";
    push["uid"] = player.Uid();
    push["Chat"] = std::move(line);
    other.Push("sig_boUser", std::move(push));
}

/// Sends a private message. Without a text, only opens the conversation and returns it.
json::object Whisper(Player& player, const json::object& params)
{
    const std::string fid = values::TextIn(params, "fid");
    if (params.contains("msg"))
        server::RefuseFlood(player, server::ReaderOf(player, values::ParseLong(fid)));
    if (fid == office)
        return WriteToOffice(player, params);
    Player& other = player.Other(params.at("fid"));
    SetClosed(player, fid, false);
    if (!params.contains("msg")) { // Without a text, the request only opens the conversation.
        json::object talk = Partner(other);
        talk["Chat"] = ListOf(TalksOf(player), fid);
        return talk;
    }
    json::object line { { "name", player.Record("user")["name"] }, { "msg", Said(params) }, { "type", "0" }, { "channel", fid },
        { "time", player.Now() }, { "jump", 0 }, { "isread", "true" }, { "uid", std::to_string(player.Uid()) } };
    Keep(ListOf(TalksOf(player), fid), line, GameConfig::CHAT_PRIVATE_NUM);
    Deliver(player, other, std::move(line));
    const bool isHeard = other.IsHere() && !server::HasBlocked(other, player.Uid());
    if (isHeard && other.IsResident() && !player.IsResident())
        other.Later(3, "Chat.privateChat", { { "fid", player.Uid() }, { "name", "" }, { "msg", Reply(other, Said(params)) } });
    return { { "time", player.Now() } };
}

/// The page to which the link of a line leads: small numbers of flowers, large ones, or the notices about friends.
enum Link : int32_t { SmallFlowers = 1, LargeFlowers, Notices };

/// Sends another player a line about something that the player has done, such as sending flowers. If the last line is the same and hasn't
/// been read, nothing is sent.
void TellOf(Player& player, Player& other, const server::Words& words, Link link)
{
    const json::array& lines = ListOf(TalksOf(other), std::to_string(player.Uid()));
    const bool isKnown = !lines.empty() && lines.back().at("jump") == int32_t(link) && lines.back().at("isread") == "false";
    if (!other.IsResident() && !isKnown)
        Deliver(player, other,
            { { "name", player.Record("user")["name"] }, { "msg", other.Say(words) }, { "time", player.Now() }, { "jump", int32_t(link) },
                { "uid", std::to_string(player.Uid()) } });
}

/// Tells the receiver of flowers about them in a private line.
const server::Watch flowers("Social.giveFlower", [](Player& player, const server::Deed& deed) {
    const bool isLarge = values::ParsedInt(deed.request->at("id")) >= 3; // 99 flowers or more
    TellOf(player, player.Other(deed.request->at("fid")), { "I have sent you flowers.", "我送了你鲜花。" },
        isLarge ? LargeFlowers : SmallFlowers);
});
/// Tells a player about a friend request in a private line.
const server::Watch friendship("Social.makeFriendAskFor", [](Player& player, const server::Deed& deed) {
    TellOf(player, player.Other(deed.request->at("fid")), { "Shall we be friends?", "我们做好友吧？" }, Notices);
});

/// Returns the conversation with the office, which begins with a welcome.
json::object OfficeTalk(Player& player)
{
    const json::array& written = ListOf(TalksOf(player), office);
    const int64_t first = written.empty() ? player.DayZero() : written.front().at("time").to_number<int64_t>();
    json::array lines { OfficeLine(
        server::Say({ "Welcome! If somebody is unkind to you, tap their picture and choose \"Block\". Then they can't reach you any more.",
            "欢迎！如果有人对你不友善，点击对方的头像并选择“拉黑”，对方就不能再打扰你了。" }),
        std::min(first, player.DayZero()), /*isRead=*/true) };
    lines.insert(lines.end(), written.begin(), written.end());
    json::object talk = Office();
    talk["Chat"] = std::move(lines);
    return talk;
}

/// Returns all conversations of the player with their lines.
json::object Conversations(Player& player, const json::object&)
{
    json::array talks { OfficeTalk(player) };
    for (const auto& [uid, lines] : TalksOf(player)) {
        if (uid == office)
            continue;
        for (Player& partner : server::Present(player, { values::ParseInt(uid) })) {
            json::object talk = Partner(partner);
            talk["Chat"] = lines;
            talks.push_back(std::move(talk));
        }
    }
    return { { "Chat", std::move(talks) } };
}

/// Marks the lines of these conversations as read.
json::object MarkRead(Player& player, const json::object& params)
{
    for (const std::string& uid : values::Split(values::TextIn(params, "fid")))
        if (json::value* lines = TalksOf(player).if_contains(uid))
            for (json::value& line : lines->as_array())
                line.as_object()["isread"] = "true";
    return {};
}

/// Closes a conversation. Its lines count as read.
json::object CloseTalk(Player& player, const json::object& params)
{
    MarkRead(player, params);
    if (const std::string fid = values::TextIn(params, "fid"); fid == office || TalksOf(player).contains(fid))
        SetClosed(player, fid, true);
    return {};
}

// ---- Requests for testing the chat ----

/// Sends a test line in the player's name, but only to that player.
json::object TestLine(Player& player, const json::object& params, const char* type)
{
    player.Push("sig_boUser",
        { { "sigType", "Chat" }, { "ChatType", type }, { "name", Speaker(player) }, { "msg", Said(params) }, { "jump", 0 }, { "prote", "" },
            { "uid", player.Uid() } });
    return {};
}

json::object TestWorld(Player& player, const json::object& params) { return TestLine(player, params, "worldChat"); }
json::object TestNews(Player& player, const json::object& params) { return TestLine(player, params, "sysChat"); }
json::object TestWhisper(Player& player, const json::object& params)
{
    return Whisper(player, { { "fid", params.at("tuid") }, { "msg", params.at("msg") } });
}

const server::Answers answers { { "Chat.TestWorldChat", "msg text 1000", TestWorld },
    { "Chat.TestUserChat", "tuid player, msg text 1000", TestWhisper }, { "Chat.TestSysChat", "msg text 1000", TestNews },
    { "Chat.worldChat", "isWorldTalk 0-1, msg? text 1000", WorldChat }, { "Chat.getWorldChat", "", WorldHistory },
    { "Chat.guildChat", "isGuildTalk 0-1, msg? text 1000", GuildChat }, { "Chat.getGuildChat", "", GuildHistory },
    { "Chat.privateChat", "fid number, msg? text 1000", Whisper }, { "Chat.getPrivateChat", "", Conversations },
    { "Chat.refushStatue", "fid ids", MarkRead }, { "Chat.closeChat", "fid number", CloseTalk },
    { "Chat.officeAnswer", "", AnswerOfOffice } };

/// Returns the number of unread private lines, without those of the game itself and of blocked players.
const server::News whispers(RedMessage::RedNodeType::Chat, [](Player& player) -> int64_t {
    const json::value* talks = std::as_const(player).Notes("chat").if_contains("talks");
    const auto isNew = [](const json::value& line) { return line.at("isread") == "false"; };
    int64_t lines = 0;
    static const json::object none;
    for (const auto& [uid, talk] : talks ? talks->as_object() : none)
        if (uid != office && !server::HasBlocked(player, values::ParseLong(uid)))
            lines += std::ranges::count_if(talk.as_array(), isNew);
    return lines;
});

/// Returns whether somebody has written in the guild's chat while the player was offline.
const server::News guildLines(RedMessage::RedNodeType::Guild, [](Player& player) -> int64_t {
    return player.Has("gid") > 0 && values::LongIn(std::as_const(player).Notes("missed"), "guild") == player.Has("gid");
});

/// Players who begin in the middle of the game have an unread line from the resident Corvo.
const server::Share letter("chat-mail.talks", [](Player& player) {
    constexpr int32_t Corvo = server::firstResident;
    if (player.IsResident() || !player.HasHeadStart())
        return;
    ListOf(TalksOf(player), std::to_string(Corvo)) = { json::object { { "name", server::NameOf(player, Corvo) },
        { "msg", server::Say({ "Tide's in. Are you coming?", "涨潮了，你来吗？" }) }, { "type", "1" }, { "channel", std::to_string(Corvo) },
        { "time", player.Now() - 600 }, { "jump", 0 }, { "isread", "false" }, { "uid", std::to_string(Corvo) } } };
});

}

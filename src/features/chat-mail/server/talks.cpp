#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "servers/greeting.h"
#include "servers/speaker.h"

// What players say to the world, to their guild and to each other. Residents answer.

namespace {

using server::Player;
using server::Speaker; // nobody can speak in another's name

constexpr size_t worldLines = 50, talkLines = 20, longest = 200;

std::string Text(const json::object& wish, const char* key)
{
    const json::value* value = wish.if_contains(key);
    return value ? values::TextForm(*value) : "";
}

std::string Said(const json::object& wish) { return std::string(values::Utf16Prefix(Text(wish, "msg"), longest)); }

void Keep(json::array& lines, json::value line, size_t most)
{
    lines.push_back(std::move(line));
    while (lines.size() > most)
        lines.erase(lines.begin());
}

json::array& ListOf(json::object& owner, std::string_view key)
{
    json::value& list = owner[key];
    return list.is_array() ? list.get_array() : list.emplace_array();
}

/// Not more than one line in four seconds.
bool IsTooSoon(Player& player)
{
    constexpr int64_t pause = 4;
    json::value& last = player.Session("chat")["last"];
    const bool isTooSoon = last.is_int64() && player.Now() - last.get_int64() < pause;
    if (!isTooSoon)
        last = player.Now();
    return isTooSoon;
}

// ---- What residents say ----

const char* Reply(Player& resident, const std::string& msg)
{
    const auto has = [&](const char* word) { return msg.find(word) != msg.npos; };
    if (has("?") || has("？"))
        return std::array { "I would ask at the lighthouse.", "Good question. Corvo may know.",
            "Try the third stage once more, slowly." }[resident.Chance().Below(3)];
    if (has("ello") || has("Hi") || has("你好"))
        return std::array { "Hello! Mind the wet steps.", "Ahoy! /0000", "Good evening to you, too." }[resident.Chance().Below(3)];
    if (has("hank"))
        return "Any time. /0003";
    return std::array { "That is what my aunt says, too.", "The tide turns at nine. Come along!",
        "I have seen stranger things out there. /0005", "Save some lamp oil for the way back.", "Ha! /0001",
        "Somebody write that down." }[resident.Chance().Below(6)];
}

/// One of those who are here, or nobody.
Player* Listener(Player& player)
{
    std::vector<Player*> here;
    for (Player& other : player.Everybody())
        if (other.IsResident() && other.IsHere() && !player.HasRow("user_social_black", other.Uid(), "fid"))
            here.push_back(&other);
    return here.empty() ? nullptr : here[player.Chance().Below(here.size())];
}

// ---- The world ----

json::object WorldChat(Player& player, const json::object& wish)
{
    const bool isHorn = values::ParsedInt(wish.at("isWorldTalk")) == 1;
    if (!isHorn && !player.IsResident() && IsTooSoon(player))
        return { { "ChatErr", "0" } };
    if (isHorn && player.Has("i_1043") < 1)
        return { { "ChatErr", "1" } };
    if (isHorn)
        player.Take("i_1043:1");
    const std::string msg = Said(wish);
    json::object line { { "name", Speaker(player) }, { "msg", msg }, { "jump", 0 }, { "prote", "" }, { "uid", player.Uid() } };
    Keep(ListOf(player.Shared("chat"), "world"), json::value(json::serialize(line)), worldLines);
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

/// The harbour has never been silent.
json::object WorldHistory(Player& player, const json::object&)
{
    json::array& lines = ListOf(player.Shared("chat"), "world");
    if (lines.empty())
        for (const auto& [uid, msg] : { std::pair(200'005, "Who left a crab in the bell tower?"), std::pair(200'009, "It wasn't me!"),
                 std::pair(200'002, "Choir practice on the long pier tonight. /0013"),
                 std::pair(200'011, "Selling nothing, just saying hello. /0000") })
            lines.push_back(json::value(json::serialize(
                json::object { { "name", Speaker(player.Other(uid)) }, { "msg", msg }, { "jump", 0 }, { "prote", "" }, { "uid", uid } })));
    return { { "worldchat", lines } };
}

// ---- The guild ----

json::array& GuildLines(Player& player) { return ListOf(player.Shared("chat"), fmt::format("guild{}", player.Has("gid"))); }

json::object GuildChat(Player& player, const json::object& wish)
{
    if (player.Has("gid") < 1)
        throw server::Refusal("Join a guild first.");
    const bool isDice = values::ParsedInt(wish.at("isGuildTalk")) == 1;
    if (!isDice && !player.IsResident() && IsTooSoon(player))
        return { { "ChatErr", "0" } };
    const std::string msg = isDice ? fmt::format("rolls the dice: {}", 1 + player.Chance().Below(100)) : Said(wish);
    json::object line { { "name", Speaker(player) }, { "msg", msg }, { "jump", 0 }, { "prote", "" }, { "uid", player.Uid() } };
    if (isDice)
        line["guildDice"] = 1;
    Keep(GuildLines(player), line, worldLines);
    json::object push = line;
    push["sigType"] = "Chat";
    push["ChatType"] = "guildChat";
    for (Player& other : player.Everybody()) {
        if (&other == &player || !other.IsHere() || other.Has("gid") != player.Has("gid"))
            continue;
        other.Push("sig_boUser", push);
        if (other.IsResident() && !player.IsResident() && !isDice && other.Uid() <= 200'002)
            other.Later(3 + other.Uid() % 3, "Chat.guildChat", { { "name", "" }, { "msg", Reply(other, msg) }, { "isGuildTalk", 0 } });
    }
    line.erase("uid");
    return line;
}

// ---- Two players ----

json::object& TalksOf(Player& player)
{
    json::value& talks = player.Notes("chat")["talks"];
    return talks.is_object() ? talks.get_object() : talks.emplace_object();
}

/// The other player, as conversations show one.
json::object Partner(Player& other)
{
    return { { "userName", other.Record("user")["name"] }, { "lv", std::to_string(other.Has("lv")) },
        { "vip", std::to_string(other.Has("vip")) }, { "state", other.IsHere() ? 1 : 0 }, { "pet", other.Has("roleId") },
        { "channel", std::to_string(other.Uid()) }, { "dressid", std::to_string(other.Coat()) } };
}

/// Closed conversations are listed by their partners' uids. What was said stays, and a new line opens them again.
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

// ---- The harbour office, which is the game itself ----

constexpr const char* office = "0"; // its channel

json::object OfficeLine(std::string_view msg, int64_t time, bool isRead)
{
    return { { "name", "Harbour office" }, { "msg", msg }, { "type", "1" }, { "channel", office }, { "time", time }, { "jump", 0 },
        { "isread", isRead ? "true" : "false" }, { "uid", office } };
}

json::object Office()
{
    return { { "userName", "Harbour office" }, { "lv", "1" }, { "vip", "0" }, { "state", 1 }, { "pet", 1001 }, { "channel", office },
        { "dressid", "0" } };
}

json::object WriteToOffice(Player& player, const json::object& wish)
{
    Keep(ListOf(TalksOf(player), office),
        json::object { { "name", player.Record("user")["name"] }, { "msg", Said(wish) }, { "type", "0" }, { "channel", office },
            { "time", player.Now() }, { "jump", 0 }, { "isread", "true" }, { "uid", std::to_string(player.Uid()) } },
        talkLines);
    const json::value* language = wish.if_contains("lang");
    player.Later(3, "Chat.officeAnswer", language ? json::object { { "lang", *language } } : json::object());
    return { { "time", player.Now() } };
}

json::object AnswerOfOffice(Player& player, const json::object&)
{
    const json::object line = OfficeLine(server::Say({ "Thank you. Your message is in our book, and somebody will read it today.",
                                             "谢谢。您的留言已登记，今天会有人查阅。" }),
        player.Now(), false);
    Keep(ListOf(TalksOf(player), office), line, talkLines);
    json::object push = Office();
    push["sigType"] = "Chat";
    push["ChatType"] = "privateChat";
    push["uid"] = 0;
    push["Chat"] = line;
    player.Push("sig_boUser", push);
    return {};
}

// ---- Whispers ----

json::object Whisper(Player& player, const json::object& wish)
{
    const std::string fid = Text(wish, "fid");
    if (fid == office)
        return WriteToOffice(player, wish);
    Player& other = player.Other(wish.at("fid"));
    SetClosed(player, fid, false);
    if (!wish.contains("msg")) { // opens the conversation
        json::object talk = Partner(other);
        talk["Chat"] = ListOf(TalksOf(player), fid);
        return talk;
    }
    json::object line { { "name", player.Record("user")["name"] }, { "msg", Said(wish) }, { "type", "0" }, { "channel", fid },
        { "time", player.Now() }, { "jump", 0 }, { "isread", "true" }, { "uid", std::to_string(player.Uid()) } };
    Keep(ListOf(TalksOf(player), fid), line, talkLines);
    if (!other.HasRow("user_social_black", player.Uid(), "fid")) {
        const std::string me = std::to_string(player.Uid());
        line["type"] = "1";
        line["channel"] = me;
        line["isread"] = "false";
        Keep(ListOf(TalksOf(other), me), line, talkLines);
        SetClosed(other, me, false);
        json::object push = Partner(player);
        push["sigType"] = "Chat";
        push["ChatType"] = "privateChat";
        push["uid"] = player.Uid();
        push["Chat"] = line;
        other.Push("sig_boUser", push);
        if (other.IsResident() && !player.IsResident())
            other.Later(3, "Chat.privateChat", { { "fid", me }, { "name", "" }, { "msg", Reply(other, Said(wish)) } });
    }
    return { { "time", player.Now() } };
}

json::object OfficeTalk(Player& player)
{
    const json::array& written = ListOf(TalksOf(player), office);
    const int64_t first = written.empty() ? player.DayZero() : written.front().at("time").to_number<int64_t>();
    json::array lines { OfficeLine("Welcome! If somebody is unkind to you, block them on their card, and they can't reach you any more.",
        std::min(first, player.DayZero()), true) };
    lines.insert(lines.end(), written.begin(), written.end());
    json::object talk = Office();
    talk["Chat"] = std::move(lines);
    return talk;
}

json::object Conversations(Player& player, const json::object&)
{
    json::array talks { OfficeTalk(player) };
    for (const auto& [uid, lines] : TalksOf(player)) {
        if (uid == office)
            continue;
        json::object talk = Partner(player.Other(json::value(uid)));
        talk["Chat"] = lines;
        talks.push_back(std::move(talk));
    }
    return { { "Chat", std::move(talks) } };
}

json::object MarkRead(Player& player, const json::object& wish)
{
    for (const std::string& uid : values::Split(Text(wish, "fid")))
        for (json::value& line : ListOf(TalksOf(player), uid))
            line.as_object()["isread"] = "true";
    return {};
}

json::object CloseTalk(Player& player, const json::object& wish)
{
    SetClosed(player, Text(wish, "fid"), true);
    return {};
}

// ---- Lines for trying the chat out ----

/// Only whoever asks gets them, in their own name.
json::object TestLine(Player& player, const json::object& wish, const char* type)
{
    player.Push("sig_boUser",
        { { "sigType", "Chat" }, { "ChatType", type }, { "name", Speaker(player) }, { "msg", Said(wish) }, { "jump", 0 }, { "prote", "" },
            { "uid", player.Uid() } });
    return {};
}

json::object TestWorld(Player& player, const json::object& wish) { return TestLine(player, wish, "worldChat"); }
json::object TestNews(Player& player, const json::object& wish) { return TestLine(player, wish, "sysChat"); }
json::object TestWhisper(Player& player, const json::object& wish)
{
    return Whisper(player, { { "fid", wish.at("tuid") }, { "msg", wish.at("msg") } });
}

const server::Answers answers { { "Chat.TestWorldChat", TestWorld }, { "Chat.TestUserChat", TestWhisper }, { "Chat.TestSysChat", TestNews },
    { "Chat.worldChat", WorldChat }, { "Chat.getWorldChat", WorldHistory }, { "Chat.guildChat", GuildChat },
    { "Chat.getGuildChat", [](Player& player, const json::object&) -> json::object { return { { "list", GuildLines(player) } }; } },
    { "Chat.privateChat", Whisper }, { "Chat.getPrivateChat", Conversations }, { "Chat.refushStatue", MarkRead },
    { "Chat.closeChat", CloseTalk }, { "Chat.officeAnswer", AnswerOfOffice } };

/// Somebody has whispered while the player was away.
const server::Greeting whispers([](Player& player, json::object& reply) {
    constexpr int32_t chat = 4;
    const auto isNew = [](const json::value& line) { return line.at("isread") == "false"; };
    if (std::ranges::any_of(TalksOf(player), [&](const auto& talk) { return std::ranges::any_of(talk.value().as_array(), isNew); }))
        server::AddNews(reply, chat);
});

/// Corvo has written to those whom he knows.
const server::Share letter("chat-mail.talks", [](Player& player) {
    constexpr int32_t Corvo = 200'001;
    if (player.IsResident() || !player.IsKnown())
        return;
    ListOf(TalksOf(player), std::to_string(Corvo)) = { json::object { { "name", "Corvo" }, { "msg", "Tide's in. Are you coming?" },
        { "type", "1" }, { "channel", std::to_string(Corvo) }, { "time", player.Now() - 600 }, { "jump", 0 }, { "isread", "false" },
        { "uid", std::to_string(Corvo) } } };
});

}

#include "data/chat-mail/chatport.h"

#include "core/gameconfig.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/chat-mail/noteport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "platform/values/members.h"

#include <fmt/format.h>

using M::Language;

static const bool registered = DataPort::chat.Register()
    && OnReplyKey("user_chat_guild", [](const json::value& lines, auto&) { DataPort::chat->LoadGuildChatData(lines, /*addMain=*/true); })
    && Loads("worldchat", DataPort::chat, &Port_chat::LoadWorldChat) && OnBroadcast("Chat", [](const json::object& push) {
           DataPort::chat->Received(values::TextForm(push.at("ChatType")), push);
           if (const json::value* news = push.if_contains("activeCodeInfo"))
               DataPort::note->AddNote(*news);
       });

namespace {

/// Adds a line to a list, and drops the oldest one if there are too many.
template <class List, class Line>
void Append(List& list, Line line, size_t most)
{
    if (list.size() >= most)
        list.erase(list.begin());
    list.push_back(std::move(line));
}

/// Creates a chat line. `name` consists of several parts with commas between them, of which the fourth is the sender's uid.
Ptr<ChatData> Line(const std::string& name, const std::string& msg, ChatMsgType type, std::string_view channel, int32_t jump = 0,
    const std::string& prote = "")
{
    const auto line = New<ChatData>();
    line->name = name;
    line->msg = msg;
    line->type = type;
    line->channel = channel;
    line->jump = jump;
    line->prote = prote;
    line->uid = values::Entry(name, 3); // needed to remove the line if its sender is blocked later
    return line;
}

/// Returns the time of day by the server's clock, which all chat lines show.
std::string TimeOfDay()
{
    const DateTime now = Func::GetTime(Singleton::Instance()->curServerTime());
    return fmt::format("{:02}:{:02}", now.hour, now.minute);
}

std::string Coloured(std::string_view colour, std::string_view text) { return fmt::format("<color=#{}>{}</color>", colour, text); }

}

void Port_chat::Received(const std::string& type, const json::object& message)
{
    const std::string uid = values::TextIn(message, "uid");
    if (!uid.empty() && HaseUIDChatBlack(uid))
        return;
    if (type == "worldChat") {
        HaveWorldNew = true;
        ReceivedWorld(message);
    } else if (type == "privateChat") {
        ReceivedPrivate(message);
    } else if (type == "sysChat") {
        HaveSysNew = true;
        ReceivedSys(message);
    } else if (type == "guildChat") {
        ReceivedGuild(message, Source::Push, /*addMain=*/true);
    }
    MyReceived(type);
    OnReceivedChat(type, message);
}

void Port_chat::LoadWorldChat(const json::value& lines)
{
    ClearWorldData();
    for (const json::value& line : lines.as_array()) {
        // Each entry is a message as JSON text. One that can't be read is logged and skipped.
        Guard(this, "a world chat line", [&] { Received("worldChat", json::parse(values::Text(line)).as_object()); });
    }
}

/// Stores a line of the world chat, and reports it to the open screens.
void Port_chat::ReceivedWorld(const json::object& message)
{
    const std::string name = values::TextForm(message.at("name")), msg = values::TextForm(message.at("msg")),
                      prote = values::TextIn(message, "prote");
    const int32_t jump = values::IntIn(message, "jump");
    const std::string_view sender = values::Entry(name, 3); // the fourth part is the sender's uid
    const bool isBlocked = !sender.empty() && DataPort::social->CheckInBlack(sender);
    const bool isHorn = message.contains("horn");
    if (isBlocked && !isHorn) // a horn message is shown even if its sender is blocked
        return;
    const bool isMine = sender == std::to_string(DataPort::user->Uid()); // after a login, the server sends the player's own lines as well
    SaveWorld(name, msg, isMine ? ChatMsgType::MyMsg : ChatMsgType::OtherMsg, jump, prote);
    onReceivedWorld(name, msg, jump, prote);
    if (isHorn)
        onHorn(name, msg);
}

void Port_chat::SaveWorld(const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote)
{
    const auto line = Line(name, msg, type, "world", jump, prote);
    Append(worldChat, line, GameConfig::CHAT_WORLD_NUM);
    AddToAll(ChatMsgType::WorldMsg, line);
    onLine(ChatMsgType::WorldMsg, line);
}

void Port_chat::AddToAll(ChatMsgType kind, Ptr<ChatData> line)
{
    Append(allChat, New<ChatAllMsgData>(ChatAllMsgData { kind, std::move(line) }), GameConfig::CHAT_ALL);
}

void Port_chat::LoadGuildChatData(const json::value& data, bool addMain)
{
    ForEachRow(data, [&](const json::object& row) { ReceivedGuild(row, Source::Reply, addMain); });
}

/// Stores a line of the guild chat. Only new ones, which the server has pushed, appear in the list of all channels.
void Port_chat::ReceivedGuild(const json::object& message, Source source, bool addMain)
{
    const int32_t uid = values::IntIn(message, "uid"), jump = values::IntIn(message, "jump");
    if (HaseUIDChatBlack(std::to_string(uid)))
        return;
    const std::string name = values::TextForm(message.at("name")), raw = values::TextForm(message.at("msg")),
                      prote = values::TextIn(message, "prote");
    if (source == Source::Push)
        AddToAll(ChatMsgType::GuildMsg, Line(name, raw, ChatMsgType::GuildMsg, "guild"));
    if (addMain)
        onReceivedGuildMain(name, raw, jump, prote);
    const bool isDice = message.contains("guildDice") || values::IntIn(message, "type") == 1; // 1: the result of a dice roll
    const std::string msg = isDice ? GetChatString(ChatStringType::GuildDice, raw) : raw;
    const auto line = SaveGuild(name, msg, uid == DataPort::user->Uid() ? ChatMsgType::MyMsg : ChatMsgType::OtherMsg, jump, prote);
    if (addMain)
        onLine(ChatMsgType::GuildMsg, line);
    onReceivedGuild(name, msg, jump, prote);
}

Ptr<ChatData> Port_chat::SaveGuild(
    const std::string& name, const std::string& msg, ChatMsgType type, int32_t jump, const std::string& prote)
{
    const auto line = Line(name, msg, type, "guild", jump, prote);
    Append(guildChat, line, GameConfig::CHAT_GUILD_NUM);
    return line;
}

/// Stores a message of the system, with the time at which it came.
void Port_chat::ReceivedSys(const json::object& message)
{
    const std::string msg = values::TextForm(message.at("msg")), sender = Language::DebugGet(19021); // "System"
    const std::string name = GetChatString(ChatStringType::SysName, sender) + ",1," + GetChatString(ChatStringType::Time, TimeOfDay());
    SaveSys(name, msg);
    onReceivedSys(name, msg);
    onReceivedSysMain(sender, msg);
    AddToAll(ChatMsgType::SysMsg, Line(sender, msg, ChatMsgType::SysMsg, "sys"));
}

void Port_chat::SaveSys(const std::string& name, const std::string& msg)
{
    const auto line = Line(name, msg, ChatMsgType::SysMsg, "sys");
    Append(sysChat, line, GameConfig::CHAT_SYSTEM_NUM);
    onLine(ChatMsgType::SysMsg, line);
}

void Port_chat::ClearWorldData()
{
    worldChat.clear();
    allChat.clear();
}

bool Port_chat::HaseUIDChatBlack(std::string_view uid) const
{
    return AnyOf(DataPort::social->BlackFriendsChat, [&](const User_social_blackChat& black) { return std::to_string(black.fid) == uid; });
}

void Port_chat::RemoveUIDChatBlack()
{
    const auto isGone = [this](const auto& line) { return HaseUIDChatBlack(line->uid) || HaseUIDChatBlack(line->channel); };
    std::erase_if(worldChat, isGone);
    std::erase_if(guildChat, isGone);
    std::erase_if(ListChatUserPrivate, [this](const auto& talk) { return HaseUIDChatBlack(talk->channel); });
    for (auto& [channel, lines] : privateChat)
        std::erase_if(lines, isGone);
}

std::string Port_chat::GetChatString(ChatStringType type, std::string_view text)
{
    switch (type) {
    case ChatStringType::Time:
    case ChatStringType::MyName:
    case ChatStringType::OtherName: return Coloured("D2B87DFF", text);
    case ChatStringType::Vip: return Coloured("FF4A0EFF", fmt::format("[{}{}]", Language::DebugGet(390), text)); // "VIP "
    case ChatStringType::MyMsg:
    case ChatStringType::OtherMsg: return Coloured("361C08FF", text);
    case ChatStringType::SysName: return " " + Coloured("D2B87DFF", text);
    case ChatStringType::SysMsg: return Coloured("ead3a2", text);
    case ChatStringType::GuildDice: return Coloured("0000ff", text);
    case ChatStringType::Lv: return Coloured("D2B87DFF", fmt::format("[{}{}]", Language::DebugGet(44), text)); // "Lv. "
    }
    return "";
}

std::string Port_chat::GetPriavteChatString(ChatStringType type, std::string_view text)
{
    switch (type) {
    case ChatStringType::Vip: return Coloured("00D4FFFF", fmt::format("[{}{}]", Language::DebugGet(390), text)); // "VIP "
    case ChatStringType::MyName:
    case ChatStringType::OtherName: return Coloured("D2B87DFF", text);
    case ChatStringType::MyMsg:
    case ChatStringType::OtherMsg: return Coloured("a6682c", text);
    default: return "";
    }
}

std::string Port_chat::ChatIcon(int32_t phase) const
{
    const auto role = DataPort::pet->GetRoleMain();
    const int32_t pid = role ? role->pid : 0;
    const std::string head = DataPort::pet->getMainRoleHeadIconName();
    if (!head.empty())
        return fmt::format("p_{}|d_{}", pid, head);
    return phase >= 2 ? fmt::format("p_{}_{}:0", pid, phase) : fmt::format("p_{}:0", pid);
}

int32_t Port_chat::privateNum() const
{
    int32_t sum = privateNumForLogin;
    for (const auto& [channel, unread] : privateNums)
        sum += unread;
    return sum;
}

void Port_chat::Destroy()
{
    onReceivedWorld.RemoveAll();
    onReceivedSys.RemoveAll();
    onReceivedPrivate.RemoveAll();
    OnReceivedChat.RemoveAll();
}

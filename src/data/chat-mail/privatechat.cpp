#include "data/chat-mail/chatport.h"

#include "core/above/notices.h"
#include "core/above/screens.h"
#include "core/gameconfig.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/chat-mail/chatsender.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/values/members.h"

/// Stores a line of a private chat, and reports it to the open screens. The channel is the other player's uid.
void Port_chat::ReceivedPrivate(const json::object& message)
{
    const std::string channel = values::TextForm(message.at("channel"));
    if (values::ParseInt(channel) == 0)
        Refresh(chatUserPrivate, message);
    else if (const auto talk = Conversation(channel))
        talk->SetData(message);
    else
        ListChatUserPrivate.push_back(NewRecord<ChatUserPrivateData>(message));
    if (const auto& social = DataPort::social->uSocial)
        social->fchat = WithoutPlayer(social->fchat, channel);

    const json::object& line = message.at("Chat").as_object();
    const std::string name = values::TextForm(message.at("userName")), msg = values::TextForm(line.at("msg"));
    onReceivedPrivate(name, msg, channel);
    if (const std::string page = values::TextIn(line, "jump"); page == "1" || page == "2")
        onReceivedFlower(page);
    const auto shown = New<ChatData>();
    shown->name = ChatSender { .name = name }.Write(ChatMsgType::PrivateMsg);
    shown->msg = msg;
    shown->type = ChatMsgType::PrivateMsg;
    shown->channel = "private";
    shown->uid = channel; // needed to remove the line if its sender is blocked later
    AddToAll(ChatMsgType::PrivateMsg, shown);
    onLine(ChatMsgType::PrivateMsg, shown);
}

Ptr<ChatUserPrivateData> Port_chat::Conversation(std::string_view channel) const
{
    return First(ListChatUserPrivate, [&](const ChatUserPrivateData& talk) { return talk.channel == channel; });
}

namespace {

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

/// Returns where a player's uid stands in a text of uids, or npos. A longer number that contains the uid doesn't count.
size_t FindPlayer(std::string_view uids, std::string_view uid)
{
    for (size_t at = uids.find(uid); !uid.empty() && at != uids.npos; at = uids.find(uid, at + 1)) {
        const size_t end = at + uid.size();
        if ((at == 0 || !IsDigit(uids[at - 1])) && (end == uids.size() || !IsDigit(uids[end])))
            return at;
    }
    return uids.npos;
}

}

bool Port_chat::HasPlayer(std::string_view uids, std::string_view uid) { return FindPlayer(uids, uid) != uids.npos; }

std::string Port_chat::WithoutPlayer(std::string uids, std::string_view uid)
{
    for (size_t at = FindPlayer(uids, uid); at != uids.npos; at = FindPlayer(uids, uid))
        uids.erase(at, uid.size());
    return uids;
}

void Port_chat::GetPrivateData(std::function<void()> answer)
{
    const json::object wish = DataPort::social->BlackFriends.empty() ? json::object { { "blackData", 1 } } : json::object();
    SocketController::api("Chat.getPrivateChat", wish, [port = Ref<Port_chat>(*this), answer](const json::object& reply) {
        if (!port)
            return;
        if (const json::value* talks = reply.if_contains("Chat"); talks && !talks->is_string())
            port->SetPrivateN(*talks);
        if (const json::value* blacks = reply.if_contains("blacks"))
            DataPort::social->PostGetBlackFriendCb(*blacks);
        if (answer)
            answer();
    });
}

void Port_chat::SetPrivateN(const json::value& data)
{
    ListChatUserPrivate.clear();
    const auto& social = DataPort::social->uSocial;
    ForEachRow(data, [&](const json::object& row) {
        const auto talk = NewRecord<ChatUserPrivateData>(row);
        if (talk->channel == "0") {
            chatUserPrivate = talk;
        } else if (!social || !HasPlayer(social->fchat, talk->channel)) {
            ListChatUserPrivate.push_back(talk);
            OnChatUserPrivateDataNew(talk);
        }
    });
}

// The chat with a blocked player isn't listed. Without this check, another player's chat would open instead, and that player would get what
// is written.
void Port_chat::AddPrivateChat(const std::string& uid, std::function<void()> onOpened, std::function<void()> onClosed)
{
    if (HaseUIDChatBlack(uid))
        return above::notices->Say(M::Language::DebugGet(13040)); // "This player is blocked."
    SocketController::api("Chat.privateChat", { { "fid", uid } }, [=, port = Ref<Port_chat>(*this)](const json::object& reply) {
        if (!port)
            return;
        port->chatUserPrivateOnly = NewRecord<ChatUserPrivateData>(reply);
        port->FriendOpenChannel = uid;
        port->ShowPrivate();
        if (onClosed)
            above::screens->WhenClosed(UIViewName::CHAT, onClosed);
        if (onOpened)
            onOpened();
    });
}

/// Shows the page of private chats, in the open chat window if there is one.
void Port_chat::ShowPrivate()
{
    if (!above::screens->IsOpen(UIViewName::CHAT)) {
        above::screens->Open(UIViewName::CHAT, ChatJumpType::PRIVATE);
        return;
    }
    GetPrivateData([port = Ref<Port_chat>(*this)] {
        if (port)
            port->onJump(ChatJumpType::PRIVATE);
    });
}

void Port_chat::UpdatePrivateData(const std::string& channel, Ptr<ChatData> line)
{
    if (const auto talk = values::ParseInt(channel) == 0 ? chatUserPrivate : Conversation(channel))
        talk->UpdateData(std::move(line));
}

void Port_chat::SaveRedRecord()
{
    std::vector<std::string> read;
    for (const auto& talk : ListChatUserPrivate) {
        if (talk->isCheck == ChatUserPrivateData::Read)
            read.push_back(talk->channel);
    }
    if (!read.empty())
        SocketController::api("Chat.refushStatue", { { "fid", values::Join(read) } });
}

bool Port_chat::IsShowRed() const
{
    return std::ranges::any_of(ListChatUserPrivate, [](const auto& talk) { return talk->CheckShowRed(); });
}

void Port_chat::SetPrivate(const json::value& data)
{
    if (!data.is_array())
        return;
    ForEachRow(data, [this](const json::object& row) {
        const auto user = NewRecord<ChatUserPrivateData>(json::object { { "userName", row.at("userName") }, { "lv", row.at("lv") },
            { "vip", row.at("vip") }, { "state", row.at("state") }, { "pet", row.at("pet") }, { "channel", row.at("channel") } });
        SavePrivateUser(user->channel, { user->name, user->lv, user->vip, user->state, user->pet, values::IntIn(row, "dressid") });
        if (const json::value* lines = row.if_contains("Chat"); lines && lines->is_array())
            ForEachRow(*lines, [this](const json::object& each) {
                const auto line = NewRecord<ChatData>(each);
                SavePrivate(line->name, line->msg, line->type, line->channel);
            });
    });
}

void Port_chat::SavePrivateUser(const std::string& channel, const ChatUserData& user)
{
    if (!privateChatUser.contains(channel))
        privateIndex.push_back(channel);
    privateChatUser[channel] = New<ChatUserData>(user);
}

void Port_chat::SavePrivate(const std::string& name, const std::string& msg, ChatMsgType type, const std::string& channel)
{
    // The first line of a channel always counts as unread, even the player's own.
    const auto [unread, isNew] = privateNums.try_emplace(channel, 1);
    if (!isNew && type == ChatMsgType::OtherMsg)
        ++unread->second;
    Lines& lines = privateChat[channel];
    if (lines.size() >= GameConfig::CHAT_PRIVATE_NUM)
        lines.erase(lines.begin());
    const auto line = lines.emplace_back(New<ChatData>());
    line->name = name;
    line->msg = msg;
    line->type = type;
    line->channel = channel;
}

void Port_chat::removePrivateChat(const std::string& channel)
{
    if (privateChatUser.erase(channel) == 0)
        return;
    std::erase(privateIndex, channel);
    privateNums.erase(channel);
    privateChat.erase(channel);
}

void Port_chat::ChatJump(SocialFlowerJumpType page)
{
    constexpr SocialJumpType pages[] = { SocialJumpType::NOTICE, SocialJumpType::FLOWERRECOEDONE, SocialJumpType::FLOWERRECOEDTWO };
    above::screens->Open("Social", pages[static_cast<size_t>(page)]);
}

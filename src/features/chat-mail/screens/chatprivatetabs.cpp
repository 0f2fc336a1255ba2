#include "features/chat-mail/screens/chatprivatetabs.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "features/chat-mail/screens/chatall.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ChatPrivateName, icon, nameText, vip, newMsg)
DESCRIBE(ChatPrivate, IconList, content, input, chat, addFriend, inputRow, btnDelete, IsUserChoose, SendPrivate, removeChannel,
    deleteFriend, OnClickFriend)

using M::Language;

namespace {

constexpr char gameMaster[] = "0"; // the id for messages of the game itself, which can't be answered

/// Returns a copy of a line from the port's tables whose `name` contains all data of the sender, as lists of lines need it.
Ptr<ChatData> Whole(const ChatData& line, const ChatUserData& partner)
{
    const auto whole = New<ChatData>(line);
    const ChatSender sender = line.type == ChatMsgType::MyMsg ? ChatSender::Own()
                                                              : ChatSender { .name = partner.name,
                                                                    .lv = values::ParseInt(partner.lv),
                                                                    .uid = values::ParseInt(line.channel),
                                                                    .vip = values::ParseInt(partner.vip),
                                                                    .coat = partner.coat,
                                                                    .head = fmt::format("p_{}:0", partner.pet) };
    whole->name = sender.Write();
    if (line.channel == gameMaster && line.type != ChatMsgType::MyMsg)
        whole->type = ChatMsgType::SysMsg;
    return whole;
}

}

void ChatPrivateName::UpdateUI()
{
    const ChatUserData& partner = *data->data;
    const std::string head = PetPort::GetDressIconByDressID(partner.pet, partner.coat);
    icon->src = data->channel == gameMaster ? "ui/bell" : head.empty() ? "head/face" : "icon/head/" + head;
    icon->grey = partner.state == 0;
    nameText->text = Escaped(partner.name);
    vip->Shown(partner.vip != "0");
    vip->text = fmt::format("[{}{}]", Language::DebugGet(16), Escaped(partner.vip)); // "VIP "
    const auto unread = DataPort::chat->privateNums.find(data->channel);
    newMsg->Shown(unread != DataPort::chat->privateNums.end() && unread->second > 0);
    frame = isChosen ? "cardon" : "card";
}

void ChatPrivate::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::chat->OnReceivedChat.Add(*this, &ChatPrivate::OnReceivedChat);
}

void ChatPrivate::OnBeforeShow()
{
    chat->Shown(false);
    addFriend->Shown(false);
    json::object wish;
    if (!DataPort::social->isInitData)
        wish["socialData"] = 1; // the reply is to contain the player's friends, too
    Request("Chat.getPrivateChat", wish).Send(*this, &ChatPrivate::TakeAll);
}

/// Clears the port's tables of conversations. The chat screen has its own list, in which it counts the unread lines.
void ChatPrivate::OnDestroy()
{
    if (!DataPort::chat)
        return;
    for (const std::string& channel : std::vector(DataPort::chat->privateIndex))
        DataPort::chat->removePrivateChat(channel);
}

/// Loads the conversations from the reply. Opens the one that another screen has asked for, or the first one.
void ChatPrivate::TakeAll(const json::object& reply)
{
    Port_chat& port = *DataPort::chat;
    port.privateNumForLogin = 0;
    const json::value* talks = reply.if_contains("Chat");
    if (talks && !reply.contains("noMsg")) {
        port.SetPrivate(*talks);
        ForEachRow(*talks, [&port](const json::object& row) {
            const auto talk = NewRecord<ChatUserPrivateData>(row);
            port.privateNums[talk->channel] = talk->UnreadLines();
        });
    }
    const std::string wanted = std::exchange(port.FriendOpenChannel, "");
    if (!port.privateIndex.empty())
        channel_ = port.privateChatUser.contains(wanted) ? wanted : port.privateIndex.front();
    ShowTabs();
}

/// Adds a new line to its conversation. SetPrivate expects a list of conversations, each with a list of lines.
void ChatPrivate::OnReceivedChat(std::string type, json::object message)
{
    if (type != "privateChat" || !message.contains("Chat"))
        return;
    message["Chat"] = json::array { message.at("Chat") };
    DataPort::chat->SetPrivate(json::array { message });
    if (channel_.empty())
        channel_ = DataPort::chat->privateIndex.front();
    ShowTabs();
}

// ---- Tabs ----

void ChatPrivate::ShowTabs()
{
    const Port_chat& port = *DataPort::chat;
    std::vector<Ptr<ChatPrivateNameVo>> tabs;
    for (const std::string& channel : port.privateIndex)
        tabs.push_back(New<ChatPrivateNameVo>(ChatPrivateNameVo { channel, port.privateChatUser.at(channel) }));
    IconList->Rows(tabs);
    SetNoChat();
    if (!tabs.empty())
        Choose(channel_);
}

/// Shows the conversations or, if there are none, a hint to make friends.
void ChatPrivate::SetNoChat()
{
    const bool isNobody = DataPort::chat->privateChatUser.empty();
    addFriend->Shown(isNobody);
    chat->Shown(!isNobody);
}

/// Opens the conversation of the chosen tab.
void ChatPrivate::IsUserChoose(int32_t tab)
{
    const auto& index = DataPort::chat->privateIndex;
    if (tab >= 0 && tab < std::ssize(index))
        Choose(std::string(index[size_t(tab)]));
}

/// Shows the lines of a conversation and marks them as read.
void ChatPrivate::Choose(const std::string& channel)
{
    Port_chat& port = *DataPort::chat;
    channel_ = channel;
    const auto tab = std::ranges::find(port.privateIndex, channel) - port.privateIndex.begin();
    if (std::exchange(port.privateNums[channel], 0) > 0 && channel != gameMaster)
        Request("Chat.refushStatue", { { "fid", channel } }).Quietly().Send(*this);
    DataPort::redV2->ReadChatPrivate(channel);
    IconList->Chosen(int32_t(tab));
    IconList->Refresh();
    inputRow->Shown(channel != gameMaster);
    btnDelete->Shown(DataPort::social->IsFriend(channel));
    ShowLines();
}

void ChatPrivate::ShowLines()
{
    const Port_chat& port = *DataPort::chat;
    std::vector<Ptr<ChatData>> lines;
    if (const auto said = port.privateChat.find(channel_); said != port.privateChat.end())
        for (const auto& line : said->second)
            lines.push_back(Whole(*line, *port.privateChatUser.at(channel_)));
    content->Fill(lines);
}

// ---- The open conversation ----

void ChatPrivate::SendPrivate()
{
    const std::string msg = input->text;
    if (!MayTalk())
        return;
    if (SaysNothing(msg))
        return TipPort::ViewSys(Language::DebugGet(21501)); // "Write something first."
    if (!sending_.Begin(msg))
        return;
    const std::string sender = ChatSender::OfPlayer(ChatMsgType::PrivateMsg);
    Request("Chat.privateChat", { { "name", sender }, { "msg", msg }, { "fid", channel_ } })
        .Send(
            *this,
            [=, channel = channel_](ChatPrivate& chats, const json::object& reply) {
                if (reply.contains("noUser"))
                    return chats.sending_.Refused();
                DataPort::chat->SavePrivate(sender, msg, ChatMsgType::MyMsg, channel);
                chats.sending_.Arrived(*chats.input);
                chats.ShowLines();
            },
            [](ChatPrivate& chats) { chats.sending_.Refused(); });
}

/// Closes the open conversation, and shows the first one of those that remain.
void ChatPrivate::removeChannel()
{
    Request("Chat.closeChat", { { "fid", channel_ } }).Send(*this, [channel = channel_](ChatPrivate& chats) {
        Port_chat& port = *DataPort::chat;
        port.removePrivateChat(channel);
        DataPort::redV2->RemoveChatPrivate(channel);
        std::erase_if(port.ListChatUserPrivate, [&](const auto& talk) { return talk->channel == channel; });
        chats.channel_ = port.privateIndex.empty() ? "" : port.privateIndex.front();
        chats.ShowTabs();
    });
}

void ChatPrivate::deleteFriend()
{
    TipPort::ViewAnswer(Language::DebugGet(13069), [there = Ref<ChatPrivate>(*this), channel = channel_] { // "End this friendship?"
        DataPort::social->DelFriend(channel, [there](const std::string& gone) {
            if (there && !gone.empty())
                there->removeChannel();
        });
    });
}

void ChatPrivate::OnClickFriend() { MainController::OpenUI(UIViewName::SOCIAL); }

#include "data/chat-mail/chatdata.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/recordlist.h"
#include "data/chat-mail/chatport.h"
#include "data/player/port.h"

namespace records {

/// Returns who has written a line. In the server's data, "0" stands for the player.
ChatMsgType SenderOf(const json::value& from) { return TextForm(from) == "0" ? ChatMsgType::MyMsg : ChatMsgType::OtherMsg; }

}

RECORD(ChatData)
{
    KEYS(TextForm, name, msg);
    KEYS(SenderOf, type);
    KEYS(TextForm, channel);
    KEY("time", ParsedInt, chatTime);
    KEYS(ParsedInt, jump);
    KEYS(ParsedBool, isread);
    KEYS(TextForm, uid);
}

RECORD(ChatUserPrivateData)
{
    KEY("userName", TextForm, name);
    KEYS(TextForm, lv, vip);
    KEYS(ParsedInt, state, pet);
    KEYS(TextForm, channel, dressid);
}

void ChatUserPrivateData::Update(const json::object& row)
{
    Fill(row);
    const json::value* lines = row.if_contains("Chat");
    if (!lines)
        return;
    if (lines->is_object())
        return UpdateData(NewRecord<ChatData>(*lines));
    if (lines->is_array() && !DataPort::chat->HaseUIDChatBlack(channel))
        ForEachRow(*lines, [this](const json::object& line) { chatData.push_back(NewRecord<ChatData>(line)); });
    SortByTime();
}

void ChatUserPrivateData::UpdateData(Ptr<ChatData> line)
{
    // A new line of the other player makes a conversation unread again.
    if (isCheck == Read && !line->isread && line->uid != std::to_string(DataPort::user->Uid()))
        isCheck = Unknown;
    chatData.push_back(std::move(line));
    SortByTime();
    if (chatData.size() >= GameConfig::CHAT_PRIVATE_NUM) // only the newest messages are kept
        chatData.erase(chatData.begin());
}

void ChatUserPrivateData::UpdateRead()
{
    isCheck = Read;
    for (const auto& line : chatData)
        line->isread = true;
}

void ChatUserPrivateData::SortByTime()
{
    std::ranges::stable_sort(chatData, {}, [](const auto& line) { return line->chatTime; });
}

bool ChatUserPrivateData::CheckShowRed()
{
    const std::string my = std::to_string(DataPort::user->Uid());
    if (isCheck == Unknown && std::ranges::any_of(chatData, [&](const auto& line) { return !line->isread && line->uid != my; }))
        isCheck = Unread;
    return isCheck == Unread;
}

int32_t ChatUserPrivateData::UnreadLines() const
{
    const std::string my = std::to_string(DataPort::user->Uid());
    const auto isNew = [&](const auto& line) { return !line->isread && line->uid != my; };
    return isCheck == Read ? 0 : int32_t(std::ranges::count_if(chatData, isNew));
}

#include "features/chat-mail/screens/chatprivate.h"

#include "battle/modes/room/roombattle.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessagev2.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/port.h"
#include "data/texts/language.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/reddot.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(ChatPrivateIconCell, player, nofri, btnClose, rnode, OnClickClose)
DESCRIBE(
    ChatPrivateController, chatPrivateIcon, content, ChatPrivatePanel, nobody, btnAddFriend, OnPick, OnClickAddFriend, OnClickOpenFriend)

using M::Language;

namespace {

constexpr char gameMaster[] = "0"; // the id for messages of the game itself, in place of a player's id
bool IsGame(const ChatUserPrivateData& talk) { return talk.channel == gameMaster; }
std::string Clock(int32_t time)
{
    const DateTime at = Func::GetTime(time);
    return fmt::format("{:02}:{:02}", at.hour, at.minute);
}

/// Returns a copy of a line whose `name` contains all data of the sender, as lists of lines need it.
Ptr<ChatData> Whole(const ChatData& line, const ChatUserPrivateData& talk)
{
    const bool isMine = line.uid == std::to_string(DataPort::user->Uid());
    const auto whole = New<ChatData>(line);
    whole->type = isMine ? ChatMsgType::MyMsg : IsGame(talk) ? ChatMsgType::SysMsg : ChatMsgType::OtherMsg;
    const auto number = [](const std::string& text) { return text.empty() ? 0 : values::ParseInt(text); };
    ChatSender sender = isMine ? ChatSender::Own()
                               : ChatSender { .name = talk.name,
                                     .lv = number(talk.lv),
                                     .uid = number(talk.channel),
                                     .vip = number(talk.vip),
                                     .coat = number(talk.dressid),
                                     .head = fmt::format("p_{}:0", talk.pet) };
    sender.time = Clock(line.chatTime);
    whole->name = sender.Write();
    whole->channel = talk.channel;
    return whole;
}

}

// ---- One conversation ----

namespace {

/// Returns the beginning of the latest line.
std::string Beginning(const ChatUserPrivateData& talk)
{
    constexpr size_t most = 14;
    const std::string words = talk.chatData.empty() ? "" : ChatWords(talk.chatData.back()->msg);
    const std::string_view begin = values::Utf16Prefix(words, most);
    return std::string(begin) + (begin.size() < words.size() ? "…" : " ");
}

}

void ChatPrivateIconCell::UpdateUI()
{
    const bool isGame = IsGame(*data);
    guard_.Shows(world, values::ParseInt(data->channel));
    frame = isChosen ? "cardon" : "card";
    player->Show({ .name = data->name,
        .lv = values::ParseInt(data->lv),
        .roleId = data->pet,
        .dressId = data->dressid.empty() ? 0 : values::ParseInt(data->dressid),
        .isOnline = isGame || data->state != 0,
        .note = Beginning(*data),
        .picture = isGame ? "ui/bell" : "" });
    nofri->Shown(!isGame && !DataPort::social->IsFriend(data->channel));
    btnClose->Shown(!isGame);
    rnode->SetNodeName(isGame ? "" : "root/chat/private/uid_" + data->channel);
}

/// Asks the page that contains this cell to close the conversation.
void ChatPrivateIconCell::OnClickClose()
{
    if (!guard_.Takes(world))
        return;
    for (Ref<Widget> each = Parent(); each; each = each->Parent())
        if (const auto owner = each->object->Find<ChatPrivateController>(); owner && owner->object == each->object)
            return owner->Close(data->channel);
}

// ---- The list of conversations ----

void ChatPrivateController::IsPrivateChoose(bool isChosen)
{
    isChoose = isChosen;
    Shown(isChosen);
    if (isChosen)
        UpdateUI();
}

/// Chooses the conversation to show. At first, that is one with unread lines, so that the player can answer at once. Later it stays the
/// same, since otherwise a half-written line could be sent to the wrong player.
void ChatPrivateController::ChoosePartner()
{
    const auto unread
        = !channel_.empty() ? nullptr : First(talks_, [](ChatUserPrivateData& talk) { return !IsGame(talk) && talk.CheckShowRed(); });
    channel_ = unread ? unread->channel : talks_.empty() ? "" : talks_.front()->channel;
}

/// Adds a conversation that was opened from a player's card to the list. If another screen has asked for a conversation, opens that one.
void ChatPrivateController::TakeNewOnes()
{
    Port_chat& port = *DataPort::chat;
    if (const auto added = std::exchange(port.chatUserPrivateOnly, nullptr)) {
        const auto known = First(port.ListChatUserPrivate, [&](const ChatUserPrivateData& talk) { return talk.channel == added->channel; });
        if (!known)
            port.ListChatUserPrivate.push_back(added);
    }
    if (!port.FriendOpenChannel.empty())
        channel_ = std::exchange(port.FriendOpenChannel, "");
}

void ChatPrivateController::UpdateUI()
{
    TakeNewOnes();
    auto& all = DataPort::chat->ListChatUserPrivate;
    std::ranges::stable_sort(all, std::greater(), [](const auto& talk) { return std::pair(talk->CheckShowRed(), talk->state); });
    talks_ = all;
    if (DataPort::chat->chatUserPrivate)
        talks_.insert(talks_.begin(), DataPort::chat->chatUserPrivate);
    std::erase_if(talks_, [](const auto& talk) { return DataPort::chat->HaseUIDChatBlack(talk->channel); });
    chatPrivateIcon->Rows(talks_);
    if (isChoose && !Open())
        ChoosePartner();
    UpdateChatContent();
}

/// Returns the open conversation, or null.
Ptr<ChatUserPrivateData> ChatPrivateController::Open() const
{
    return First(talks_, [this](const ChatUserPrivateData& talk) { return talk.channel == channel_; });
}

void ChatPrivateController::OnPick(int32_t row)
{
    if (row >= 0 && row < std::ssize(talks_))
        Select(talks_[size_t(row)]->channel);
}

void ChatPrivateController::Select(const std::string& channel)
{
    channel_ = channel;
    UpdateChatContent();
    onRead();
}

/// Shows the lines of the open conversation and marks them as read.
void ChatPrivateController::UpdateChatContent()
{
    const auto talk = Open();
    ChatPrivatePanel->Shown(bool(talk));
    nobody->Shown(!talk);
    if (!talk)
        return;
    const auto row = std::ranges::find(talks_, talk) - talks_.begin();
    chatPrivateIcon->Chosen(int32_t(row));
    btnAddFriend->Shown(!IsGame(*talk) && !DataPort::social->IsFriend(talk->channel));
    std::vector<Ptr<ChatData>> lines;
    for (const auto& line : talk->chatData)
        lines.push_back(Whole(*line, *talk));
    content->Fill(lines);
    if (!isChoose || IsGame(*talk))
        return;
    const bool wasRed = talk->CheckShowRed();
    talk->UpdateRead();
    DataPort::redV2->ReadChatPrivate(talk->channel);
    if (wasRed)
        Request("Chat.refushStatue", { { "fid", talk->channel } }).Quietly().Send(*this);
}

void ChatPrivateController::Close(const std::string& channel)
{
    Request("Chat.closeChat", { { "fid", channel } }).Send(*this, [channel](ChatPrivateController& chats) {
        DataPort::redV2->RemoveChatPrivate(channel);
        std::erase_if(DataPort::chat->ListChatUserPrivate, [&](const auto& talk) { return talk->channel == channel; });
        chats.UpdateUI();
        chats.onRead();
    });
}

void ChatPrivateController::OnClickAddFriend()
{
    if (!channel_.empty())
        DataPort::social->MakeFriendAskFor(channel_, [] { TipPort::ViewSys(Language::DebugGet(13031)); }); // "Your friend request has…"
}

void ChatPrivateController::OnClickOpenFriend()
{
    if (!RoomBattle::KeepsPlayer())
        MainController::OpenUI("Social", { .data = SocialJumpType::ADDFRIEND });
}

#include "features/chat-mail/screens/chatmain.h"

#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/social/port.h"
#include "data/team-boss/teambosses.h"
#include "data/texts/language.h"
#include "features/chat-mail/screens/chatbubble.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/format.h>

DESCRIBE(ChatMainBubble, txtLine, txtJumpCell, OnClickJump)
DESCRIBE(ChatMain, chatContent, hint, OnClickChat)

namespace {

constexpr size_t most = 20;
constexpr double every = 0.2; // in seconds, the shortest time between two updates
constexpr float below = 3; // space below the last line, at least

const char* ColorOf(ChatMsgType kind)
{
    switch (kind) {
    case ChatMsgType::SysMsg: return "#ffed00";
    case ChatMsgType::PrivateMsg: return "#00ffea";
    case ChatMsgType::GuildMsg: return "#70fdef";
    default: return "#d2ffff";
    }
}

Ref<ChatMain> strip;

/// Requests what was said before the player came. Later, the server tells each new line.
const bool registered = MainController::OnArrival("WorldChat", [] {
    if (!DataPort::isFirstLogin) // false until the first arrival after the login is over
        Request("Chat.getWorldChat").Send(*MainController::instance());
});

/// Returns whether a line comes from a blocked player, or belongs to a private chat with one.
bool IsBlack(const ChatAllMsgData& line)
{
    return DataPort::chat->HaseUIDChatBlack(line.chatData->uid) || DataPort::chat->HaseUIDChatBlack(line.chatData->channel);
}

/// Replaces the brackets 【 and 】 in a text. The strip shows the sender's name in such brackets, so a line could otherwise pretend to come
/// from somebody else.
std::string WithoutBrackets(std::string text)
{
    boost::replace_all(text, "【", "[");
    boost::replace_all(text, "】", "]");
    return text;
}

}

void ChatMainBubble::UpdateUI()
{
    txtLine->text = fmt::format(
        "【{}】{}", WithoutBrackets(Escaped(ChatSender::Read(data->chatData->name).name)), WithoutBrackets(ChatText(data->chatData->msg)));
    txtLine->color = ColorOf(data->chatMsy);
    txtJumpCell->Shown(data->chatMsy == ChatMsgType::WorldMsg && data->chatData->jump != 0);
}

void ChatMainBubble::OnClickJump()
{
    if (UIViewManager::HasPanelActiv(UIViewName::GUILD_FIGHT))
        return TipPort::ViewSys(M::Language::DebugGet(18541)); // "Not during the guild war."
    if (const auto boss = InvitesTo(*data->chatData); boss && TeamBosses::IsUsedUp(*boss))
        return TipPort::ViewSys(M::Language::DebugGet(21509, { boss->name })); // "No attempts against {0} are left today."
    FollowChatLink(*data->chatData);
}

void ChatMain::ShowStrip(bool isShown)
{
    if (strip)
        strip->object->Active(isShown);
}

void ChatMain::OnCreate()
{
    strip = *this;
    DataPort::chat->onLine.Add(*this, &ChatMain::OnLine);
    DataPort::social->onValueChangedBlack.Add(*this, &ChatMain::RemoveBlackChat);
    for (const auto& line : DataPort::chat->allChat)
        SendMsg(line->chatMsy, line->chatData);
}

void ChatMain::OnLine(ChatMsgType kind, const Ptr<ChatData>& line) { SendMsg(kind, line); }

/// Adds a line to the strip, unless its sender is blocked. Nothing is sent to the server.
void ChatMain::SendMsg(ChatMsgType kind, const Ptr<ChatData>& line)
{
    const auto added = New<ChatAllMsgData>(ChatAllMsgData { kind, line });
    if (IsBlack(*added) || !IsShowMsg(line->name, line->jump))
        return;
    lines_.push_back(added);
    if (lines_.size() > most)
        lines_.erase(lines_.begin());
    isChanged_ = true;
}

/// Removes the lines of blocked players.
void ChatMain::RemoveBlackChat()
{
    isChanged_ = std::erase_if(lines_, [](const auto& line) { return IsBlack(*line); }) > 0 || isChanged_;
}

/// Makes the strip begin with a whole line while it shows the latest ones. The space that is left goes below the last line.
void ChatMain::BeginWithWholeLine()
{
    const float room = chatContent->Place().h - below;
    std::vector<layout::Rect> shown;
    for (const Widget* cell : chatContent->Kids())
        if (cell->Shown())
            shown.push_back(cell->Place());
    float end = 0, height = 0;
    for (const layout::Rect& line : shown)
        end = std::max(end, line.y + line.h);
    for (const layout::Rect& line : shown)
        height = std::max(height, end - line.y <= room ? end - line.y : 0);
    chatContent->pad.bottom = below + (height > 0 ? room - height : 0);
    chatContent->BeginAt(int32_t(lines_.size()) - 1);
}

void ChatMain::OnFrame()
{
    const double now = world.clock.RealNow();
    if (std::exchange(isNew_, false))
        BeginWithWholeLine();
    if (!isChanged_ || now - drawn_ < every)
        return;
    drawn_ = now;
    isChanged_ = false;
    isNew_ = true;
    hint->Shown(lines_.empty());
    chatContent->pad.bottom = below;
    chatContent->Rows(lines_);
    chatContent->BeginAt(int32_t(lines_.size()) - 1);
}

void ChatMain::OnClickChat() { MainController::OpenUI(UIViewName::CHAT); }

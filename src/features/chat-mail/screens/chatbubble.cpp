#include "features/chat-mail/screens/chatbubble.h"

#include "battle/modes/room/roombattle.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/chat-mail/chatport.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/guild/guildjump.h"
#include "data/guild/warport.h"
#include "data/heroes/port.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/team-boss/autojoinpk.h"
#include "data/team-boss/teambosses.h"
#include "data/team-boss/teambossport.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <fmt/format.h>

DESCRIBE(ChatBubble, face, txtName, txtLv, txtVip, txtTime, txtMsg, txtJumpCell, OnClickJump, OnPointerClick)
DESCRIBE(ChatList, most, UpdateBar)

using M::Language;

// ---- Invitations ----

void CloseChat()
{
    if (UIViewManager::HasPanelActiv(UIViewName::CHAT))
        MainController::CloseUI(UIViewName::CHAT);
}

namespace {

enum Link : int32_t { WorldBoss = 1, TeamBoss = 5, GuildFight = 6 };

bool IsNumber(std::string_view text) { return !text.empty() && text.size() < 10 && text.find_first_not_of("0123456789") == text.npos; }
bool IsOpen(const char* view) { return UIViewManager::HasPanelActiv(view); }

/// Follows an invitation to the room of a team boss.
void JoinTeam(const ChatData& line)
{
    const auto boss = InvitesTo(line);
    if (boss && autoJoinPk::Follow(TeamBossPort::GetRoomMessage(line.prote).first, boss->type))
        CloseChat();
}

/// Accepts an invitation to the guild war. The line contains the ids of the player and the city, the player's name and the room's name.
/// The room's name contains the player's name again. So if that has commas, each of them occurs twice, and the middle comma separates the
/// two names.
void JoinGuildFight(const ChatData& line)
{
    const auto items = values::SplitAll(line.prote);
    if (items.size() < 4 || !IsNumber(items[0]) || !IsNumber(items[1]))
        return;
    const auto rest = items.begin() + 2, room = items.size() % 2 == 0 ? rest + (items.end() - rest) / 2 : items.end() - 1;
    DataPort::guildFight->OpenInvitation(New<GuildFightInvite_VO>(json::object { { "uid", values::ParseInt(items[0]) },
        { "city", values::ParseInt(items[1]) }, { "name", fmt::format("{}", fmt::join(rest, room, ",")) },
        { "invite_uid", DataPort::user->Uid() }, { "room_id", fmt::format("{}", fmt::join(room, items.end(), ",")) } }));
    CloseChat();
}

/// Opens the page to which a private line leads: 1 small numbers of flowers, 2 large ones, 3 and 4 the notices about friends.
void OpenSocial(int32_t jump)
{
    if (jump < 1 || jump > 4)
        return;
    if (jump <= 2)
        DataPort::chat->ChatJump(jump == 1 ? SocialFlowerJumpType::SOCIALFLOWERONE : SocialFlowerJumpType::SOCIALFLOWERTWO);
    else
        DataPort::chat->ChatJump(SocialFlowerJumpType::SOCIALNOTICE);
}

}

Ptr<Base_teamboss> InvitesTo(const ChatData& line)
{
    const std::string type = line.jump == TeamBoss ? TeamBossPort::GetRoomMessage(line.prote).second : "";
    return IsNumber(type) ? TeamBosses::OfType(values::ParseInt(type)) : nullptr;
}

void FollowChatLink(const ChatData& line)
{
    const bool isBusy
        = (line.jump != TeamBoss && IsOpen(UIViewName::TEAMBOSS)) || (line.jump != GuildFight && IsOpen(UIViewName::GUILD_FIGHT));
    if (isBusy)
        return TipPort::ViewSys(Language::DebugGet(21510)); // "Leave this screen first."
    if (line.jump != TeamBoss && RoomBattle::KeepsPlayer())
        return;
    if (IsNumber(line.channel))
        return OpenSocial(line.jump);
    if (line.jump == WorldBoss) {
        MainController::OpenUI(UIViewName::WORLDBOSS, { .data = ChatSender::Read(line.name).uid });
    } else if (line.jump == TeamBoss) {
        JoinTeam(line);
    } else if (line.jump == GuildFight) {
        JoinGuildFight(line);
    }
}

bool IsShowMsg(std::string_view sender, int32_t jump)
{
    return jump != TeamBoss || values::Split(sender).size() < 2 || MainController::TeamBossRobotLV < ChatSender::Read(sender).lv;
}

// ---- One line ----

void ChatBubble::UpdateUI()
{
    const bool isSystem = data->type == ChatMsgType::SysMsg, isMine = data->type == ChatMsgType::MyMsg;
    const ChatSender sender = ChatSender::Read(data->name);
    uid_ = sender.uid;
    const std::string head
        = isMine ? DataPort::pet->getMainRoleHeadIconName() : PetPort::GetDressIconByDressID(sender.HeroId(), sender.coat);
    face->src = isSystem ? "ui/bell" : head.empty() ? "head/face" : "icon/head/" + head;
    txtName->text = Escaped(sender.name);
    txtLv->Shown(!isSystem && sender.lv > 0);
    txtLv->text = std::to_string(sender.lv);
    txtVip->Shown(sender.vip > 0);
    txtVip->text = Language::DebugGet(16) + std::to_string(sender.vip); // "VIP "
    txtTime->text = Escaped(sender.time);
    txtMsg->text = ChatText(data->msg);
    txtMsg->color = isMine ? "white" : "#CBB47D";
    txtJumpCell->Shown(data->jump != 0 && !isMine);
}

void ChatBubble::OnClickJump() { FollowChatLink(*data); }

void ChatBubble::OnPointerClick()
{
    if (uid_ != 0)
        TipPort::ViewUserInfoCity(std::to_string(uid_));
}

// ---- The lines of a channel ----

namespace {

constexpr double every = 0.12; // seconds between two redraws

}

void ChatList::OnCreate()
{
    List::OnCreate();
    uneven = true; // each cell is as high as its text
    if (cell.empty()) {
        cell = "ChatBubble";
        cellFor = [](const Any& row) -> std::string {
            const auto line = row.Record<ChatData>();
            return line && line->type == ChatMsgType::MyMsg ? "ChatBubbleMine" : "ChatBubble";
        };
    }
    DataPort::social->onValueChangedBlack.Add(*this, &ChatList::RemoveBlackChat);
}

void ChatList::OnEnable() { RemoveBlackChat(); }

void ChatList::OnDragBegin(const Touch& touch)
{
    List::OnDragBegin(touch);
    pulled();
}

void ChatList::Fill(const std::vector<Ptr<ChatData>>& lines)
{
    lines_.clear();
    for (const auto& line : lines)
        SendMsg(line);
    isFollowing_ = true;
    drawn_ = 0;
    isChanged_ = true;
}

void ChatList::SendMsg(Ptr<ChatData> line)
{
    const int32_t uid = ChatSender::Read(line->name).uid;
    if ((uid != 0 && DataPort::chat->HaseUIDChatBlack(std::to_string(uid))) || !IsShowMsg(line->name, line->jump))
        return;
    lines_.push_back(std::move(line));
    if (lines_.size() > 3 * size_t(most)) // older lines are removed even while the player is reading them
        lines_.erase(lines_.begin());
    isChanged_ = true;
}

void ChatList::GoToBottom()
{
    isFollowing_ = true;
    isChanged_ = true;
}

/// Redraws the list if lines have changed, but only a few times a second.
void ChatList::OnFrame()
{
    List::OnFrame();
    const double now = world.clock.RealNow();
    if (!isChanged_ || now - drawn_ < every)
        return;
    drawn_ = now;
    isChanged_ = false;
    Redraw();
}

/// Fills the list. If the player is looking at older lines, they stay visible.
void ChatList::Redraw()
{
    isFollowing_ = isFollowing_ || Rows().empty() || IsAtBottom();
    if (isFollowing_ && lines_.size() > size_t(most))
        lines_.erase(lines_.begin(), lines_.end() - most);
    Rows(lines_);
    if (!std::exchange(isFollowing_, false))
        return;
    BeginAt(int32_t(lines_.size()) - 1);
    CancelLater("UpdateBar");
    Later(0.1, "UpdateBar"); // when the new lines have got their height
}

/// Scrolls to the latest line.
void ChatList::UpdateBar()
{
    if (!lines_.empty())
        ScrollToRow(int32_t(lines_.size()) - 1);
}

void ChatList::RemoveBlackChat()
{
    const auto isGone = [](const auto& line) {
        const int32_t uid = ChatSender::Read(line->name).uid;
        return uid != 0 && DataPort::chat->HaseUIDChatBlack(std::to_string(uid));
    };
    if (std::erase_if(lines_, isGone) > 0)
        isChanged_ = true;
}

#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/chat-mail/mailport.h"
#include "data/chat-mail/records.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/unlocks/btnfunccelltype.h"

// The conditions under which mails and chats have a red dot.

using namespace RedMessage;

namespace {

/// Returns whether the node's mail is unread or contains unclaimed prizes.
bool IsLetterNews(const Node_Red& node)
{
    const auto mail = DataPort::mail->queue.Find(node.Id());
    return mail && MailBLL::IsMailRed(*mail);
}

/// Returns whether the chat has something new: unread lines, or a reminder of the guild's boss.
bool IsChatNews(const Node_Red&) { return DataPort::redV2->HasServerData(RedNodeType::Chat) || DataPort::guild->IsRemindedOfBoss(); }

const bool nodes = CheckNode("Node_Mail", { y邮件, [](auto&) { return DataPort::redV2->HasServerData(RedNodeType::Mail); } })
    && CheckNode("Node_MailCanGetPrize", { y邮件, IsLetterNews }) && CheckNode("Node_Chat", { l聊天, IsChatNews })
    && CheckNode("Node_ChatPrivateRecevice", { l聊天, [](const Node_Red& node) { return node.Id() == 1; } });

bool HasMailNews()
{
    return IsListed(RedType::Mail)
        || std::ranges::any_of(DataPort::mail->queue, [](const auto& mail) { return MailBLL::IsMailRed(*mail); });
}

const bool keys = CheckKey("mail", { y邮件 }, HasMailNews)
    && CheckKey("chat/sys", { l聊天 }, [] { return DataPort::redMessage->Mark("chat/sys") == 1; })
    && CheckKey("chat/private", { l聊天 }, [] { return DataPort::redMessage->Mark("chat/private") > 0; })
    && CheckKey("chat/notice", {}, [] { return DataPort::chat->isShowRed(); })
    // the leader or an elder of the guild has sent a reminder
    && CheckKey("chat/guildBoss", { g公会 }, [] { return DataPort::user->data->hitBoss == 1; })
    && CheckKey("chat", { .function = l聊天, .isKept = false }, [] { return IsRedBelow("chat/"); });

}

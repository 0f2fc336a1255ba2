#include "features/chat-mail/screens/chattest.h"

#include "net/request.h"

DESCRIBE(ChatTest, uid, tname, msg, onClickWorld, onClickUser, onClickSys)

void ChatTest::Send(const char* request)
{
    if (!uid->text.empty() && !tname->text.empty() && !msg->text.empty())
        Request(request, { { "tuid", uid->text }, { "name", tname->text }, { "msg", msg->text } }).Send(*this);
}

void ChatTest::onClickSys()
{
    if (!msg->text.empty())
        Request("Chat.TestSysChat", { { "msg", msg->text } }).Send(*this);
}

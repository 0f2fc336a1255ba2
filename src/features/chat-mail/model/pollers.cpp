#include "features/chat-mail/model/pollers.h"

#include "core/above/screens.h"
#include "data/chat-mail/mailport.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/townservice.h"
#include "net/request.h"

DESCRIBE(CheckForMailNew, UpdateTime)

static const bool registered = TownService<CheckForMailNew>("CheckForMailNew");

void CheckForMailNew::OnStart() { Repeat(0, 60, "UpdateTime"); }

/// Requests the list of mails if the player has reached the town and the last request was long enough ago.
void CheckForMailNew::UpdateTime()
{
    constexpr int32_t pause = 61; // in seconds; longer than the time between two calls, so usually every second call sends a request
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!DataPort::BaseInit || !DataPort::user || !above::screens->HasMain() || !OpenFunc::IsOpen(y邮件) || now - toJavaTime < pause)
        return;
    toJavaTime = now;
    Request("Mail.MyMails").Quietly().Send(*this, &CheckForMailNew::cbSever);
}

/// Looks for new mails in the server's reply, to show a red dot.
void CheckForMailNew::cbSever(const json::object& reply)
{
    if (const json::value* list = reply.if_contains("list"))
        DataPort::mail->CheckForMail(*list);
}

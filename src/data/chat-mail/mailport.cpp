#include "data/chat-mail/mailport.h"

#include "core/above/notices.h"
#include "data/base/loads.h"
#include "data/chat-mail/records.h"
#include "data/dots/redmessagev2.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

static const bool registered
    = DataPort::mail.Register() && OnReplyKey("mailInfo", [](const json::value& letters, auto&) { DataPort::mail->GetMails_cb(letters); });

void MailBLL::GetMails_cb(const json::value& value, Done answer)
{
    const json::object& row = RowOf(value);
    base_mail.clear();
    if (const json::value* templates = row.if_contains("baselist"))
        ForEachRow(*templates, [this](const json::object& each) {
            const auto made = NewRecord<Base_mail>(each);
            base_mail[made->id] = made;
        });
    if (const json::value* letters = row.if_contains("list"))
        queue.Replace(*letters);
    onValueChanged();
    if (answer)
        answer();
}

// ---- Requests ----

/// Sends a request to the server, and calls `take` with the reply, unless the player has logged out meanwhile.
void MailBLL::Ask(
    std::string_view request, json::object params, std::function<void(MailBLL& port, const json::object& reply)> take, Curtain curtain)
{
    const auto answer = [port = Ref<MailBLL>(*this), take = std::move(take)](const json::object& reply) {
        if (port)
            take(*port, reply);
    };
    SocketController::api(request, std::move(params), answer, {}, curtain);
}

/// Shows the prizes from a mail. If they contain experience that has raised the player's level, shows the new level, too.
static void ShowPrizes(const json::object& reply)
{
    if (above::notices->ShowAwardsIn(reply))
        above::notices->TellLevel();
}

/// Updates the red dots of the mailbox.
void MailBLL::Changed() { DataPort::redV2->UpdateAllNode("root/mail"); }

void MailBLL::GetMails(Done answer, Curtain curtain)
{
    const auto take = [answer](MailBLL& port, const json::object& reply) {
        port.GetMails_cb(reply, answer);
        port.Changed();
    };
    Ask("Mail.MyMails", {}, take, curtain);
}

void MailBLL::ReadMail(int32_t id, Done answer)
{
    Ask("Mail.ReadingMail", { { "id", std::to_string(id) } }, [id, answer](MailBLL& port, const json::object& reply) {
        if (reply.contains("Mail"))
            port.UpdataStatus(std::to_string(id), Read);
        answer();
    });
}

void MailBLL::GetMailPrize(int32_t id, Done answer)
{
    Ask("Mail.GetPrize", { { "id", std::to_string(id) } }, [id, answer](MailBLL& port, const json::object& reply) {
        const json::value* awards = reply.if_contains("awards");
        if (reply.contains("reason") && values::ParsedInt(reply.at("reason")) == 1 && awards
            && values::ParsedInt(RowOf(*awards).at("ok")) == 1) {
            port.UpdataStatus(std::to_string(id), Taken);
            ShowPrizes(reply);
        }
        port.TakeDeleted(reply);
        answer();
    });
}

void MailBLL::OneKeyGetMail(Done answer)
{
    Ask("Mail.OneKeyGetAll", {}, [answer](MailBLL& port, const json::object& reply) {
        ShowPrizes(reply);
        if (const json::value* ids = reply.if_contains("ids"))
            port.UpdataStatus(values::TextForm(*ids), Taken);
        port.TakeDeleted(reply);
        answer();
    });
}

void MailBLL::DelMail(const std::string& ids, Done answer)
{
    Ask("Mail.Delete", { { "id", ids } }, [answer, ids](MailBLL& port, const json::object& reply) {
        // "reason" means that the request has succeeded. Servers needn't list a single mail in "deleteMails".
        if (reply.contains("reason") && ids.find(',') == ids.npos)
            port.UpdataStatus(ids, Deleted);
        port.TakeDeleted(reply);
        answer();
    });
}

/// Marks the mails as deleted that the server has removed.
void MailBLL::TakeDeleted(const json::object& reply)
{
    if (const json::value* gone = reply.if_contains("deleteMails"))
        ForEachRow(*gone, [this](const json::object& mail) { UpdataStatus(values::TextForm(mail.at("id")), Deleted); });
}

// ---- States ----

void MailBLL::UpdataStatus(std::string_view ids, Status status)
{
    for (const auto& mail : queue)
        if (values::NamesId(ids, mail->id))
            mail->status = status;
    Changed();
}

void MailBLL::sortUserMailList()
{
    queue.Sort([](const auto& a, const auto& b) {
        return std::tuple(a->status, -a->endtime, -a->id) < std::tuple(b->status, -b->endtime, -b->id);
    });
}

bool MailBLL::IsOver(const User_mail& mail) { return mail.endtime < Singleton::Instance()->curServerTime(); }
bool MailBLL::HasPrizes(const User_mail& mail) { return mail.status < Taken && !mail.prizes.empty(); }
bool MailBLL::IsMailRed(const User_mail& mail) { return !IsOver(mail) && (mail.status == Unread || HasPrizes(mail)); }

void MailBLL::CheckForMail(const json::value& list)
{
    const auto isRed = [](const json::object& mail) { // a mail without a text uses that of a template, which may not be loaded yet
        return mail.contains("content") ? IsMailRed(*NewRecord<User_mail>(mail)) : values::ParsedInt(mail.at("status")) == Unread;
    };
    bool hasNews = false;
    ForEachRow(list, [&](const json::object& mail) {
        const bool isNew = checked_.insert(values::ParsedInt(mail.at("id"))).second;
        hasNews |= isNew && isRed(mail);
    });
    if (!hasNews)
        return;
    DataPort::redV2->SetServerIDStatus(RedMessage::RedNodeType::Mail);
    DataPort::redV2->AddCacheUpdate("mail");
    DataPort::redV2->UpdateDataByCache();
}

#include "features/chat-mail/model/mailport.h"

#include "data/ports/loads.h"
#include "data/records/mail.h"

static const bool known
    = DataPort::mail.Register() && OnReplyKey("mailInfo", [](const json::value& letters, auto&) { DataPort::mail->GetMails_cb(letters); });

void MailBLL::GetMails_cb(const json::value& value, std::function<void()> answer)
{
    const json::object& row = RowOf(value);
    if (const json::value* templates = row.if_contains("baselist")) {
        base_mail.clear();
        ForEachRow(*templates, [this](const json::object& each) {
            const auto made = NewRecord<Base_mail>(each);
            base_mail[made->id] = made;
        });
    }
    if (const json::value* letters = row.if_contains("list"))
        queue.Replace(*letters);
    onValueChanged();
    if (answer)
        answer();
}

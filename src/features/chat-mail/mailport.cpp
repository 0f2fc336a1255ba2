#include "mailport.h"

#include "data/ports/loads.h"
#include "core/theworld.h"
#include "data/records/mail.h"
#include "data/tables/social.h"

static const bool known = DataPort::mail.Register()
    && OnReplyKey("mailInfo", [](const json::value& letters, auto&) { DataPort::mail->GetMails_cb(letters); });

void MailBLL::GetMails_cb(const json::value& value, std::function<void()> answer)
{
    const json::object& row = RowOf(value);
    if (const json::value* templates = row.if_contains("baselist")) {
        auto& known = TheWorld().Get<MailTemplates>().byId;
        known.clear();
        ForEachRow(*templates, [&](const json::object& each) {
            const auto made = NewRecord<Base_mail>(each);
            known[made->id] = made;
        });
    }
    if (const json::value* letters = row.if_contains("list"))
        queue.Replace(*letters);
    onValueChanged();
    if (answer)
        answer();
}

#include "data/chat-mail/records.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/chat-mail/mailport.h"

RECORD(User_mail)
{
    REQUIRED(Int, id, mid);
    REQUIRED(Text, sid, sname, savatar, scareer);
    REQUIRED(Int, uid, status);
}

namespace {

/// Creates a template from the row itself, for a mail that refers to none.
Base_mail Own(const json::object& row)
{
    Base_mail own;
    own.prizes = values::Text(row.at("prizes"));
    own.endtime = values::Int(row.at("expirationTime"));
    own.content = values::Text(row.at("content"));
    own.title = values::Text(row.at("title"));
    return own;
}

}

void User_mail::Update(const json::object& row)
{
    Fill(row);
    const auto& templates = DataPort::mail->base_mail;
    const auto found = templates.find(mid);
    const Base_mail letter = found == templates.end() ? Own(row) : *found->second;
    title = letter.title;
    content = letter.content;
    prizes = letter.prizes;
    time = letter.time;
    startlv = letter.startlv;
    endlv = letter.endlv;
    regtime_s = letter.regtime_s;
    regtime_e = letter.regtime_e;
    starttime = letter.starttime;
    endtime = letter.endtime;
    url = letter.url;
}

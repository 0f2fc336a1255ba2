#pragma once

#include "data/ports/port.h"
#include "data/records/recordlist.h"


struct User_mail;

/// The player's letters.
class MailBLL : public Port {
public:
    /// A list of letters with the templates that they are made of.
    void GetMails_cb(const json::value& value, std::function<void()> answer = {});

    Signal<> onValueChanged;
    RecordList<User_mail> queue;
};

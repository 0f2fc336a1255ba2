#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"
#include "data/tables/social.h"

#include <map>

struct User_mail;

/// The player's letters.
class MailBLL : public Port {
public:
    /// A list of letters with the templates that they are made of.
    void GetMails_cb(const json::value& value, std::function<void()> answer = {});

    Signal<> onValueChanged;
    RecordList<User_mail> queue;
    /// Texts and prizes that many letters share, by id.
    std::map<int32_t, Ptr<Base_mail>> base_mail;
};

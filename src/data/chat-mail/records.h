#pragma once

#include "data/base/record.h"

/// A mail. If it has a template, its texts and prizes come from there; the mail port stores the templates.
struct User_mail : Record<User_mail> {
    void Update(const json::object& row);

    int32_t id = 0, mid = 0; // `mid` is the id of the template, if the mail has one
    std::string sid, sname, savatar, scareer; // the sender
    int32_t uid = 0;
    std::string title, content, prizes;
    int32_t time = 0, startlv = 0, endlv = 0, regtime_s = 0, regtime_e = 0, starttime = 0, endtime = 0;
    int32_t status = 0; // 0 new, 1 read, 2 prizes collected, 3 deleted
    std::string url;
};

#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct Base_noticeAct;
struct User_noticeAct;

/// The notices that advertise running activities, in the server's order, and the player's settings for them.
class NoticeAct_port : public Port {
public:
    void LoadNoticeActUser(const json::value& value);
    void LoadNoticeActList(const json::value& value);

    Signal<> onValueChangedUser, onValueChangedList;
    Ptr<User_noticeAct> userData;
    std::vector<Ptr<Base_noticeAct>> listData;
};

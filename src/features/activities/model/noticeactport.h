#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct Base_noticeAct;
struct User_noticeAct;

/// Notices of activities, and which the player has seen.
class NoticeAct_port : public Port {
public:
    void LoadNoticeActUser(const json::value& value);
    void LoadNoticeActList(const json::value& value);

    Signal<> onValueChangedUser, onValueChanged;
    Ptr<User_noticeAct> userNoticeAct;
    std::vector<Ptr<Base_noticeAct>> listNoticeAct;
};

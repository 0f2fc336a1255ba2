#include "features/activities/model/noticeactport.h"

#include "data/activities/records.h"
#include "data/base/loads.h"
#include "data/social/rows.h"
#include "data/unlocks/openfunc.h"

static const bool registered = DataPort::noticeAct.Register()
    && Loads("user_noticeAct", DataPort::noticeAct, &NoticeAct_port::LoadNoticeActUser)
    && Loads("NoticeActList", DataPort::noticeAct, &NoticeAct_port::LoadNoticeActList)
    // The news button (561) is hidden while there are no notices.
    && OpenFunc::OnlyIf(561, [] { return !DataPort::noticeAct->listData.empty(); });

void NoticeAct_port::LoadNoticeActUser(const json::value& value)
{
    Refresh(userData, value);
    onValueChangedUser();
}

void NoticeAct_port::LoadNoticeActList(const json::value& value)
{
    listData.clear();
    ForEachRow(value, [this](const json::object& row) { listData.push_back(NewRecord<Base_noticeAct>(row)); });
    onValueChangedList();
}

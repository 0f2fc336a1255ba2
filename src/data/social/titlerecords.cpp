/*
 * Turns JSON rows into title records and keeps the player's list of them, one per `tid`. Each row
 * is checked against the title table, stored, and then passed on for announcement if it is earned
 * but not yet told.
 */
#include "data/social/titlerecords.h"

#include "data/base/dataport.h"
#include "data/base/keys.h"
#include "data/base/recordlist.h"
#include "data/base/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/newtitleport.h"
#include "data/social/rows.h"

RECORD(User_title)
{
    KEYS(Int, uid, timeType, progress, id, tid, status);
    KEY("ET", Int, endTime);
    KEYS(Int, isGet);
}

RECORD(User_Title_Data) { KEYS(Int, uid, timeType, progress, id, tid, status, equip); }

Ptr<Base_title> User_title::baseTitle() const { return Rows<Base_title>().Find(tid); }
Ptr<Base_title> User_Title_Data::BaseTitle() const { return Rows<Base_title>().Find(tid); }

void User_title_Manager::SetData(const json::value& rows)
{
    // The list isn't cleared first, so titles missing from these rows stay as they were.
    ForEachRow(rows, [this](const json::object& row) { setOneData(row); });
}

void User_title_Manager::setOneData(const json::object& row)
{
    const Ptr<User_title> title = NewRecord<User_title>(row);
    if (!title->baseTitle())
        return;
    // The pointer is replaced, not the record's content, so code that still holds the old pointer
    // doesn't see the update.
    const auto known = std::ranges::find_if(listUserTitleData, [&](const auto& each) { return each->tid == title->tid; });
    if (known == listUserTitleData.end())
        listUserTitleData.push_back(title);
    else
        *known = title;
    // 0: the player hasn't been told about it yet
    if (title->isGet == 0 && title->IsOwned() && DataPort::titleRecevie)
        DataPort::titleRecevie->Add(*title);
}

Ptr<User_title> User_title_Manager::UserSpecialTitle() const
{
    const Ptr<User>& user = DataPort::user->GetUser();
    // 0 stands for no worn title, also while there is no user.
    const int32_t worn = user ? user->tid : 0;
    const auto found = std::ranges::find_if(listUserTitleData, [&](const auto& each) { return each->tid == worn; });
    return worn == 0 || found == listUserTitleData.end() ? nullptr : *found;
}

#include "features/chat-mail/screens/userinfolist.h"

#include "data/base/recordlist.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/mainscreen/cameraplayerinfo.h"

DESCRIBE(UserInfoListCell, player)
DESCRIBE(UserInfoList, list, OnPick)

void UserInfoList::OnBeforeShow()
{
    rows_.clear();
    list->Rows(rows_);
    const Any data = GetPinelineData();
    const auto* uids = data.Value<std::vector<int32_t>>();
    if (!uids)
        return;
    CameraPlayerInfo::isClick = false; // a touch on other characters must not open a second list
    for (const int32_t uid : *uids)
        Request("Chat.GetChatPlayerData", { { "ouid", uid } }).Send(*this, &UserInfoList::AddRow);
}

void UserInfoList::OnDestroy() { CameraPlayerInfo::isClick = true; }

namespace {

/// Returns the number of the coat that a player wears, or 0. The player's picture depends on it.
int32_t CoatOf(const json::object& player)
{
    int32_t coat = 0;
    if (const json::value* dresses = player.if_contains("dresses"))
        ForEachRow(*dresses, [&](const json::object& each) {
            const auto dress = NewRecord<User_dress>(each);
            if (const auto row = dress->BaseDress(); dress->isequip && row && row->IsForBody())
                coat = row->id;
        });
    return coat;
}

}

/// Adds a row for a player, unless that player has gone offline meanwhile.
void UserInfoList::AddRow(const json::object& reply)
{
    const json::value* pets = reply.if_contains("pets");
    if (reply.contains("noPlayer") || !pets || !pets->is_array() || pets->get_array().empty())
        return;
    const json::object& role = pets->get_array().front().as_object();
    const auto row = New<UserInfoListCellVo>();
    row->uid = values::TextForm(role.at("uid"));
    row->player = { .name = values::TextForm(reply.at("name")),
        .lv = values::IntIn(reply, "lv"),
        .power = values::IntIn(reply, "fight"),
        .roleId = values::ParsedInt(role.at("pid")),
        .dressId = CoatOf(reply),
        .vip = values::IntIn(reply, "vip") };
    rows_.push_back(row);
    list->Rows(rows_);
}

void UserInfoList::OnPick(int32_t row)
{
    if (row >= 0 && row < std::ssize(rows_))
        TipPort::ViewUserInfoCity(rows_[size_t(row)]->uid);
}

#include "core/log.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/guild/port.h"
#include "features/guild/screens/guildmember.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

// The tab of the guild's home on which the leader and the elders accept new members.

Guild_ManageVo::Guild_ManageVo(const Ptr<User_guild_apply>& application, const json::object& player)
    : name(values::TextIn(player, "name"))
    , lv(values::IntIn(player, "lv"))
    , fight(values::IntIn(player, "fight"))
    , uid(application->uid)
    , time(application->time)
    , roleId(values::IntIn(player, "roleId"))
    , userApply(application)
{
    spdlog::debug("公会:uid{} {}", uid, name); // "guild: …"
}

/// Opens the tab with the applications.
void Guild_Member::OnClickApply()
{
    CloseAllObj();
    listPage->Shown(true);
    currSelectVO = nullptr;
    type_curr = Applications;
    toGetApply();
}

/// Updates the list if somebody applies while the tab is open.
void Guild_Member::OnNews()
{
    const bool isNew = DataPort::redV2->HasServerData(RedMessage::RedNodeType::Guild_Info_Duty);
    if (!isNew || type_curr != Applications || !object->ActiveInScene())
        return;
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Guild_Info_Duty);
    LookAgain();
}

/// Requests the applications again, at most once a second. A call that comes too early is repeated later.
void Guild_Member::LookAgain()
{
    if (type_curr != Applications || !pace_.IsTime(*this, "LookAgain"))
        return;
    AskForApplications(Curtain::Hide);
}

/// Empties the list and requests the applications.
void Guild_Member::toGetApply()
{
    dataList.clear();
    updataUI();
    tbView->Shown(false); // until the reply comes, as an empty list says that nobody has applied
    AskForApplications(Curtain::Show);
}

/// Requests the players who have applied to join the guild.
void Guild_Member::AskForApplications(Curtain curtain)
{
    const auto my = DataPort::guild->GetMyMember();
    if (!my)
        return;
    Request request("Guild.applyMember", { { "gid", my->gid } });
    if (curtain == Curtain::Hide)
        request.Quietly();
    request.Send(*this, &Guild_Member::ShowApplications);
}

/// Fills the list. An application is left out if the reply contains no data of the player who sent it.
void Guild_Member::ShowApplications(const json::object& reply)
{
    if (type_curr != Applications)
        return;
    if (const json::value* list = reply.if_contains("applylist"); list && list->is_array()) {
        dataList.clear();
        DataPort::guild->SetHaveMemberApply(!list->get_array().empty());
        const json::value* people = reply.if_contains("userlist");
        ForEachRow(*list, [&](const json::object& row) {
            const auto application = NewRecord<User_guild_apply>(row);
            if (people && people->is_array())
                for (const json::value& each : people->get_array())
                    if (each.is_object() && each.get_object().contains("uid") && values::ParsedInt(each.at("uid")) == application->uid) {
                        dataList.push_back(New<Guild_ManageVo>(Guild_ManageVo(application, each.get_object())));
                        break;
                    }
        });
    }
    updataUI();
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Guild_Info_Duty);
    DataPort::redV2->UpdateAllNode("root/guild");
}

/// Accepts all applications if `type` is 1, and refuses them if `type` is 0.
void Guild_Member::toJava(int32_t type) { Request("Guild.Audit", { { "type", type } }).Send(*this, &Guild_Member::removeApply); }

void Guild_Member::removeApply(const json::object& reply)
{
    if (type_curr != Applications)
        return;
    for (const char* key : { "deleteuid", "adduid" })
        if (const json::value* uids = reply.if_contains(key))
            deleteApplyList(values::TextForm(*uids));
    DataPort::redV2->UpdateAllNode("root/guild");
}

/// Removes the applications of these players from the list. `uids` contains their ids, separated by commas.
void Guild_Member::deleteApplyList(std::string_view uids)
{
    const std::vector<std::string> gone = values::Split(uids);
    std::erase_if(dataList, [&](const auto& row) { return std::ranges::find(gone, std::to_string(row->uid)) != gone.end(); });
    DataPort::guild->SetHaveMemberApply(!dataList.empty());
    updataUI();
}

/// Accepts the application if `type` is 1, and refuses it if `type` is 0.
void Guild_MemberCell::Answer(int32_t type)
{
    if (!guard_.Takes(world))
        return;
    Request("Guild.Audit", { { "fid", data->uid }, { "type", type } })
        .Finishes()
        .Send(*this, [](Guild_MemberCell&, const json::object& reply) {
            if (const auto panel = Guild_Member::instance())
                panel->removeApply(reply);
        });
}

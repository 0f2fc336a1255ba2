#include "data/social/port.h"

#include "core/above/notices.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/chat-mail/noteport.h"
#include "data/dots/redmessagev2.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/shop/vipport.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "platform/ui/richtext.h"
#include "platform/values/members.h"

static const bool registered = DataPort::social.Register() && Loads("user_social", DataPort::social, &SocialBLL::LoadUserSocial)
    && OnReplyKey("user_social_black", [](const json::value& list, auto&) { DataPort::social->PostGetBlackFriendCb(list); })
    && OnReplyKey("socialBlack", [](const json::value&, const json::object& reply) { DataPort::social->LoadBlackChat(reply); })
    && OnBroadcast("SocialGone", [](const json::object&) { DataPort::social->onNoticeGone(); })
    && OnBroadcast("flower999", [](const json::object& push) { DataPort::social->CreateFlower999Tip(push); });

void SocialBLL::SocialFriendInfo::SetData(const json::object& row)
{
    values::Read(row, "uid", uid);
    values::Read(row, "lv", lv);
    values::Read(row, "vip", vip);
    values::Read(row, "fight", fight);
    values::Read(row, "roleId", iconId);
    values::Read(row, "status", status);
    values::Read(row, "flower", flower);
    values::Read(row, "timeLogin", timeLogin);
    values::Read(row, "tid", tid);
    values::Read(row, "name", name);
    const int32_t dress = values::IntIn(row, "dressid");
    const auto costume = dress ? DataPort::dress->ListBaseDress.Find(dress) : nullptr;
    dressid = costume ? costume->head : "";
}

SocialBLL::SocialBLL()
    : BlackFriendsChat(&User_social_blackChat::fid)
{
}

void SocialBLL::LoadUserSocial(const json::value& value)
{
    Refresh(uSocial, value);
    onValueChanged(uSocial);
}

void SocialBLL::LoadBlackChat(const json::object& reply)
{
    const json::value* list = reply.if_contains("socialBlack");
    if (!list || list->is_null())
        return;
    ForEachRow(*list, [this](const json::object& row) {
        if (row.contains("remove"))
            BlackFriendsChat.Remove(BlackFriendsChat.IdOf(row));
        else
            DataPort::redV2->RemoveChatPrivate(std::to_string(BlackFriendsChat.Load(row).record->fid));
    });
    DataPort::chat->RemoveUIDChatBlack();
    onValueChangedBlack();
}

void SocialBLL::PostGetBlackFriendCb(const json::value& value, Done answer)
{
    BlackFriends.clear();
    ForEachRow(value, [this](const json::object& row) { BlackFriends.push_back(NewRecord<User_social_black>(row)); });
    if (answer)
        answer();
}

void SocialBLL::CreateFlower999Tip(const json::object& push)
{
    const auto name = [&](const char* key) { return Escaped(values::TextIn(push, key)); };
    DataPort::note->AddNote(push.at("activeCodeInfo"));
    // "{0} received 999 flowers from {1}!" Translations may name them in a different order.
    above::notices->Announce("<color=#FFF36EFF>" + M::Language::DebugGet(13085, { name("acceptName"), name("giveName") }) + "</color>");
}

// ---- Lists ----

namespace {

/// Returns whether the text, a list of ids separated by commas, contains this id.
bool Names(std::string_view ids, int32_t id) { return Port_chat::HasPlayer(ids, std::to_string(id)); }

}

void SocialBLL::SortFriends()
{
    const auto rank = [](const auto& one) { return std::tuple(one->fight, one->vip, one->lv, std::string_view(one->name)); };
    std::ranges::stable_sort(Friends, std::greater(), rank);
}

void SocialBLL::GetMyFriendSort(People& people)
{
    std::ranges::stable_sort(
        people, std::greater(), [](const auto& one) { return std::tuple(one->status, one->fight, one->vip, one->lv); });
}

void SocialBLL::AddFriend(Ptr<SocialFriendInfo> info)
{
    if (!info)
        return;
    DelFriendNotice(info->uid);
    Friends.push_back(std::move(info));
    SortFriends();
}

void SocialBLL::DelFriendNotice(int32_t uid)
{
    std::erase_if(Friends, [uid](const auto& one) { return one->uid == uid; });
}

void SocialBLL::DelNotice(std::string_view ids)
{
    std::erase_if(Action_Notice, [&](const auto& gift) { return Names(ids, gift->id); });
}

void SocialBLL::UpdateApplyNotice(std::string_view fids)
{
    for (const auto& request : ActionNoticeApply)
        request->isGive = request->isGive || Names(fids, request->fid);
}

void SocialBLL::DelectMakeFriend_notice(int32_t id)
{
    std::erase_if(MakeFriend_Notice, [id](const auto& request) { return request->id == id; });
    DataPort::redV2->UpdateAllNode("root/social");
}

// ---- Questions ----

bool SocialBLL::CheckInBlack(std::string_view fid) const
{
    return AnyOf(BlackFriends, [&](const User_social_black& black) { return std::to_string(black.fid) == fid; });
}

bool SocialBLL::IsFriend(std::string_view fid) const { return uSocial && Port_chat::HasPlayer(uSocial->fids, fid); }

std::vector<std::string> SocialBLL::NotGiven() const
{
    std::vector<std::string> ids = uSocial ? values::Split(uSocial->fids) : std::vector<std::string>();
    std::erase_if(ids, [this](const std::string& id) { return Port_chat::HasPlayer(uSocial->sendids, id); });
    return ids;
}

bool SocialBLL::chkSendActionMax() const { return !uSocial || uSocial->send_action < 1; }
bool SocialBLL::chkGetActionMax() const { return !uSocial || uSocial->accept_action < 1; }

int32_t SocialBLL::GetSocialNoticeNum() const
{
    const auto gifts = std::min<int64_t>(std::ssize(Action_Notice), uSocial ? std::max(uSocial->accept_action, 0) : 0);
    const auto requests
        = chkSendActionMax() ? 0 : std::ranges::count_if(ActionNoticeApply, [](const auto& request) { return !request->isGive; });
    return static_cast<int32_t>(std::ssize(MakeFriend_Notice) + std::ssize(InivteGuild_notice) + gifts + requests);
}

int32_t SocialBLL::DEFAULT_NUMBEROF_FRIENDS() const
{
    if (limit_ != 0)
        return limit_;
    const auto row = DataPort::vip->SelectFirstBase(DataPort::user->data ? DataPort::user->data->vip : 0);
    return row ? row->friendLimit : 0;
}

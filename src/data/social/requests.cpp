#include "core/above/notices.h"
#include "core/above/screens.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dots/redmessagev2.h"
#include "data/maids/farmport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/texts/language.h"
#include "game/uiviewname.h"
#include "net/socketcontroller.h"
#include "platform/values/members.h"

// The requests that SocialBLL sends to the server.

using M::Language;

namespace {

/// Returns the object at `key`, or null if there is none.
const json::object* BlockOf(const json::object& reply, std::string_view key)
{
    const json::value* block = reply.if_contains(key);
    return block ? block->if_object() : nullptr;
}

void Run(const SocialBLL::Done& answer)
{
    if (answer)
        answer();
}

void Run(const SocialBLL::Ids& answer, const std::string& ids)
{
    if (answer)
        answer(ids);
}

}

/// Sends a request. `take` is called with the reply, unless the port has been destroyed meanwhile.
void SocialBLL::Ask(std::string_view request, json::object params, Take take, Curtain curtain)
{
    const auto answered = [port = Ref<SocialBLL>(*this), take = std::move(take)](const json::object& reply) {
        if (port)
            take(*port, reply);
        if (port)
            port->onListsChanged();
    };
    SocketController::api(request, std::move(params), answered, {}, curtain);
}

// ---- Replies ----

/// Loads the player's social record from a reply. Emits no signal, so the caller has to update the screens.
void SocialBLL::TakeSocial(const json::object& reply)
{
    if (const json::object* social = BlockOf(reply, "user_social"))
        Refresh(uSocial, *social);
}

/// Stores the data of the players to whom the records of this part refer.
void SocialBLL::LoadPeople(const json::object& block)
{
    const json::value* people = block.if_contains("noticeInfo");
    if (people)
        ForEachRow(*people, [this](const json::object& row) {
            const auto one = NewRecord<SocialFriendInfo>(row);
            known_[one->uid] = one;
        });
}

/// Replaces `list` with the rows at `key`, if there are any, and links each record to the data of the player whom it names.
template <class T>
void SocialBLL::LoadBlock(
    const json::object& block, std::string_view key, std::vector<Ptr<T>>& list, int32_t T::* player, Ptr<SocialFriendInfo> T::* info)
{
    LoadPeople(block);
    if (const json::value* rows = block.if_contains(key); rows && !rows->is_null()) {
        list.clear();
        ForEachRow(*rows, [&](const json::object& row) { list.push_back(NewRecord<T>(row)); });
    }
    for (const auto& record : list)
        if (const auto found = known_.find((*record).*player); found != known_.end())
            (*record).*info = found->second;
}

namespace {

/// Replaces a list of players with the rows at `key`, if there are any.
void LoadList(const json::object& block, std::string_view key, SocialBLL::People& people)
{
    const json::value* rows = block.if_contains(key);
    if (!rows || rows->is_null())
        return;
    people.clear();
    ForEachRow(*rows, [&](const json::object& row) { people.push_back(NewRecord<SocialFriendInfo>(row)); });
}

}

void SocialBLL::TakeFriends(const json::object& block)
{
    LoadList(block, "socialFriends", Friends);
    SortFriends();
    if (const json::value* limit = block.if_contains("DEFAULT_NUMBEROF_FRIENDS"))
        limit_ = values::ParsedInt(*limit);
}

/// Loads the reply that contains all social data: friends, requests, gifts, invitations and blocked players.
void SocialBLL::TakeAll(const json::object& reply)
{
    isInitData = true;
    TakeSocial(reply);
    if (const auto* block = BlockOf(reply, "friends"))
        TakeFriends(*block);
    if (const auto* block = BlockOf(reply, "askForList")) {
        LoadBlock(*block, "uApplyforNotice", MakeFriend_Notice, &user_social_fid_applyfor::apply_id, &user_social_fid_applyfor::info);
        OnFriendValueChange();
    }
    if (const auto* block = BlockOf(reply, "actionNotice"))
        LoadBlock(*block, "uActionNotice", Action_Notice, &user_social_action_notice::fid, &user_social_action_notice::info);
    if (const auto* block = BlockOf(reply, "randUsers"); block && RandUser.empty())
        LoadList(*block, "socialRandUsers", RandUser);
    if (const auto* block = BlockOf(reply, "actionApply"))
        LoadBlock(*block, "uActionApply", ActionNoticeApply, &User_social_action_apply::fid, &User_social_action_apply::info);
    if (const json::value* blacks = reply.if_contains("blacks"))
        PostGetBlackFriendCb(*blacks);
    if (const auto* block = BlockOf(reply, "guildApply"))
        LoadBlock(*block, "uGuildApply", InivteGuild_notice, &User_social_guild_apply::fid, &User_social_guild_apply::info);
    std::ranges::stable_sort(MakeFriend_Notice, {}, [](const auto& request) { return request->id; });
    std::ranges::stable_sort(InivteGuild_notice, {}, [](const auto& request) { return request->id; });
    SortOutNewFaces();
}

void SocialBLL::SortOutNewFaces()
{
    std::erase_if(RandUser, [this](const auto& face) {
        return IsFriend(std::to_string(face->uid))
            || std::ranges::find(BlackFriends, face->uid, &User_social_black::fid) != BlackFriends.end()
            || std::ranges::find(MakeFriend_Notice, face->uid, &user_social_fid_applyfor::apply_id) != MakeFriend_Notice.end();
    });
}

// ---- Requests ----

void SocialBLL::Get(Done answer, Curtain curtain)
{
    const auto take = [answer](SocialBLL& port, const json::object& reply) {
        port.TakeAll(reply);
        Run(answer);
    };
    Ask("Social.Get", {}, take, curtain);
}

void SocialBLL::GetFriends(Done answer)
{
    Ask("Social.getFriends", {}, [answer](SocialBLL& port, const json::object& reply) {
        port.TakeFriends(reply);
        Run(answer);
    });
}

void SocialBLL::GetMakeFriendNotice(Done answer)
{
    Ask("Social.getMakeFriendNotice", {}, [answer](SocialBLL& port, const json::object& reply) {
        port.TakeAll({ { "askForList", reply } });
        Run(answer);
    });
}

void SocialBLL::GetActionNotice(Done answer)
{
    Ask("Social.getActionNotice", {}, [answer](SocialBLL& port, const json::object& reply) {
        port.LoadBlock(reply, "uActionNotice", port.Action_Notice, &user_social_action_notice::fid, &user_social_action_notice::info);
        Run(answer);
    });
}

void SocialBLL::GetRandUsers(Done answer, int32_t num)
{
    Ask("Social.getRandUsers", { { "num", num } }, [answer](SocialBLL& port, const json::object& reply) {
        LoadList(reply, "socialRandUsers", port.RandUser);
        Run(answer);
    });
}

void SocialBLL::GetFlowerLog(Done answer, Curtain curtain)
{
    const auto take = [answer](SocialBLL& port, const json::object& reply) {
        if (const auto* block = BlockOf(reply, "user_social_flower"))
            port.LoadBlock(*block, "flowerlist", port.UserSocialFlower, &User_social_flower::fid, &User_social_flower::socialFriendInfo);
        if (const auto* block = BlockOf(reply, "user_social_flower_log"))
            port.LoadBlock(
                *block, "loglist", port.UserSocialFlowerLog, &User_social_flower_log::fid, &User_social_flower_log::socialFriendInfo);
        Run(answer);
    };
    Ask("Social.getUserFlower", {}, take, curtain);
}

void SocialBLL::Search(const std::string& keys, Done answer)
{
    const auto& user = DataPort::user->data;
    if (user && (keys == std::to_string(user->uid) || keys == user->name))
        return above::notices->Say(Language::DebugGet(19090)); // "That is you."
    Ask("Social.Search", { { "keys", keys } }, [answer](SocialBLL& port, const json::object& reply) {
        if (!reply.contains("socialRandUsers"))
            return above::notices->Say(Language::DebugGet(19089)); // "Nobody found."
        LoadList(reply, "socialRandUsers", port.SearchUser);
        port.SearchUser.resize(std::min<size_t>(port.SearchUser.size(), 1));
        Run(answer);
    });
}

void SocialBLL::DelFriend(const std::string& fid, Ids answer)
{
    Ask("Social.DelFriend", { { "fid", fid } }, [fid, answer](SocialBLL& port, const json::object& reply) {
        port.TakeSocial(reply);
        const std::string gone = values::TextIn(reply, "delid");
        if (!gone.empty()) {
            port.DelFriendNotice(values::ParseInt(gone));
            if (DataPort::farm)
                DataPort::farm->DelUserFarmFriends(gone);
            above::notices->Say(Language::DebugGet(13084)); // "You are no longer friends."
        }
        port.UpdateApplyNotice(fid);
        Run(answer, gone);
    });
}

void SocialBLL::SendActions(const std::string& fids, Done answer)
{
    if (chkSendActionMax())
        return above::notices->Say(Language::DebugGet("social/givenall"));
    Ask("Social.giveAction", { { "fids", fids } }, [fids, answer](SocialBLL& port, const json::object& reply) {
        port.TakeSocial(reply);
        if (const std::string awards = values::TextIn(reply, "addWards"); reply.contains("user_social") && !awards.empty()) {
            if (const auto parts = values::Split(awards, ':'); parts.size() == 2 && parts[0] == "action")
                above::notices->Say(Language::DebugGet(13086, { parts[1] })); // "You got {0} stamina for it."
            above::notices->ShowAwards(awards);
        }
        if (port.uSocial) // The server may have given stamina to fewer friends than requested, because of the daily limit.
            port.UpdateApplyNotice(port.uSocial->sendids);
        Run(answer);
    });
}

void SocialBLL::RequestFriActions(Done answer)
{
    Ask("Social.AskForAction", {}, [answer](SocialBLL&, const json::object&) { Run(answer); });
}

void SocialBLL::GetAction(const std::string& ids, Ids answer)
{
    if (chkGetActionMax())
        return above::notices->Say(Language::DebugGet("social/takenall"));
    Ask("Social.getActionGift", { { "ids", ids } }, [answer](SocialBLL& port, const json::object& reply) {
        if (const std::string awards = values::TextIn(reply, "addWards"); !awards.empty())
            above::notices->ShowAwards(awards);
        port.TakeSocial(reply);
        if (!reply.contains("delId"))
            return;
        port.DelNotice(values::TextIn(reply, "delId"));
        Run(answer, values::TextIn(reply, "delId"));
    });
}

void SocialBLL::MakeFriendAgree(const std::string& id, Ids answer)
{
    Ask("Social.AskForPass", { { "id", id } }, [answer](SocialBLL& port, const json::object& reply) {
        if (reply.contains("frimax")) {
            above::notices->Say(Language::DebugGet(13035)); // "One of you has no room for more friends."
            return Run(answer, "");
        }
        port.TakeSocial(reply);
        Run(answer, values::TextIn(reply, "addid"));
    });
}

void SocialBLL::MakeFriendAskFor(const std::string& fid, Done answer)
{
    Ask("Social.makeFriendAskFor", { { "fid", fid } }, [answer](SocialBLL&, const json::object&) { Run(answer); });
}

void SocialBLL::MakeFriendCancel(const std::string& id, Ids answer)
{
    Ask("Social.AskForCancel", { { "id", id } },
        [answer](SocialBLL&, const json::object& reply) { Run(answer, values::TextIn(reply, "delids")); });
}

void SocialBLL::chkIsFriend(int32_t fid, std::function<void(bool)> answer)
{
    Ask("Social.IsFriend", { { "fid", std::to_string(fid) } }, [answer](SocialBLL&, const json::object& reply) {
        if (answer && reply.contains("is"))
            answer(values::ParsedBool(reply.at("is")));
    });
}

void SocialBLL::SendFlowerPerson(const std::string& fid, Done opened, Done closed)
{
    Ask("Chat.openFlower", { { "fid", fid } }, [opened, closed](SocialBLL&, const json::object& reply) {
        const auto receiver = NewRecord<SocialFriendInfo>(reply.at("friendinfo").as_object());
        above::screens->OpenAtOnce(UIViewName::SOCIALSENDFLOWER, receiver);
        if (closed)
            above::screens->WhenClosed(UIViewName::SOCIALSENDFLOWER, closed);
        Run(opened);
    });
}

/// Handles the reply after a player was blocked. Blocking ends a friendship and deletes that player's requests.
void SocialBLL::OnBlacked(const json::object& reply)
{
    const json::value* black = reply.if_contains("blacks");
    if (!black)
        return;
    ForEachRow(*black, [this](const json::object& row) {
        const auto one = NewRecord<User_social_black>(row);
        std::erase_if(BlackFriends, [&](const auto& other) { return other->fid == one->fid; });
        BlackFriends.push_back(one);
        DelFriendNotice(one->fid);
        std::erase_if(MakeFriend_Notice, [&](const auto& ask) { return ask->apply_id == one->fid; });
        std::erase_if(InivteGuild_notice, [&](const auto& invitation) { return invitation->fid == one->fid; });
    });
    SortOutNewFaces();
}

void SocialBLL::AddBlack(const std::string& fid, Done answer)
{
    Ask("Social.addBlack", { { "fid", values::ParseInt(fid) } }, [answer](SocialBLL& port, const json::object& reply) {
        port.TakeSocial(reply);
        port.OnBlacked(reply);
        above::notices->Say(Language::DebugGet(13040)); // "This player is blocked."
        Run(answer);
    });
}

void SocialBLL::RemoveBlack(const std::string& fid, Done answer)
{
    Ask("Social.removeBlack", { { "fid", values::ParseInt(fid) } }, [fid, answer](SocialBLL& port, const json::object&) {
        std::erase_if(port.BlackFriends, [&](const auto& black) { return std::to_string(black->fid) == fid; });
        Run(answer);
    });
}

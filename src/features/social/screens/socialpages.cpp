#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/settings.h"
#include "data/social/records.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "features/social/screens/socialfd.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

// The pages of SocialFD for suggested players, notices and blocked players.

DESCRIBE(Social_AddMyFriends_Item, player, makeFriendAskFor, OnFace)
DESCRIBE(Social_AddMyFriends, tbView, searchTxt, myUidTxt, search, OnClickChange)
DESCRIBE(Social_Notice_Item, player, txtWhat, agreeBtn, deleteBtn, btnApply, MakeFriendAgree, MakeFriendCancel, makeFriendAskFor, OnFace)
DESCRIBE(Social_Notice, tbView, socialSearch, showNum, OnClickAllGet, OnClickAllGive, OnClickSearch, OnClickChange)
DESCRIBE(Social_Black_Item, player, imgTitle, btnRemove, OnClickRemove)
DESCRIBE(Social_Black, tbView, txtNum, socialSearch, searchBlack, found, OnClickSearch, OnClickAddBlack)

using M::Language;

namespace {

void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }

/// Returns the data for a row that also shows the player's title.
PlayerOfRow WithTitle(const SocialFriendInfo& player)
{
    PlayerOfRow row = RowOf(player);
    row.titleId = player.tid;
    return row;
}

/// Removes a player from the suggested ones.
void Forget(int32_t uid)
{
    std::erase_if(DataPort::social->RandUser, [uid](const auto& one) { return one->uid == uid; });
}

/// Returns the ids of all to whom the player can give stamina: friends who haven't got any today, and players who have asked for it.
std::vector<std::string> ToGive()
{
    std::vector<std::string> ids = DataPort::social->NotGiven();
    for (const auto& asked : DataPort::social->ActionNoticeApply)
        if (!asked->isGive && std::ranges::find(ids, std::to_string(asked->fid)) == ids.end())
            ids.push_back(std::to_string(asked->fid));
    return ids;
}

}

// ---- Suggested players ----

void Social_AddMyFriends_Item::UpdateUI()
{
    guard_.Shows(world, data->uid);
    player->Show(RowOf(*data));
}

void Social_AddMyFriends_Item::OnFace() { TipPort::ViewUserInfoCity(std::to_string(data->uid)); }

void Social_AddMyFriends_Item::makeFriendAskFor()
{
    if (!guard_.Takes(world))
        return;
    DataPort::social->MakeFriendAskFor(std::to_string(data->uid), [uid = data->uid, page = Above<Social_AddMyFriends>(*this)] {
        Tell(13031); // "Your friend request has been sent."
        if (page)
            page->askCallBack(uid);
    });
}

void Social_AddMyFriends::display(bool isMandatory)
{
    constexpr int32_t strangers = 8;
    if (isMandatory)
        DataPort::social->GetRandUsers(WhileThere(*this, &Social_AddMyFriends::ShowNew), strangers);
    else
        ls();
}

void Social_AddMyFriends::ShowRest()
{
    if (showsFound_)
        return;
    const bool hadSome = !tbView->Rows().empty();
    ls();
    if (hadSome && tbView->Rows().empty())
        display(/*isMandatory=*/true);
}

/// Shows the suggested players, and no longer the one that was searched for.
void Social_AddMyFriends::ls()
{
    showsFound_ = false;
    myUidTxt->text = Language::DebugGet(13030, { DataPort::user->Uid() }); // "Your number: {0}"
    tbView->Rows(DataPort::social->RandUser);
}

void Social_AddMyFriends::ShowNew()
{
    ls();
    tbView->BeginAt(-1); // -1: the rows slide in
}

void Social_AddMyFriends::ShowFound()
{
    showsFound_ = true;
    tbView->Rows(DataPort::social->SearchUser);
    tbView->BeginAt(-1); // -1: the rows slide in
}

void Social_AddMyFriends::search()
{
    if (const std::string keys(values::Trimmed(searchTxt->text)); !keys.empty())
        DataPort::social->Search(keys, WhileThere(*this, &Social_AddMyFriends::ShowFound));
}

/// Removes a player from the suggestions after a friend request was sent. They are shown again, also after a search.
void Social_AddMyFriends::askCallBack(int32_t uid)
{
    Forget(uid);
    showsFound_ = false;
}

// ---- Notices ----

Ptr<SocialFriendInfo> SocialNoticeData::Info() const { return usga ? usga->info : usfa ? usfa->info : sfi; }

/// Shows a guild invitation (`usga`), a friend request (`usfa`) or a player who is suggested as a friend (`sfi`).
void Social_Notice_Item::UpdateUI()
{
    const auto info = data->Info();
    guard_.Shows(world, data->usga ? -int64_t(data->usga->fid) : data->usfa ? data->usfa->apply_id : info->uid);
    if (info)
        player->Show(WithTitle(*info));
    else
        player->Show({ .name = std::to_string(data->usga ? data->usga->fid : data->usfa ? data->usfa->apply_id : 0) });
    txtWhat->text = Language::DebugGet(data->usga ? "social/invites" : data->usfa ? "social/asks" : "social/newface");
    agreeBtn->Shown(!data->sfi);
    deleteBtn->Shown(!data->sfi);
    btnApply->Shown(bool(data->sfi));
}

void Social_Notice_Item::OnFace()
{
    if (const auto info = data->Info())
        TipPort::ViewUserInfoCity(std::to_string(info->uid));
}

/// Answers a guild's invitation with 0 (accept) or 1 (decline), and removes it from the list.
void Social_Notice_Item::Answer(int32_t type)
{
    Request("Social.handleInvite", { { "fid", data->usga->fid }, { "type", type } })
        .Send(*this, [type, page = Above<Social_Notice>(*this), answered = data->usga](Social_Notice_Item&) {
            Tell(type == 0 ? 13033 : 13036); // "Request accepted.", "Request declined."
            std::erase_if(DataPort::social->InivteGuild_notice, [&](const auto& each) { return each->id == answered->id; });
            if (page)
                page->ls();
        });
}

/// Accepts a guild invitation or a friend request.
void Social_Notice_Item::MakeFriendAgree()
{
    if (!guard_.Takes(world))
        return;
    if (data->usga)
        return Answer(0); // 0 accepts the guild invitation
    if (!data->usfa)
        return;
    DataPort::social->MakeFriendAgree(
        std::to_string(data->usfa->id), [page = Above<Social_Notice>(*this), asked = data->usfa->apply_id](const std::string& added) {
            if (!added.empty())
                Tell(13034); // "You are friends now."
            if (page)
                added.empty() ? page->Agree_cb_err(asked) : page->agreeDel(asked);
        });
}

/// Declines a guild invitation or a friend request.
void Social_Notice_Item::MakeFriendCancel()
{
    if (!guard_.Takes(world))
        return;
    if (data->usga)
        return Answer(1); // 1 declines the guild invitation
    if (data->usfa)
        DataPort::social->MakeFriendCancel(
            std::to_string(data->usfa->id), [page = Above<Social_Notice>(*this), id = data->usfa->id](const std::string& gone) {
                if (page && !gone.empty())
                    page->del(id);
            });
}

void Social_Notice_Item::makeFriendAskFor()
{
    if (data->sfi && guard_.Takes(world))
        DataPort::social->MakeFriendAskFor(std::to_string(data->sfi->uid), [page = Above<Social_Notice>(*this), uid = data->sfi->uid] {
            Tell(13031); // "Your friend request has been sent."
            if (page)
                page->AskCallBack(uid);
        });
}

/// Returns the entries of the page: invitations first, then friend requests, then suggested players if there is room.
std::vector<Ptr<SocialNoticeData>> Social_Notice::GetSocialNoticeData() const
{
    std::vector<Ptr<SocialNoticeData>> all;
    const auto add = [&](SocialNoticeData entry) {
        if (std::ssize(all) < showNum)
            all.push_back(New<SocialNoticeData>(std::move(entry)));
    };
    const SocialBLL& port = *DataPort::social;
    for (const auto& invitation : port.InivteGuild_notice)
        add({ .usga = invitation });
    auto requests = port.MakeFriend_Notice;
    std::ranges::stable_sort(requests, {}, [](const auto& request) { return request->sortId; });
    for (const auto& request : requests)
        add({ .usfa = request });
    for (const auto& stranger : port.RandUser)
        add({ .sfi = stranger });
    return all;
}

void Social_Notice::OnCreate() { DataPort::social->onValueChanged.Add(*this, &Social_Notice::ShowLeft); }

/// Makes "Take all gifts" and "Give to all" grey when nothing is left to take or to give. The buttons are found by their handlers: as
/// described members they would need ids, which the templates of hosts with versions before 2027-01-03 lack.
void Social_Notice::ShowLeft()
{
    const bool isTaken = DataPort::social->Action_Notice.empty() || DataPort::social->chkGetActionMax();
    const bool isGiven = ToGive().empty();
    for (const Ref<Button>& button : object->FindAll<Button>(Look::Everywhere))
        for (const Binding& handler : button->click.Bindings())
            if (const std::string_view name = handler.operation->name; name == "OnClickAllGet" || name == "OnClickAllGive")
                button->grey = name == "OnClickAllGet" ? isTaken : isGiven;
}

void Social_Notice::ShowRest() { showsFound_ ? ShowLeft() : ls(); }

void Social_Notice::ls()
{
    showsFound_ = false;
    tbView->Rows(GetSocialNoticeData());
    ShowLeft();
    for (const char* key : { "social/friend", "social" })
        DataPort::redMessage->UpdateMessageByName(key);
    if (const auto screen = Above<SocialFD>(*this))
        screen->UpdateRedMessage();
}

void Social_Notice::ShowNew()
{
    ls();
    tbView->BeginAt(-1); // -1: the rows slide in
}

/// Adds the player whose request was accepted to the friends, and removes the request from the list.
void Social_Notice::agreeDel(int32_t applyId)
{
    SocialBLL& port = *DataPort::social;
    if (const auto request = First(port.MakeFriend_Notice, [&](const auto& each) { return each.apply_id == applyId; })) {
        if (request->info)
            port.AddFriend(request->info);
        else
            port.GetFriends({});
        port.DelectMakeFriend_notice(request->id);
    }
    Forget(applyId);
}

/// Removes a declined friend request.
void Social_Notice::del(int32_t id) { DataPort::social->DelectMakeFriend_notice(id); }

/// If a request couldn't be accepted, moves it to the end of the list.
void Social_Notice::Agree_cb_err(int32_t applyId)
{
    auto& requests = DataPort::social->MakeFriend_Notice;
    if (const auto request = First(requests, [&](const auto& each) { return each.apply_id == applyId; }))
        request->sortId = std::ranges::max(requests, {}, [](const auto& each) { return each->sortId; })->sortId + 1;
}

/// Removes a player from the suggestions after a friend request was sent. If none is left, requests others.
void Social_Notice::AskCallBack(int32_t uid)
{
    Forget(uid);
    if (!DataPort::social->RandUser.empty())
        return ls();
    DataPort::social->GetRandUsers(WhileThere(*this, &Social_Notice::ShowNew), showNum);
}

/// Accepts all gifts of stamina.
void Social_Notice::OnClickAllGet()
{
    std::vector<std::string> ids;
    for (const auto& gift : DataPort::social->Action_Notice)
        ids.push_back(std::to_string(gift->id));
    if (ids.empty())
        return Tell(13032); // "There is no stamina to take."
    DataPort::social->GetAction(values::Join(ids), WhileThere(*this, &Social_Notice::ls));
}

/// Gives stamina to all friends who haven't got any today, including those who have asked for it.
void Social_Notice::OnClickAllGive()
{
    const auto ids = ToGive();
    if (ids.empty())
        return TellNobodyLeft();
    DataPort::social->SendActions(values::Join(ids), WhileThere(*this, &Social_Notice::ls));
}

void Social_Notice::OnClickSearch() { socialSearch->SetContent(SocialSearch::Friend, WhileThere(*this, &Social_Notice::ShowFound)); }

/// Shows only the player whom a search has found.
void Social_Notice::ShowFound()
{
    const auto& found = DataPort::social->SearchUser;
    if (found.empty())
        return;
    showsFound_ = true;
    tbView->Rows(std::vector { New<SocialNoticeData>(SocialNoticeData { .sfi = found.front() }) });
    tbView->BeginAt(-1); // -1: the rows slide in
}

/// Replaces the suggested players by others. They fill the rows that invitations and requests leave free.
void Social_Notice::OnClickChange()
{
    const SocialBLL& port = *DataPort::social;
    const int32_t taken = int32_t(port.InivteGuild_notice.size() + port.MakeFriend_Notice.size());
    if (taken >= showNum)
        return ls();
    DataPort::social->GetRandUsers(WhileThere(*this, &Social_Notice::ShowNew), showNum - taken);
}

// ---- Blocked players ----

void Social_Black_Item::UpdateUI()
{
    player->Show({ .name = data->name,
        .lv = data->lv,
        .power = data->fight,
        .roleId = data->iconId,
        .dressId = data->dressid,
        .isOnline = data->status == 1,
        .note = Presence(data->fight, data->status == 1) });
    const auto title = DataPort::title->GetBaseTitle.Find(data->tid);
    imgTitle->Shown(bool(title));
    imgTitle->text = title ? title->name : "";
}

void Social_Black_Item::OnClickRemove()
{
    DataPort::social->RemoveBlack(std::to_string(data->fid), [page = Above<Social_Black>(*this)] {
        if (page)
            page->display();
    });
}

void Social_Black::display()
{
    searchBlack->Shown(false);
    tbView->Shown(true);
    auto& blacks = DataPort::social->BlackFriends;
    std::ranges::stable_sort(blacks, std::greater(), [](const auto& black) { return black->status; });
    tbView->Rows(blacks);
    // "Blocked: {0}"
    txtNum->text
        = Language::DebugGet(13037, { fmt::format("{}/{}", blacks.size(), DataPort::BaseInit ? DataPort::BaseInit->blackNum : 0) });
}

void Social_Black::OnClickSearch() { socialSearch->SetContent(SocialSearch::Black, WhileThere(*this, &Social_Black::ShowFound)); }

void Social_Black::ShowFound()
{
    if (DataPort::social->SearchUser.empty())
        return;
    searchBlack->Shown(true);
    tbView->Shown(false); // hidden until the player leaves the search
    const SocialFriendInfo& one = *DataPort::social->SearchUser.front();
    PlayerOfRow row = WithTitle(one);
    row.note = Presence(one.fight, one.IsOnline());
    found->Show(row);
}

void Social_Black::OnClickAddBlack()
{
    const auto& port = DataPort::social;
    if (port->SearchUser.empty())
        return;
    // The server refuses another one then. The player sees the list again, and can unblock somebody there.
    if (DataPort::BaseInit && std::ssize(port->BlackFriends) >= DataPort::BaseInit->blackNum)
        display();
    port->AddBlack(std::to_string(port->SearchUser.front()->uid), WhileThere(*this, &Social_Black::display));
}

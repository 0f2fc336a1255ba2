#include "features/social/screens/socialfd.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/chat-mail/chatport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/social/playertips.h"
#include "data/social/records.h"
#include "data/social/titleport.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/values/utf8.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(SocialSearch, txtTitle, txtAccount, input, search, OnClickClose)
DESCRIBE(Social_MyFriends_Item, player, btn_action, btnOther, sendAction, sendMsg, OnClickSendFlower, OnClickOther, OnFace)
DESCRIBE(Social_MyFriends, tbView, txt_pageInfo, btnGiveAll, oneKeySendAction, friendGive, OnClickFlowerRecord, OnClickGifts,
    OnClickFriendNumberTip, RequestFriActionsT)
DESCRIBE(SocialFD, s_myFriends, s_addMyFriends, s_notice, s_black, tabController, txt_notice_amount, display, OnClickExplain,
    OnClickProfile, AskAgain)
DESCRIBE(Social_GiveFriends_Item, player, getAction, OnFace)
DESCRIBE(Social_GiveFriends, vessel, txt_pageInfo, btnTakeAll, oneKeyGetActionGift, CheckTime)

using M::Language;

namespace {

void Tell(int32_t text) { TipPort::ViewSys(Language::DebugGet(text)); }
void ShowCard(int32_t uid) { TipPort::ViewUserInfoCity(std::to_string(uid)); }

}

// ---- Search ----

void SocialSearch::SetContent(Kind kind, std::function<void()> found)
{
    callBack_ = std::move(found);
    txtTitle->text = Language::DebugGet(kind == Friend ? 13041 : 13042); // "Find a friend", "Find somebody to block"
    txtAccount->text = Language::DebugGet(13030, { DataPort::user->Uid() }); // "Your number: {0}"
    input->text.clear();
    Shown(true);
}

void SocialSearch::search()
{
    if (const std::string keys(values::Trimmed(input->text)); !keys.empty())
        DataPort::social->Search(keys, WhileThere(*this, &SocialSearch::OnFound));
}

void SocialSearch::OnFound()
{
    Shown(false);
    if (callBack_)
        callBack_();
}

// ---- Friends ----

void Social_MyFriends_Item::UpdateUI()
{
    player->Show(RowOf(*data, /*showsPresence=*/true));
    const auto& social = DataPort::social->uSocial;
    btn_action->grey = social && Port_chat::HasPlayer(social->sendids, std::to_string(data->uid));
}

void Social_MyFriends_Item::OnFace() { ShowCard(data->uid); }

void Social_MyFriends_Item::sendAction()
{
    if (btn_action->grey)
        return Tell(13026); // "You have already given this friend stamina today."
    DataPort::social->SendActions(std::to_string(data->uid), [] { Tell(13027); }); // "It is on its way."
}

void Social_MyFriends_Item::sendMsg() { DataPort::chat->AddPrivateChat(std::to_string(data->uid), /*onOpened=*/ {}, /*onClosed=*/ {}); }
void Social_MyFriends_Item::OnClickSendFlower() { MainController::OpenUI(UIViewName::SOCIALSENDFLOWER, { .data = data }); }

/// Opens the menu with less frequent actions for this friend.
void Social_MyFriends_Item::OnClickOther()
{
    TipPort::ViewSocialTipMenu(New<SocialMenuTipData>(SocialMenuTipData { .isGreyGuildBtn = DataPort::user->data->gid < 1,
        .positionTranform = btnOther,
        .isLeftPivot = false,
        .guildInviteCb =
            [who = data, page = Above<Social_MyFriends>(*this)] {
                if (page)
                    page->InvateGuild(who);
            },
        .deleteFriendCb =
            [who = data, page = Above<Social_MyFriends>(*this)] {
                if (page)
                    page->delFriend(who);
            } }));
}

void Social_MyFriends::delFriend(const Ptr<SocialFriendInfo>& who)
{
    // The text 13028 is "End this friendship?"
    const std::string question = fmt::format("<color=#ffd36a>{}</color>\n{}", Escaped(who->name), Language::DebugGet(13028));
    TipPort::ViewAnswer(question, [uid = who->uid] { DataPort::social->DelFriend(std::to_string(uid), {}); });
}

void Social_MyFriends::InvateGuild(const Ptr<SocialFriendInfo>& who)
{
    // The text 13029 is "The invitation is on its way."
    Request("Social.guildInvite", { { "fid", who->uid } }).Send(*this, [](Social_MyFriends&) { Tell(13029); });
}

void Social_MyFriends::OnCreate()
{
    tbView->nothing = Language::DebugGet("social/nofriends");
    DataPort::social->onValueChanged.Add(*this, &Social_MyFriends::OnSocial);
    DataPort::user->OnValueChanged.Add(*this, &Social_MyFriends::OnUser);
    if (!DataPort::social->Friends.empty())
        ls(); // shows the friends who are known from before, until the reply is there
}

/// Called when the player's social record has changed. If the number of friends is different, requests them again, since others may have
/// accepted a request or ended a friendship. Otherwise redraws the list: at midnight, for example, all friends can be given stamina again.
void Social_MyFriends::OnSocial()
{
    const auto& social = DataPort::social->uSocial;
    if (social && object->ActiveInScene() && values::Split(social->fids).size() != DataPort::social->Friends.size())
        Ask();
    else
        tbView->Refresh();
    btnGiveAll->grey = DataPort::social->NotGiven().empty();
}

/// Requests the friends again when the player's VIP level has risen, since it allows more friends.
void Social_MyFriends::OnUser(const Ptr<User>&, const json::value& changed)
{
    if (changed.is_object() && changed.get_object().contains("vip") && object->ActiveInScene())
        Ask();
}

void Social_MyFriends::Ask()
{
    ls();
    DataPort::social->GetFriends({});
}

void Social_MyFriends::ls()
{
    auto& friends = DataPort::social->Friends;
    SocialBLL::GetMyFriendSort(friends);
    tbView->Rows(friends);
    btnGiveAll->grey = DataPort::social->NotGiven().empty();
    // "Friends: {0}"
    txt_pageInfo->text = Language::DebugGet(13020, { fmt::format("{}/{}", friends.size(), DataPort::social->DEFAULT_NUMBEROF_FRIENDS()) });
    for (const char* key :
        { "menu/social/flowerRecord/page99", "menu/social/flowerRecord/page1", "menu/social/flowerRecord", "menu/social" })
        DataPort::redMessage->UpdateMessageByName(key);
}

void TellNobodyLeft()
{
    const auto& social = DataPort::social->uSocial;
    TipPort::ViewSys(Language::DebugGet(!social || social->fids.empty() ? "social/nofriends" : "social/allgiven"));
}

/// Gives stamina to all friends who haven't got any today.
void Social_MyFriends::oneKeySendAction()
{
    const auto ids = DataPort::social->NotGiven();
    if (ids.empty())
        return TellNobodyLeft();
    DataPort::social->SendActions(values::Join(ids), [] { TipPort::ViewSys(Language::DebugGet("social/given")); });
}

/// Asks the player's friends for stamina, at most once every five seconds.
void Social_MyFriends::friendGive()
{
    if (isRequestFriActions)
        return Tell(13024); // "You have just asked them. Wait a moment."
    DataPort::social->RequestFriActions([there = Ref<Social_MyFriends>(*this)] {
        constexpr double lock = 5;
        Tell(13025); // "Your friends know that you could use some stamina."
        if (!there)
            return;
        there->isRequestFriActions = true;
        there->Later(lock, "RequestFriActionsT");
    });
}

void Social_MyFriends::OnClickFlowerRecord() { MainController::OpenUI(UIViewName::SOCIALFLOWERRECORD); }
void Social_MyFriends::OnClickGifts() { MainController::OpenUI("SocialGifts"); }

void Social_MyFriends::OnClickFriendNumberTip() { TipPort::ViewSys(Language::DebugGet("social/limit")); }

// ---- Gifts of stamina ----

void Social_GiveFriends_Item::UpdateUI()
{
    if (data->info)
        player->Show(RowOf(*data->info));
    else
        player->Show({ .name = data->fName, .lv = data->lv, .roleId = data->iconId });
}

void Social_GiveFriends_Item::OnFace() { ShowCard(data->fid); }

void Social_GiveFriends_Item::getAction()
{
    const auto page = Above<Social_GiveFriends>(*this);
    DataPort::social->GetAction(std::to_string(data->id), [page](const std::string&) {
        if (page)
            page->ls();
    });
}

void Social_GiveFriends::OnBeforeShow()
{
    ls();
    DataPort::social->GetActionNotice(WhileThere(*this, &Social_GiveFriends::ls));
    Repeat(1, 1, "CheckTime");
}

/// Updates the window when gifts have expired or new ones have arrived.
void Social_GiveFriends::CheckTime()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    auto& gifts = DataPort::social->Action_Notice;
    std::erase_if(gifts, [now](const auto& gift) { return gift->passtime < now; });
    if (vessel->Rows().size() != gifts.size())
        ls();
}

void Social_GiveFriends::ls()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    vessel->Rows(Where(DataPort::social->Action_Notice, [now](const user_social_action_notice& gift) { return gift.passtime > now; }));
    const auto& social = DataPort::social->uSocial;
    txt_pageInfo->text = Language::DebugGet(13087, { social ? social->accept_action : 0 }); // "Can be taken today: {0}"
    btnTakeAll->grey = vessel->Rows().empty() || DataPort::social->chkGetActionMax();
}

/// Accepts all gifts of stamina.
void Social_GiveFriends::oneKeyGetActionGift()
{
    std::vector<std::string> ids;
    for (const auto& gift : DataPort::social->Action_Notice)
        ids.push_back(std::to_string(gift->id));
    if (!ids.empty())
        DataPort::social->GetAction(values::Join(ids), WhileThere(*this, &Social_GiveFriends::ls));
}

// ---- The window ----

void SocialFD::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::redV2->onUpdated.Add(*this, &SocialFD::OnNews);
    DataPort::social->onNoticeGone.Add(*this, &SocialFD::AskAgain);
    DataPort::social->onListsChanged.Add(*this, &SocialFD::Refill);
    DataPort::social->RandUser.clear(); // so that each time the window is opened, it suggests other players
    ShowWaiting(); // hides the tag if nothing is known to wait
    DataPort::social->Get(WhileThere(*this, &SocialFD::OnLoaded));
}

void SocialFD::OnBeforeShow() { ShowAsked(); }

void SocialFD::OnLoaded()
{
    isLoaded_ = true;
    ShowAsked();
}

/// Shows the page that the caller has asked for. It is filled when the social data has been loaded.
void SocialFD::ShowAsked()
{
    const Any data = GetPinelineData();
    const auto* jump = data.Value<SocialJumpType>();
    const SocialJumpType page = jump ? *jump : SocialJumpType::NOT;
    tabController->OnSwitchTab(page == SocialJumpType::ADDFRIEND ? 1
            : page == SocialJumpType::NOTICE                     ? 2
            : page == SocialJumpType::NOT                        ? tabController->Chosen()
                                                                 : 0);
    if (!isLoaded_)
        return;
    if (page == SocialJumpType::FLOWERRECOEDONE || page == SocialJumpType::FLOWERRECOEDTWO)
        MainController::Reopen(UIViewName::SOCIALFLOWERRECORD, { .data = page });
    UpdateRedMessage();
}

void SocialFD::UpdateRedMessage()
{
    ShowWaiting();
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Social);
    DataPort::redV2->UpdateAllNode("root/social");
}

/// Called when the red dots have changed. Requests the notices again, since somebody may have sent one while the window is open.
void SocialFD::OnNews()
{
    ShowWaiting();
    if (object->ActiveInScene() && DataPort::redV2->HasServerData(RedMessage::RedNodeType::Social))
        AskAgain();
}

/// Requests the social data again, at most once a second.
void SocialFD::AskAgain()
{
    if (!isLoaded_ || !object->ActiveInScene() || !pace_.IsTime(*this, "AskAgain"))
        return;
    DataPort::redV2->RemoveServerData(RedMessage::RedNodeType::Social);
    DataPort::social->Get(WhileThere(*this, &SocialFD::UpdateRedMessage), Curtain::Hide);
}

/// Fills the visible page again after each reply, as its lists may have changed: through others, or through the player on a card above it.
void SocialFD::Refill()
{
    if (s_myFriends->Shown())
        s_myFriends->ls();
    else if (s_addMyFriends->Shown())
        s_addMyFriends->ShowRest();
    else if (s_notice->Shown())
        s_notice->ShowRest();
}

/// Shows the number of notices on their tab, or "*" for ten and more.
void SocialFD::ShowWaiting()
{
    const int32_t waiting = DataPort::social->GetSocialNoticeNum();
    txt_notice_amount->Shown(waiting > 0);
    txt_notice_amount->text = waiting < 10 ? std::to_string(waiting) : "*";
}

/// Shows the chosen page and fills it. Its rows slide in, unless the player comes back to them.
void SocialFD::display(int32_t page)
{
    const std::array<Widget*, 4> pages { s_myFriends.Get(), s_addMyFriends.Get(), s_notice.Get(), s_black.Get() };
    auto lists = pages.at(size_t(page))->object->FindAll<List>(Look::Everywhere);
    if (pages.at(size_t(page))->Shown())
        std::erase_if(lists, [](const auto& list) { return !list->Rows().empty(); });
    for (size_t i = 0; i < pages.size(); ++i)
        pages.at(i)->Shown(i == size_t(page));
    if (!isLoaded_)
        return;
    if (page == 0)
        s_myFriends->Ask();
    else if (page == 1)
        s_addMyFriends->display(/*isMandatory=*/false);
    else if (page == 2)
        s_notice->ls();
    else
        s_black->display();
    for (const Ref<List>& list : lists)
        list->BeginAt(-1); // -1: the rows slide in
    UpdateRedMessage();
}

void SocialFD::OnClickProfile() { MainController::OpenUI(UIViewName::PLAYER_INFO); }

void SocialFD::OnClickExplain()
{
    constexpr int32_t friends = 6;
    TipPort::ViewExplain(friends);
}

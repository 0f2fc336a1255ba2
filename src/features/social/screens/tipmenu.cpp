#include "features/social/screens/tipmenu.h"

#include "data/base/dataport.h"
#include "data/chat-mail/chatport.h"
#include "data/texts/language.h"
#include "features/social/screens/people.h"
#include "game/uiviewname.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/beside.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

DESCRIBE(TipMenuController, TipContent, BtnPrivateChat, BtnAddFriend, BtnSendFlower, BtnBlack, OnClickUserInfo, OnClickPrivateChat,
    OnClickAddFriend, OnClickSendFlower, OnClickBlack, OnClickClose)
DESCRIBE(SocialMenuTip, TipContent, btnGuildInvate, OnClickGuildInvate, OnClickDeleteFriend, OnClickClose)

using M::Language;

void TipMenuController::UpdateUI()
{
    const bool isBlack = DataPort::social->CheckInBlack(data->uid), isFriend = DataPort::social->IsFriend(data->uid);
    BtnPrivateChat->Shown(!isBlack);
    BtnSendFlower->Shown(!isBlack);
    BtnAddFriend->Shown(!isBlack && !isFriend);
    BtnBlack->Shown(!isBlack && !isFriend);
    PutBeside(*TipContent, data->positionTranform, data->isLeftPivot);
}

void TipMenuController::OnClickUserInfo()
{
    TipPort::ViewUserInfoCity(data->uid);
    OnBackKey();
}

void TipMenuController::OnClickPrivateChat()
{
    if (data->clickEnterCb)
        data->clickEnterCb();
    DataPort::chat->AddPrivateChat(data->uid, {}, data->privateChatCb);
    OnBackKey();
}

void TipMenuController::OnClickAddFriend()
{
    DataPort::social->MakeFriendAskFor(data->uid, [] { TipPort::ViewSys(Language::DebugGet(13031)); }); // "Your friend request has been…"
    OnBackKey();
}

void TipMenuController::OnClickSendFlower()
{
    if (UIViewManager::HasPanelActiv(UIViewName::GUILD_FIGHT))
        return TipPort::ViewSys(Language::DebugGet(18540)); // "Not during the guild war."
    if (data->clickEnterCb)
        data->clickEnterCb();
    DataPort::social->SendFlowerPerson(data->uid, {}, data->sendFlowerCb);
    OnBackKey();
}

void TipMenuController::OnClickBlack() { DataPort::social->AddBlack(data->uid, WhileThere(*this, &TipMenuController::OnBackKey)); }

void SocialMenuTip::UpdateUI()
{
    btnGuildInvate->grey = data->isGreyGuildBtn;
    PutBeside(*TipContent, data->positionTranform, data->isLeftPivot);
}

void SocialMenuTip::OnClickGuildInvate()
{
    if (data->isGreyGuildBtn)
        return TipPort::ViewSys(Language::DebugGet(378)); // "Join a guild first."
    if (data->guildInviteCb)
        data->guildInviteCb();
    OnBackKey();
}

void SocialMenuTip::OnClickDeleteFriend()
{
    if (data->deleteFriendCb)
        data->deleteFriendCb();
    OnBackKey();
}

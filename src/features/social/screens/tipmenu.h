#pragma once

#include "data/social/playertips.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The menu for another player: profile, chat, friend request, flowers, blocking.
class TipMenuController : public UIViewController<TipMenuData> {
private:
    void UpdateUI() override;
    void OnClickUserInfo();
    void OnClickPrivateChat();
    void OnClickAddFriend();
    void OnClickSendFlower();
    void OnClickBlack();
    void OnClickClose() { OnBackKey(); }

    Ref<Widget> TipContent;
    Ref<Button> BtnPrivateChat, BtnAddFriend, BtnSendFlower, BtnBlack;
};

/// The menu with less frequent actions for a friend: invite into the guild, end the friendship.
class SocialMenuTip : public UIViewController<SocialMenuTipData> {
private:
    void UpdateUI() override;
    void OnClickGuildInvate();
    void OnClickDeleteFriend();
    void OnClickClose() { OnBackKey(); }

    Ref<Widget> TipContent;
    Ref<Button> btnGuildInvate;
};

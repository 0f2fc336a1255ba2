#pragma once

#include "platform/any.h"
#include "platform/ui/widget.h"

#include <functional>
#include <string>

// The data with which small windows about other players are opened.

/// The data of the menu next to a player's name or face (TipPort::ViewTipMenu).
struct TipMenuData {
    std::string uid;
    int32_t userInfoFight = -1; // the other player's power; -1 if unknown
    Ref<Widget> positionTranform; // the widget next to which the menu appears
    bool isLeftPivot = true; // true: the menu opens to the right; false: to the left
    std::function<void()> clickEnterCb; // called before a private chat or the window for flowers opens
    std::function<void()> sendFlowerCb; // called after the window for flowers was closed
    std::function<void()> privateChatCb; // called after the chat was closed
};

/// The data of the menu for a friend (TipPort::ViewSocialTipMenu).
struct SocialMenuTipData {
    bool isGreyGuildBtn = true; // true if the button for guild invitations is disabled, because the player has no guild
    Ref<Widget> positionTranform;
    bool isLeftPivot = true;
    std::function<void()> guildInviteCb, deleteFriendCb;
};

/// The data of the small window that appears when the player touches somebody in town (TipPort::ViewUserInfoCity).
struct TipUserInfoCityVo {
    std::string uid, name, urlPic, vip = "0", lv = "1";
};

/// The data of the window with another player's heroes (TipPort::ViewUserInfo).
struct TipUserInfoVo {
    std::string uid, name, urlPic;
    int32_t fight = -1; // the player's power; -1: use the server's value
    Ptr<json::object> data; // the player's data from the server, or null to request it
    Any originData;
};

#pragma once

#include "platform/any.h"
#include "platform/ui/widget.h"

#include <functional>
#include <string>

// What the small windows about other players open with.

/// The player menu beside a name or a face: TipPort::ViewTipMenu.
struct TipMenuData {
    std::string uid;
    int32_t userInfoFight = -1; // the player's power, if it is known
    Ref<Widget> positionTranform; // what the menu stands beside
    bool isLeftPivot = true; // it opens to the right; otherwise to the left
    std::function<void()> clickEnterCb; // before a private chat or flowers
    std::function<void()> sendFlowerCb; // when the flowers' window has closed again
    std::function<void()> privateChatCb; // when the chat has closed again
};

/// The menu of a friend: TipPort::ViewSocialTipMenu.
struct SocialMenuTipData {
    bool isGreyGuildBtn = true; // the player has no guild to invite into
    Ref<Widget> positionTranform;
    bool isLeftPivot = true;
    std::function<void()> guildInviteCb, deleteFriendCb;
};

/// Somebody in town, for a moment: TipPort::ViewUserInfoCity.
struct TipUserInfoCityVo {
    std::string uid, name, urlPic, vip = "0", lv = "1";
};

/// A player with his heroes: TipPort::ViewUserInfo.
struct TipUserInfoVo {
    std::string uid, name, urlPic;
    int32_t fight = -1; // -1: as the server says
    Ptr<json::object> data; // the player's object, or null to ask for it
    Any originData;
};

#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_social_black;
struct User_social_blackChat;
struct user_social;

/// The player's friends, and those who are kept out: from the friends, or from the chat alone.
class SocialBLL : public Port {
public:
    /// Another player's card.
    struct SocialFriendInfo {
        void SetData(const json::object& row);

        int32_t lv = 0, fight = 0, iconId = 0, uid = 0, vip = 0, status = 0, flower = 0, timeLogin = 0, tid = 0;
        std::string name, dressid;
    };

    SocialBLL();

    void LoadUserSocial(const json::value& value);
    /// Takes the whole reply.
    void LoadBlackChat(const json::object& reply);
    /// The new black list.
    void PostGetBlackFriendCb(const json::value& value, std::function<void()> answer = {});
    bool CheckInBlack(std::string_view fid) const;
    /// Everybody hears of so many flowers.
    void CreateFlower999Tip(const json::object& push);

    Signal<Ptr<user_social>> onValueChanged;
    Signal<> onValueChangedBlack;
    Ptr<user_social> uSocial;
    std::vector<Ptr<User_social_black>> BlackFriends;
    RecordList<User_social_blackChat> BlackFriendsChat;
};

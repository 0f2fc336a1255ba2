#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_social_black;
struct User_social_blackChat;
struct User_social_action_apply;
struct user_social;
struct user_social_action_notice;
struct user_social_fid_applyfor;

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

    /// Returns how many requests wait for the player. Of the gifts only as many count as can still be returned today.
    int32_t GetSocialNoticeNum() const;

    Signal<Ptr<user_social>> onValueChanged;
    Signal<> onValueChangedBlack;
    Ptr<user_social> uSocial;
    std::vector<Ptr<User_social_black>> BlackFriends;
    std::vector<Ptr<user_social_fid_applyfor>> MakeFriend_Notice; // who wants to be a friend
    std::vector<Ptr<user_social_action_notice>> Action_Notice; // stamina from friends
    std::vector<Ptr<User_social_action_apply>> ActionNoticeApply; // friends who ask for stamina
    RecordList<User_social_blackChat> BlackFriendsChat;
};

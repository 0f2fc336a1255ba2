#pragma once

#include "data/base/record.h"
#include "data/social/port.h"

/// The player's friends, and what the player can still give to them today.
struct user_social : Record<user_social> {
    void Update(const json::object& row);
    int32_t SEND_ACTION_MAX() const { return send_action_max; }
    int32_t ACCEPT_ACTION_MAX() const { return accept_action_max; }
    int32_t DEFAULT_NUMBEROF_FRIENDS() const { return default_number_friends; }

    int32_t uid = 0;
    std::string fids, sendids; // uids of friends, and of those who got stamina from the player today
    // `waterNum` and `firstVisitNum` are counters of the farm, which has no screen
    int32_t send_action = 0, accept_action = 0, waterNum = 0, firstVisitNum = 0, send_flower = 0;
    std::string sendflowerfids;
    int32_t flowerNum = 0, flowerNum9 = 0, rankid = 0;
    bool isGet = false;
    std::string fchat; // uids of players whose private chats were closed
    int32_t send_action_max = 0, accept_action_max = 0, default_number_friends = 0;
};

/// A request of another player to become a friend.
struct user_social_fid_applyfor : Record<user_social_fid_applyfor> {
    int32_t id = 0, apply_id = 0, obj_id = 0, passtime = 0;
    int32_t sortId = 0; // used for sorting; the server doesn't send it
    Ptr<SocialBLL::SocialFriendInfo> info;
};

/// Stamina that a friend has given to the player.
struct user_social_action_notice : Record<user_social_action_notice> {
    int32_t id = 0, fid = 0;
    std::string fName;
    int32_t lv = 0, iconId = 0, passtime = 0;
    Ptr<SocialBLL::SocialFriendInfo> info;
};

/// A friend's request for stamina.
struct User_social_action_apply : Record<User_social_action_apply> {
    int32_t id = 0, fid = 0;
    std::string fName;
    int32_t lv = 0, iconId = 0, time = 0;
    bool isGive = false;
    Ptr<SocialBLL::SocialFriendInfo> info;
};

/// A friend's invitation to a guild.
struct User_social_guild_apply : Record<User_social_guild_apply> {
    int32_t id = 0, fid = 0, uid = 0, gid = 0, time = 0, tid = 0;
    Ptr<SocialBLL::SocialFriendInfo> info;
};

/// A player whom this player has blocked.
struct User_social_black : Record<User_social_black> {
    /// Fills the record, and replaces the id of the costume by that of its picture.
    void Update(const json::object& row);

    int32_t id = 0, uid = 0, fid = 0;
    std::string name;
    int32_t lv = 0, fight = 0, status = 0, iconId = 0, tid = 0, time = 0;
    int32_t dressid = 0; // the costume that the player's picture shows
};

/// A player whose chat lines this player has blocked.
struct User_social_blackChat : Record<User_social_blackChat> {
    int32_t id = 0, fid = 0;
};

/// Flowers that the player has received, and below an entry in their log.
struct User_social_flower : Record<User_social_flower> {
    int32_t id = 0, uid = 0, fid = 0, flowerid = 0, time = 0;
    Ptr<SocialBLL::SocialFriendInfo> socialFriendInfo;
};
struct User_social_flower_log : Record<User_social_flower_log> {
    int32_t id = 0, uid = 0, fid = 0, flowerid = 0, time = 0;
    Ptr<SocialBLL::SocialFriendInfo> socialFriendInfo;
};

/// A visit of a friend to the player's farm.
struct User_social_visit : Record<User_social_visit> {
    int32_t id = 0, uid = 0, fid = 0, visitime = 0, type = 0;
    std::string name;
};

struct User_gift : Record<User_gift> {
    int32_t id = 0, uid = 0, iid = 0, num = 0;
};

struct User_friendList {
    std::string uid, fid;
};
struct User_friendLove {
    std::string uid, fidlove;
    int32_t sendlovenum = 0, friendtimelogin = 0;
};
struct User_friendNotice {
    std::string uid, fid;
};
struct User_loveInfo {
    int32_t uid = 0, getCount = 0, sendCount = 0;
    std::string sendList;
};

struct User_violation : Record<User_violation> {
    int32_t id = 0, uid = 0, num = 0;
    std::string info;
};

#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "net/socketcontroller.h"

#include <functional>
#include <map>

struct User_social_action_apply;
struct User_social_black;
struct User_social_blackChat;
struct User_social_flower;
struct User_social_flower_log;
struct User_social_guild_apply;
struct user_social;
struct user_social_action_notice;
struct user_social_fid_applyfor;

/// The player's friends, gifts, flowers, and the two lists of blocked players: one for everything, one only for the chat.
///
/// The lists are never replaced by new objects, so screens can show them directly. The callbacks of requests are called when the reply has
/// been loaded, but not if the server refuses.
class SocialBLL : public Port {
public:
    /// The data of another player in a list of players.
    struct SocialFriendInfo {
        void SetData(const json::object& row);
        bool IsOnline() const { return status != 0; }

        int32_t lv = 0, fight = 0, iconId = 0, uid = 0, vip = 0, status = 0, flower = 0, timeLogin = 0, tid = 0;
        std::string name, dressid; // `dressid`: the picture of the costume on the head, or empty
    };
    using People = std::vector<Ptr<SocialFriendInfo>>;
    using Done = std::function<void()>;
    /// A callback that receives the ids that the server has processed, separated by commas; empty when the server named none.
    using Ids = std::function<void(const std::string& ids)>;

    SocialBLL();

    // Functions that load parts of a reply.
    void LoadUserSocial(const json::value& value);
    /// Loads changes of the list of players who are blocked in the chat. `reply` is the whole reply.
    void LoadBlackChat(const json::object& reply);
    /// Loads the new list of blocked players.
    void PostGetBlackFriendCb(const json::value& value, Done answer = {});
    /// Shows the news that somebody has sent 999 flowers. The server sends it to all players.
    void CreateFlower999Tip(const json::object& push);

    // Requests to the server. Players and notices are passed as ids; several ids are separated by commas.
    /// Requests all social data: friends, requests, gifts, invitations and blocked players.
    void Get(Done answer, Curtain curtain = Curtain::Show);
    void GetFriends(Done answer);
    /// Requests the list of players who want to become friends.
    void GetMakeFriendNotice(Done answer);
    /// Requests the gifts of stamina that friends have sent.
    void GetActionNotice(Done answer);
    /// Requests some players whom the player may want as friends.
    void GetRandUsers(Done answer, int32_t num);
    void GetFlowerLog(Done answer, Curtain curtain = Curtain::Show);
    /// Searches for a player by id or name. The result is stored in SearchUser.
    void Search(const std::string& keys, Done answer);
    void DelFriend(const std::string& fid, Ids answer);
    /// Gives stamina to friends. Sends no request when the player can't give any more today.
    void SendActions(const std::string& fids, Done answer);
    /// Asks all friends for stamina.
    void RequestFriActions(Done answer);
    /// Accepts gifts of stamina. Sends no request when the player can't accept any more today.
    void GetAction(const std::string& ids, Ids answer);
    /// Accepts a friend request. `answer` gets an empty text if one of the two players has no room for another friend.
    void MakeFriendAgree(const std::string& id, Ids answer);
    void MakeFriendAskFor(const std::string& fid, Done answer);
    /// Declines a friend request.
    void MakeFriendCancel(const std::string& id, Ids answer);
    void chkIsFriend(int32_t fid, std::function<void(bool isFriend)> answer);
    /// Opens the window in which the player can send flowers to this player. `opened` is called as soon as the window is open, and `closed`
    /// when it has been closed.
    void SendFlowerPerson(const std::string& fid, Done opened = {}, Done closed = {});
    void AddBlack(const std::string& fid, Done answer);
    void RemoveBlack(const std::string& fid, Done answer);

    // Functions that change the lists.
    /// Adds a player to the friends. An older entry of the same player is replaced.
    void AddFriend(Ptr<SocialFriendInfo> info);
    /// Removes a player from the list of friends.
    void DelFriendNotice(int32_t uid);
    /// Removes the gifts with these ids.
    void DelNotice(std::string_view ids);
    /// Marks these friends' requests for stamina as answered.
    void UpdateApplyNotice(std::string_view fids);
    /// Removes the friend request with this id.
    void DelectMakeFriend_notice(int32_t id);
    /// Sorts friends: players who are online first, then by power, VIP level and level.
    static void GetMyFriendSort(People& people);

    // Functions that read the lists.
    bool CheckInBlack(std::string_view fid) const;
    bool IsFriend(std::string_view fid) const;
    /// Returns how many notices wait for the player. Gifts are counted only up to the number that can still be accepted today.
    int32_t GetSocialNoticeNum() const;
    /// Returns the highest number of friends: the one that the server has sent, or else the limit of the player's VIP level.
    int32_t DEFAULT_NUMBEROF_FRIENDS() const;
    /// Returns the ids of the friends to whom the player hasn't given stamina today.
    std::vector<std::string> NotGiven() const;
    /// Return whether the player can't give any more stamina to friends today, or can't accept any more.
    bool chkSendActionMax() const;
    /// Returns whether the player can't accept any more gifts of stamina today.
    bool chkGetActionMax() const;

    Signal<Ptr<user_social>> onValueChanged;
    Signal<> onValueChangedBlack;
    /// Emitted after the reply to each request of this port, when its callback has been called. Any of the lists may have changed.
    Signal<> onListsChanged;
    /// Emitted when another player has withdrawn a request or invitation.
    Signal<> onNoticeGone;
    /// Emitted when friend requests have been loaded.
    Signal<> OnFriendValueChange;
    bool isInitData = false; // true after the first reply to Get

    Ptr<user_social> uSocial;
    People Friends, RandUser, SearchUser;
    std::vector<Ptr<User_social_black>> BlackFriends;
    std::vector<Ptr<user_social_fid_applyfor>> MakeFriend_Notice; // requests of players who want to become friends
    std::vector<Ptr<user_social_action_notice>> Action_Notice; // gifts of stamina from friends
    std::vector<Ptr<User_social_action_apply>> ActionNoticeApply; // friends who have asked for stamina
    std::vector<Ptr<User_social_guild_apply>> InivteGuild_notice; // invitations into friends' guilds
    std::vector<Ptr<User_social_flower>> UserSocialFlower;
    std::vector<Ptr<User_social_flower_log>> UserSocialFlowerLog;
    RecordList<User_social_blackChat> BlackFriendsChat;

private:
    using Take = std::function<void(SocialBLL& port, const json::object& reply)>;
    void Ask(std::string_view request, json::object params, Take take, Curtain curtain = Curtain::Show);
    void TakeSocial(const json::object& reply);
    void TakeFriends(const json::object& block);
    void TakeAll(const json::object& reply);
    void LoadPeople(const json::object& block);
    template <class T>
    void LoadBlock(
        const json::object& block, std::string_view key, std::vector<Ptr<T>>& list, int32_t T::* player, Ptr<SocialFriendInfo> T::* info);
    void SortFriends();
    /// Removes friends, blocked players and those who have sent a friend request from the suggested players.
    void SortOutNewFaces();
    void OnBlacked(const json::object& reply);

    std::map<int32_t, Ptr<SocialFriendInfo>> known_; // data of the players whom notices refer to, by id
    int32_t limit_ = 0; // the highest number of friends, if the server has sent one; otherwise 0
};

using SocialFriendInfo = SocialBLL::SocialFriendInfo;

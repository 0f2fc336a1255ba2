#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"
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

/// The player's friends, their gifts and flowers, and those who are kept out: from the friends, or from the chat alone.
///
/// Lists keep their identity: screens show them as they are. Answers of requests run when the reply is loaded, and not after a
/// refusal.
class SocialBLL : public Port {
public:
    /// Another player, as lists of players describe one.
    struct SocialFriendInfo {
        void SetData(const json::object& row);
        bool IsOnline() const { return status != 0; }

        int32_t lv = 0, fight = 0, iconId = 0, uid = 0, vip = 0, status = 0, flower = 0, timeLogin = 0, tid = 0;
        std::string name, dressid; // dressid: the picture of the costume on the head, or empty
    };
    using People = std::vector<Ptr<SocialFriendInfo>>;
    using Done = std::function<void()>;
    /// Gets the ids that the server has dealt with, parted by commas; empty when it named none.
    using Ids = std::function<void(const std::string& ids)>;

    SocialBLL();

    // What replies bring.
    void LoadUserSocial(const json::value& value);
    /// Takes the whole reply.
    void LoadBlackChat(const json::object& reply);
    /// The new black list.
    void PostGetBlackFriendCb(const json::value& value, Done answer = {});
    /// Shows the news that somebody has sent 999 flowers, which all players get.
    void CreateFlower999Tip(const json::object& push);

    // Requests. Players and notices go by their ids as text; several are parted by commas.
    /// Everything about friends, notices and black lists. New faces only if there are none: others stay where the player's finger may be.
    void Get(Done answer, Curtain curtain = Curtain::Show);
    void GetFriends(Done answer);
    void GetMakeFriendNotice(Done answer);
    void GetActionNotice(Done answer);
    void GetRandUsers(Done answer, int32_t num);
    void GetFlowerLog(Done answer, Curtain curtain = Curtain::Show);
    /// By id or name. The player who was found is in SearchUser.
    void Search(const std::string& keys, Done answer);
    void DelFriend(const std::string& fid, Ids answer);
    /// Gives stamina to friends. Sends nothing when there is nothing left to give today.
    void SendActions(const std::string& fids, Done answer);
    void RequestFriActions(Done answer);
    /// Takes gifts of stamina. Sends nothing when no more can be taken today.
    void GetAction(const std::string& ids, Ids answer);
    void MakeFriendAgree(const std::string& id, Ids answer);
    void MakeFriendAskFor(const std::string& fid, Done answer);
    void MakeFriendCancel(const std::string& id, Ids answer);
    void chkIsFriend(int32_t fid, std::function<void(bool isFriend)> answer);
    /// Opens the window with the flowers for a player. `opened` is called at once, `closed` when the window is gone again.
    void SendFlowerPerson(const std::string& fid, Done opened = {}, Done closed = {});
    void AddBlack(const std::string& fid, Done answer);
    void RemoveBlack(const std::string& fid, Done answer);

    // The lists.
    void AddFriend(Ptr<SocialFriendInfo> info);
    void DelFriendNotice(int32_t uid);
    /// Forgets gifts, by their ids.
    void DelNotice(std::string_view ids);
    /// Marks the requests of these friends for stamina as answered.
    void UpdateApplyNotice(std::string_view fids);
    void DelectMakeFriend_notice(int32_t id);
    /// Sorts friends for their page: those who are here first, then by power, VIP level and level.
    static void GetMyFriendSort(People& people);

    // Questions.
    bool CheckInBlack(std::string_view fid) const;
    bool IsFriend(std::string_view fid) const;
    /// Returns how many notices wait for the player. Of the gifts only as many count as can still be taken today.
    int32_t GetSocialNoticeNum() const;
    int32_t DEFAULT_NUMBEROF_FRIENDS() const;
    bool chkSendActionMax() const;
    bool chkGetActionMax() const;

    Signal<Ptr<user_social>> onValueChanged;
    Signal<> onValueChangedBlack;
    /// Sent when somebody has taken back what they asked for.
    Signal<> onNoticeGone;
    /// Friend requests were loaded.
    Signal<> OnFriendValueChange;
    bool isInitData = false; // Get was answered

    Ptr<user_social> uSocial;
    People Friends, RandUser, SearchUser;
    std::vector<Ptr<User_social_black>> BlackFriends;
    std::vector<Ptr<user_social_fid_applyfor>> MakeFriend_Notice; // who wants to be a friend
    std::vector<Ptr<user_social_action_notice>> Action_Notice; // stamina from friends
    std::vector<Ptr<User_social_action_apply>> ActionNoticeApply; // friends who ask for stamina
    std::vector<Ptr<User_social_guild_apply>> InivteGuild_notice; // friends who invite into their guild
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
    /// Friends and blocked players are no new faces.
    void SortOutNewFaces();
    void OnBlacked(const json::object& reply);

    std::map<int32_t, Ptr<SocialFriendInfo>> known_; // players whom notices name
    int32_t limit_ = 0; // of friends, if the server says one
};

using SocialFriendInfo = SocialBLL::SocialFriendInfo;

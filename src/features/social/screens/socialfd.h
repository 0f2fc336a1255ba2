#pragma once

#include "data/social/port.h"
#include "platform/ui/list.h"
#include "ui/common/widgets/playerrow.h"
#include "ui/common/widgets/rowguard.h"
#include "ui/framework/views/pace.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User;
class CommonCell;
class TabController;

/// Tells the player why stamina can't be given to anybody: there are no friends, or all have got some today.
void TellNobodyLeft();

/// A small window over a page, in which the player searches for another player by id or name.
class SocialSearch : public Box {
public:
    enum Kind : int32_t { Friend, Black };
    /// `found` is called when the port's SearchUser contains the player.
    void SetContent(Kind kind, std::function<void()> found);

private:
    void search();
    void OnClickClose() { Shown(false); }
    void OnFound();

    Ref<Label> txtTitle, txtAccount;
    Ref<Input> input;
    std::function<void()> callBack_;
};

/// A row with a friend, and buttons for giving stamina and other daily actions.
class Social_MyFriends_Item : public UIDataController<SocialFriendInfo> {
private:
    void UpdateUI() override;
    void sendAction();
    void sendMsg();
    void OnClickSendFlower();
    void OnClickOther();
    void OnFace();

    Ref<PlayerRow> player;
    Ref<Button> btn_action, btnOther;
};

/// The page with the friends, and a button that gives stamina to all of them.
class Social_MyFriends : public Column {
public:
    void ls(); // fills the list
    /// Shows the known friends at once, and updates the list when the server has sent the current ones.
    void Ask();
    // Asks the player whether to end the friendship with `who`, and does so. Called by the menu next to a friend.
    void delFriend(const Ptr<SocialFriendInfo>& who);
    void InvateGuild(const Ptr<SocialFriendInfo>& who);

private:
    void OnCreate() override;
    void OnSocial();
    void OnUser(const Ptr<User>& user, const json::value& changed);
    void oneKeySendAction();
    void friendGive();
    void OnClickFlowerRecord();
    void OnClickGifts();
    void OnClickFriendNumberTip();
    void RequestFriActionsT() { isRequestFriActions = false; }

    Ref<List> tbView;
    Ref<Label> txt_pageInfo;
    Ref<Button> btnGiveAll;
    bool isRequestFriActions = false;
};

/// A row with a player whom the server suggests as a friend.
class Social_AddMyFriends_Item : public UIDataController<SocialFriendInfo> {
private:
    void UpdateUI() override;
    void makeFriendAskFor();
    void OnFace();

    Ref<PlayerRow> player;
    RowGuard guard_;
};

/// The page on which the player finds new friends: by id or name, or among players whom the server suggests.
class Social_AddMyFriends : public Column {
public:
    /// Shows the suggested players. If `isMandatory` is true, requests new ones first.
    void display(bool isMandatory);
    /// Shows the remaining suggestions. If the last one has just gone, requests others. The result of a search stays.
    void ShowRest();

private:
    friend class Social_AddMyFriends_Item;
    void ls();
    void ShowNew();
    void ShowFound();
    void search();
    void OnClickChange() { display(true); }
    void askCallBack(int32_t uid);

    Ref<List> tbView;
    Ref<Input> searchTxt;
    Ref<Label> myUidTxt;
    bool showsFound_ = false; // whether the list shows the result of a search
};

/// An entry on the page of notices: an invitation into a guild, a friend request, or a suggested player. The other two pointers are null.
struct SocialNoticeData {
    Ptr<User_social_guild_apply> usga;
    Ptr<user_social_fid_applyfor> usfa;
    Ptr<SocialFriendInfo> sfi;
    Ptr<SocialFriendInfo> Info() const;
};

class Social_Notice_Item : public UIDataController<SocialNoticeData> {
private:
    void UpdateUI() override;
    void MakeFriendAgree();
    void MakeFriendCancel();
    void makeFriendAskFor();
    void Answer(int32_t type);
    void OnFace();

    Ref<PlayerRow> player;
    Ref<Label> txtWhat;
    Ref<Button> agreeBtn, deleteBtn, btnApply;
    RowGuard guard_;
};

/// The page with invitations and requests, and suggested players below them.
class Social_Notice : public Column {
public:
    /// Also updates the red dots.
    void ls(); // fills the list
    /// Updates the list. While it shows the result of a search, only the buttons are updated.
    void ShowRest();

private:
    void OnCreate() override;
    void ShowLeft();

    friend class Social_Notice_Item;
    void agreeDel(int32_t applyId);
    void del(int32_t id);
    void Agree_cb_err(int32_t applyId);
    void AskCallBack(int32_t uid);
    void OnClickAllGet();
    void OnClickAllGive();
    void OnClickSearch();
    void OnClickChange();
    void ShowNew();
    void ShowFound();
    std::vector<Ptr<SocialNoticeData>> GetSocialNoticeData() const;

    Ref<List> tbView;
    Ref<SocialSearch> socialSearch;
    int32_t showNum = 8; // the highest number of entries in the list
    bool showsFound_ = false; // whether the list shows the result of a search, which new notices must not replace
};

/// A row with a blocked player, or with a found player who can be blocked.
class Social_Black_Item : public UIDataController<User_social_black> {
private:
    void UpdateUI() override;
    void OnClickRemove();

    Ref<PlayerRow> player;
    Ref<Label> imgTitle;
    Ref<Button> btnRemove;
};

class Social_Black : public Column {
public:
    void display();

private:
    friend class Social_Black_Item;
    void OnClickSearch();
    void ShowFound();
    void OnClickAddBlack();

    Ref<List> tbView;
    Ref<Label> txtNum;
    Ref<SocialSearch> socialSearch;
    Ref<Widget> searchBlack;
    Ref<PlayerRow> found;
};

/// The window with friends, suggested players, notices and blocked players. It is opened with a SocialJumpType.
class SocialFD : public UIViewController<> {
public:
    /// Updates the number of notices on the tab, and removes the red dot for new ones.
    void UpdateRedMessage();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnLoaded();
    void ShowAsked();
    void display(int32_t page);
    void OnClickExplain();
    void OnClickProfile();
    void OnNews();
    void AskAgain();
    void Refill();
    void ShowWaiting();

    Ref<Social_MyFriends> s_myFriends;
    Ref<Social_AddMyFriends> s_addMyFriends;
    Ref<Social_Notice> s_notice;
    Ref<Social_Black> s_black;
    Ref<TabController> tabController;
    Ref<Label> txt_notice_amount;
    Pace pace_;
    bool isLoaded_ = false;
};

/// A row with a gift of stamina from a friend.
class Social_GiveFriends_Item : public UIDataController<user_social_action_notice> {
private:
    void UpdateUI() override;
    void getAction();
    void OnFace();

    Ref<PlayerRow> player;
};

/// The window with the gifts of stamina from friends.
class Social_GiveFriends : public UIViewController<> {
public:
    /// Leaves out gifts that have expired.
    void ls(); // fills the list

private:
    void OnBeforeShow() override;
    void oneKeyGetActionGift();
    void CheckTime();

    Ref<List> vessel;
    Ref<Label> txt_pageInfo;
    Ref<Button> btnTakeAll;
};

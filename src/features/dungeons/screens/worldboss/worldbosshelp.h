#pragma once

#include "data/social/port.h"
#include "ui/framework/views/uiviewcontroller.h"

class PlayerRow;
class TabController;
struct User_worldboss;
struct User_worldboss_invite;

/// A friend whom the player can ask for help.
class WorldBossMyFriendsCell : public UIDataController<SocialBLL::SocialFriendInfo> {
public:
    void OnClickInvite();
    void OnClickPrivateChat();
    void OnClickPlayer();

private:
    void UpdateUI() override;

    Ref<PlayerRow> player;
    Ref<Label> txtHelped;
};

/// A player who asks for help against the boss.
class WorldBossInviteCell : public UIDataController<User_worldboss_invite> {
public:
    /// Starts a battle to help this player.
    void OnClickGoto();
    void OnClickPrivateChat();
    void OnClickPlayer();

private:
    void UpdateUI() override;
    void AskAgain();

    Ref<PlayerRow> player;
    Ref<Label> txtStatus;
};

/// A player who has helped.
class WorldBossHelpRecordCell : public UIDataController<User_worldboss> {
public:
    void OnClickPrivateChat();
    void OnClickPlayer();
    void OnClickSendFlower();

private:
    void UpdateUI() override;

    Ref<PlayerRow> player;
    Ref<Label> txtTime, txthurt;
};

/// The window for help against the world boss, with three tabs: friends to ask, invitations from others, and players who have helped.
class WorldBossHelp : public UIViewController<> {
public:
    /// Shows the friends (tab 0), the invitations (1) or the log of earlier help (2).
    void OnClickTab(int32_t tab);
    void OnClickInviteAll();
    void OnClickGuildInvite();
    void OnClickClear();

private:
    void OnStart() override;
    void OnRecordsChanged() override { Redraw(); }
    void Invite(int32_t type, int32_t answer);
    void Redraw();
    void UpdateRedMessage();
    void ShowFriends();
    void Show(std::vector<Any> rows);

    Ref<TabController> tabs;
    std::vector<Ref<List>> lists; // friends, invitations, helpers
    Ref<Label> txtNum, txtNoLog;
    Ref<Button> btnClear;
    int32_t selectTab = 0;
    bool hasFriends_ = false; // the server has sent the current friends
};

#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class PlayerRow;
class TabController;
struct User_worldboss;
struct User_worldboss_invite;

/// Somebody who asks for help against their boss.
class WorldBossInviteCell : public UIDataController<User_worldboss_invite> {
public:
    void OnClickGoto();

private:
    void UpdateUI() override;

    Ref<PlayerRow> player;
    Ref<Button> btnGo;
};

/// Somebody who has helped.
class WorldBossHelpRecordCell : public UIDataController<User_worldboss> {
private:
    void UpdateUI() override;

    Ref<PlayerRow> player;
    Ref<Label> txtTime, txthurt;
};

/// Help against the world boss: who is asked, who asks, and who has come.
class WorldBossHelp : public UIViewController<> {
public:
    void OnClickTab(int32_t tab);
    void OnClickInviteAll();
    void OnClickGuildInvite();
    void OnClickClear();

private:
    void OnStart() override;
    void Invite(int32_t type, int32_t answer);
    void UpdateRedMessage();

    Ref<TabController> tabs;
    Ref<List> list;
    Ref<Label> txtNum, txtNoLog;
    Ref<Widget> askRow;
    Ref<Button> btnClear;
    int32_t selectTab = 0;
};

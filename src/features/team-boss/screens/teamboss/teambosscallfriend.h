#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class PlayerRow;
class TabController;
struct Base_teamboss;

/// A friend or guild member whom the player can invite into the room.
struct TeamBossFriendCell_VO {
    TeamBossFriendCell_VO(const json::object& person, Ptr<Base_teamboss> boss);

    int32_t uid = 0, status = 0, fight = 0, lv = 1, dressid = 0, roleid = 0; // `status` is 0 for players who are offline.
    std::string name;
    Ptr<Base_teamboss> bvo;
    bool isGuild = false;
};

class TeamBossFriendCell : public UIDataController<TeamBossFriendCell_VO> {
public:
    /// Invites this person to the player's room.
    void OnClickCall();

private:
    void UpdateUI() override;

    Ref<PlayerRow> player;
    Ref<Button> btn;
    int32_t time = 0; // when the player pressed the button last
};

/// The panel beside a team's room that lists whom the player can invite: friends on one page, guild members on the other.
class TeamBossCallFriend : public Component {
public:
    /// Fills both lists from the server's reply to "TeamBoss.readyFight". A list that is missing there stays unchanged.
    void SetData(const Ptr<Base_teamboss>& boss, const json::object& reply);
    void OnClickTab(int32_t tab);

private:
    void OnCreate() override;
    void OnEnable() override;
    void Refresh();

    Ref<TabController> tabCtrl;
    Ref<List> viewFriend, viewGuild;
};

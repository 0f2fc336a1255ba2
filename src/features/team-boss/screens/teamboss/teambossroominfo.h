#pragma once

#include "platform/room/player.h"
#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class FormationPVPCard;
class RoomHeroHeads;
class TeamBossRoomView;
struct User_pet;

/// The place of one member in a team's room.
class TeamBossRoomIcon : public Box {
public:
    /// Shows this member. If `isMaster`, a button removes the member, unless it is a robot.
    void setData(const room::Player& player, bool isMaster, bool isOffLineMode);
    void setNull();
    /// Removes the member from the room.
    void kictOut();
    /// Opens a panel about the member.
    void PlayerIconBtn();

    Ref<TeamBossRoomView> _master;

private:
    Ref<Button> btncClick;
    Ref<FormationPVPCard> card;
    int32_t uid = 0;
    std::string iconName, lv, userName;
};

/// The inside of a team's room: its members, the player's own heroes, and the button by which the room's master starts the battle.
class TeamBossRoomInfoView : public Component {
public:
    /// Shows the current members. The room's master also writes them into the room's keys, which the public list of rooms shows.
    void UpdataMatchPanel();
    /// Opens the screen on which the player chooses the hero for the fight.
    void OnClickFormation();
    /// Takes the first hero of the line-up into the fight, and shows this hero to the other members.
    void ChangHeroPet();

private:
    void OnCreate() override;
    void OnEnable() override { SetFornationIcon(); }
    void SetFornationIcon();
    Ref<TeamBossRoomView> Page() const;

    std::vector<Ref<TeamBossRoomIcon>> MatchPlayerList; // the first place is for the room's master
    Ref<Button> _BtnBegin;
    Ref<CommonCell> formationCell;
    Ref<RoomHeroHeads> listFroamt;
};

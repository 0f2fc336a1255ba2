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
    /// The master may send others away, but not robots.
    void setData(const room::Player& player, bool isMaster, bool isOffLineMode);
    void setNull();
    void kictOut();
    void PlayerIconBtn();

    Ref<TeamBossRoomView> _master;

private:
    Ref<Button> btncClick;
    Ref<FormationPVPCard> card;
    int32_t uid = 0;
    std::string iconName, lv, userName;
};

/// Who is in the room, the player's own hero, and the button by which the master begins.
class TeamBossRoomInfoView : public Component {
public:
    /// Shows who is there now. The master also writes it down for those who look for a room.
    void UpdataMatchPanel();
    void OnClickFormation();
    /// Tells the others which hero the player brings from now on.
    void ChangHeroPet();

private:
    void OnCreate() override;
    void OnEnable() override { SetFornationIcon(); }
    void SetFornationIcon();
    Ref<TeamBossRoomView> Page() const;

    std::vector<Ref<TeamBossRoomIcon>> MatchPlayerList; // the first place is the master's
    Ref<Button> _BtnBegin;
    Ref<CommonCell> formationCell;
    Ref<RoomHeroHeads> listFroamt;
};

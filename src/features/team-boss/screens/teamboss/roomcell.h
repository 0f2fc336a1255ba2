#pragma once

#include "data/team-boss/teambosses.h"
#include "platform/room/player.h"
#include "ui/framework/views/uiviewcontroller.h"

class PleyerIconCell;

/// A room that waits for players, and the boss that its team will fight.
struct RoomCellVO {
    room::Listing room;
    Ptr<TeamBossSelectCellVO> choice;
};

/// A row in the list of rooms. It shows the room's members and has a button to join them.
class RoomCell : public UIDataController<RoomCellVO> {
public:
    /// Joins the room, if the player has an attempt left against its boss.
    void Join();
    void PlayerIconBtn(int32_t i);

private:
    void UpdateUI() override;

    Ref<Widget> myLabel; // shown when the player is a member of this room
    std::vector<Ref<PleyerIconCell>> _PleyerIconCell;
    Ref<Label> txtNum;
    Ref<Button> JoinBtn;
};

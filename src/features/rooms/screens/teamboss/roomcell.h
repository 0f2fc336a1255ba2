#pragma once

#include "features/rooms/model/teamboss.h"
#include "platform/room/player.h"
#include "ui/framework/views/uiviewcontroller.h"

class PleyerIconCell;

/// A room that waits for players, and the boss that it will fight.
struct RoomCellVO {
    room::Listing room;
    Ptr<TeamBossSelectCellVO> choice;
};

/// A row of the list of rooms: who is in it, and the way in.
class RoomCell : public UIDataController<RoomCellVO> {
public:
    void Join();
    void PlayerIconBtn(int32_t i);

private:
    void UpdateUI() override;

    Ref<Widget> myLabel; // the player is in this room
    std::vector<Ref<PleyerIconCell>> _PleyerIconCell;
    Ref<Label> txtNum;
    Ref<Button> JoinBtn;
};

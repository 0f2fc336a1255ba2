#pragma once

#include "features/pvp/model/ladderrecord.h"
#include "ui/framework/views/uiviewcontroller.h"

class LadderFightRecord : public UIDataController<LadderFightRecordVo> {
private:
    void UpdateUI() override;

    Ref<Image> playerIcon, currentResultIcon, currentFloatIcon;
    Ref<Label> playerName, txtLV, fight, time, rankText;
};

/// The list of the player's last fights in the arena.
class LadderFightRecordController : public Box {
public:
    /// Empties the list until the server has sent the records.
    void Wait();
    void Fill(const json::object& reply);

private:
    Ref<List> view;
    Ref<Label> text_nonRecord;
};

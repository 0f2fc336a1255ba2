#include "features/missions/screens/daymissioncell.h"

#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/missions/dailyport.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"

#include <fmt/format.h>

DESCRIBE(DayMissionCell, txt_lively, boxs, onClickBox)

using M::Language;

void DayMissionCell::OnCreate()
{
    DataPort::user->onValueChanged.Add(*this, &DayMissionCell::updataUI);
    DataPort::missionDaily->onValueChangedBox.Add(*this, &DayMissionCell::updataUI);
}

/// Updates the activity points and the boxes. A box that is missing in the player's record hasn't been opened.
void DayMissionCell::updataUI()
{
    const int32_t lively = DataPort::user->data ? DataPort::user->data->lively : 0;
    txt_lively->text = Language::DebugGet(5029, { int64_t(lively) }); // "Daily points: {0}"
    const auto opened = DataPort::missionDaily->box();
    std::vector<BoxOfBar> boxes;
    for (const auto& row : DataPort::missionDaily->ListBaseMissionLively.All()) {
        const size_t i = boxes.size();
        const bool isOpened = opened && i < opened->status.size() && opened->status[i] == "1";
        boxes.push_back({ .award = row->award,
            .number = row->lively,
            .state = isOpened           ? BoxOfBar::State::Claimed
                : lively >= row->lively ? BoxOfBar::State::Claimable
                                        : BoxOfBar::State::Unfinished,
            .info = Language::DebugGet(4015, { fmt::format("<color=#ff0000>{}</color>/{}", lively, row->lively) }) }); // "Daily points…"
    }
    boxs->SetData(std::move(boxes), lively);
}

/// Claims the content of a box for activity points.
void DayMissionCell::onClickBox(int32_t index)
{
    if (!guards_.try_emplace(index, 3).first->second.Takes()) // ignores further presses on the same box for 3 seconds
        return;
    const auto& box = DataPort::missionDaily->ListBaseMissionLively.All().at(size_t(index));
    Request("Mission.GetLivelyAward", { { "sort", box->sort } }).Finishes().Send(*this, [](DayMissionCell&, const json::object& reply) {
        TipPort::ShowAwards(reply);
        DataPort::redMessage->UpdateMessageByName("mission/today");
        DataPort::redMessage->UpdateMessageByName("mission");
    });
}

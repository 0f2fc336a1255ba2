#include "features/social/screens/ranklistawardinfo.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/player/constantsport.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "platform/values/lists.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/playerrow.h"

DESCRIBE(RankListAwardInfoAwardCell, txt_title, img_title, header, place, img_icon, listCells)
DESCRIBE(RankListAwardInfoController, tableView, txt_time)

using M::Language;

void RankListAwardInfoAwardCell::UpdateUI()
{
    const bool isTitle = !data->title.empty();
    header->Shown(isTitle);
    place->Shown(!isTitle);
    txt_title->text = data->title;
    img_title->src = data->picture;
    if (isTitle)
        return;
    img_icon->Show(data->index);
    listCells->setData(data->awards);
}

/// Shows the three rankings with their prizes.
void RankListAwardInfoController::OnBeforeShow()
{
    constexpr int32_t firstName = 19045; // "Power", which is followed by "Guild boss" and "Flowers"
    constexpr std::array pictures { "ui/flame", "func/boss", "item/flower" };
    std::vector<Ptr<RankListAwardInfoAwardCellVo>> rows;
    for (int32_t type = 0; type < int32_t(pictures.size()); ++type) {
        rows.push_back(New<RankListAwardInfoAwardCellVo>(
            RankListAwardInfoAwardCellVo { .title = Language::DebugGet(firstName + type), .picture = pictures.at(size_t(type)) }));
        std::vector<Ptr<Base_newrank_award>> prizes;
        for (const auto& row : Rows<Base_newrank_award>().All())
            if (row->type == type)
                prizes.push_back(row);
        std::ranges::stable_sort(prizes, {}, [](const auto& row) { return row->index; });
        for (const auto& prize : prizes)
            rows.push_back(New<RankListAwardInfoAwardCellVo>(RankListAwardInfoAwardCellVo { prize->index, prize->awards }));
    }
    tableView->Rows(rows);
    // "Rewards go out each day at {0}"
    txt_time->text
        = Language::DebugGet(9120, { Func::dateFormat("xx:xx:xx", DataPort::gameConfig->GetIntValue("rankListRefreshTime", /*index=*/0)) });
}

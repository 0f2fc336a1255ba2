#include "ui/common/widgets/widgetsheet.h"

#include "platform/ui/widgets.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/costrow.h"
#include "ui/common/widgets/playerrow.h"

namespace {

struct RankedPlayer {
    int32_t rank = 0;
    PlayerOfRow player;
};

/// A row of the sample ranking.
class WidgetSheetRow : public UIDataController<RankedPlayer> {
public:
    Ref<RankMark> rank;
    Ref<PlayerRow> player;

private:
    void UpdateUI() override
    {
        rank->Show(data->rank);
        player->Show(data->player);
    }
};

}

DESCRIBE(WidgetSheet, players, letters, cost, attributes, boxes)
DESCRIBE(WidgetSheetRow, rank, player)

void WidgetSheet::OnBeforeShow()
{
    std::vector<Ptr<RankedPlayer>> rows { New<RankedPlayer>(1, PlayerOfRow { "Łukasz", 61, 184'300, 1001, 0, 4 }),
        New<RankedPlayer>(2, PlayerOfRow { "Ngọc Ánh", 58, 171'020, 1002 }),
        New<RankedPlayer>(3, PlayerOfRow { "สมชาย", 55, 169'400, 1001 }),
        New<RankedPlayer>(4, PlayerOfRow { .name = "Соня", .lv = 40, .roleId = 1002, .isOnline = false, .note = "3 h ago" }) };
    players->Rows(rows);
    letters->Rows({});
    cost->Show("gold:1000,i_1001:500");
    attributes->Show({ { "Attack", "120" }, { "Health", "2400" } }, { { "Attack", "164" }, { "Health", "2400" }, { "Speed", "5" } });
    boxes->SetData("gold:500|i_1001:2|spar:50", "10,20,40", "2,1,0", 26);
}

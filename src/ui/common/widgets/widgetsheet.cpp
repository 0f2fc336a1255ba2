#include "ui/common/widgets/widgetsheet.h"

#include "platform/ui/widgets.h"
#include "ui/common/widgets/attributerows.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/costrow.h"
#include "ui/common/widgets/expbar.h"
#include "ui/common/widgets/ranklist.h"

DESCRIBE(WidgetSheet, players, letters, cost, attributes, boxes, exp)

/// Fills the widgets with invented players, prizes and numbers.
void WidgetSheet::OnBeforeShow()
{
    players->Show({ New<RankOfList>(1, PlayerOfRow { "Łukasz", 61, 184'300, 1001, 0, 4 }, "9120"),
                      New<RankOfList>(2, PlayerOfRow { "Ngọc Ánh", 58, 171'020, 1002 }, "8744"),
                      New<RankOfList>(3, PlayerOfRow { "สมชาย", 55, 169'400, 1001 }, "8210") },
        New<RankOfList>(0, PlayerOfRow { .name = "Соня", .lv = 40, .roleId = 1002, .isOnline = false, .note = "3 h ago" }, "12"));
    letters->Rows({});
    cost->Show("gold:1000,i_1001:500");
    attributes->Show({ { "Attack", "120" }, { "Health", "2400" } }, { { "Attack", "164" }, { "Health", "2400" }, { "Speed", "5" } });
    exp->levelOf
        = [](int64_t total) { return ExpBar::Level { int32_t(total / 1000) + 1, total / 1000 * 1000, total / 1000 * 1000 + 1000 }; };
    exp->Show(41'350);
    boxes->SetData("gold:500|i_1001:2|spar:50", "10,20,40", "2,1,0", 26);
}
